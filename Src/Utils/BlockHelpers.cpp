#include "Utils/BlockHelpers.h"

#include <map>

#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbPolyline.h"
#include "framework/KivClassRecord.h"
#include "framework/KivReferences.h"

bool getNestedBlockTransform(const KivObjectReference& object, OxGeMatrix3d& transform) {
    transform.setToIdentity();
    std::vector<OxDbObjectId> ids;
    if (object.ids(ids)) return false;
    for (const OxDbObjectId id : ids)
        if (const SmartObject<OxDbBlockReference> block(id); block) transform = transform * block->blockTransform();
    return !transform.isEqualTo(OxGeMatrix3d());
}

void collectXrefDatabases(OxDbDatabase* drawing, OxArray<OxDbDatabase*>& attached, OxArray<OxDbObjectId>& references) {
    const SmartObject<OxDbSymbolTable> blocks(drawing ? drawing->blockTableId() : OxDbObjectId());
    if (!blocks) return;
    for (const auto& entry : blocks->records()) {
        const SmartObject<OxDbBlockTableRecord> block(entry.id);
        OxDbDatabase* const other = block ? block->xrefDatabase() : nullptr;
        if (!other || other->originalFileName().IsEmpty() || attached.contains(other)) continue;
        OxArray<OxDbObjectId> ids;
        block->getBlockReferenceIds(ids);
        for (const OxDbObjectId id : ids) {
            attached.append(other);
            references.append(id);
        }
    }
}

OxDbDatabase* getShowingDrawing(OxDbDatabase* drawing) {
    while (OxDbDatabase* const outer = drawing ? drawing->xrefBlockId().database() : nullptr) drawing = outer;
    return drawing;
}

bool blockHasFrameworkEntity(OxDbObjectId block) {
    const SmartObject<OxDbBlockTableRecord> record(block);
    if (record)
        for (const OxDbObjectId entity : record->entities())
            if (kivIsFrameworkEntity(entity.objectClass())) return true;
    return false;
}

void keepLayoutEntities(OxArray<OxDbObjectId>& ids, bool keepUnopenable) {
    std::map<OxDbObjectId, bool> isLayout;
    const auto stays = [&](OxDbObjectId id) {
        const SmartObject<OxDbEntity> entity(id);
        if (!entity) return keepUnopenable;
        const OxDbObjectId owner = entity->blockId();
        if (const auto known = isLayout.find(owner); known != isLayout.end()) return known->second;
        const SmartObject<OxDbBlockTableRecord> block(owner);
        return isLayout[owner] = !block || block->isLayout();
    };
    for (int i = ids.length(); i--;)
        if (!stays(ids[i])) ids.removeAt(i);
}

Quarn::ErrorStatus reversePolyline(OxDbPolyline* polyline) {
    const unsigned int count = polyline->numVerts();
    if (count < 2) return Quarn::eInvalidInput;
    const SmartObject<OxDbPolyline> access(polyline, OxDb::kForWrite);
    if (!access) return access.status();

    struct Vertex {
        OxGePoint2d point;
        double bulge = 0, startWidth = 0, endWidth = 0;
    };
    const bool isClosed = polyline->isClosed();
    std::vector<Vertex> reversed(count);
    for (unsigned int i = 0; i < count; ++i) {
        const unsigned int from = isClosed ? (count - i) % count : count - 1 - i;
        Vertex& vertex = reversed[i];
        polyline->getPointAt(from, vertex.point);
        if (!isClosed && from == 0) continue;  // no segment begins at the last vertex
        const unsigned int segment = (from + count - 1) % count;
        polyline->getBulgeAt(segment, vertex.bulge);
        vertex.bulge = -vertex.bulge;
        polyline->getWidthsAt(segment, vertex.endWidth, vertex.startWidth);
    }

    polyline->reset();
    polyline->setClosed(isClosed);
    for (unsigned int i = 0; i < count; ++i) {
        const Vertex& vertex = reversed[i];
        polyline->addVertexAt(i, vertex.point, vertex.bulge, vertex.startWidth, vertex.endWidth);
    }
    return Quarn::eOk;
}
