#include "database/OxDbEntity.h"

#include "database/OxDbDatabase.h"
#include "database/OxDbSymbolTable.h"
#include "host/OxDbHostApplicationServices.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbEntity)

static const HostClasses classes{{u"OxDbEntity", u"OxDbObject"}};

OXDB_DEFINE_FILING(OxDbEntity, OxDbObject, record(layer_), record(linetype_), record(material_), record(entityColor_),
                   record(linetypeScale_), record(lineWeight_), record(plotStyleNameType_), record(plotStyleNameId_),
                   record(transparency_), record(visibility_))

namespace {

CString nameOf(OxDbObjectId record, const char16_t* otherwise) {
    const SmartObject<OxDbSymbolTableRecord> opened(record);
    return opened ? opened->getName() : CString(otherwise);
}

// Finds a record by name in the given drawing. If `drawing` is null, uses the working drawing.
Quarn::ErrorStatus findRecord(OxDbDatabase* drawing, OxDbObjectId (OxDbDatabase::*tableId)() const,
                              const char16_t* name, OxDbObjectId& id) {
    if (!drawing) drawing = oxdbWorkingDatabase();
    if (!drawing) return Quarn::eNoDatabase;
    const SmartObject<OxDbSymbolTable> table((drawing->*tableId)());
    return table ? table->getAt(name, id) : table.status();
}

}  // namespace

OxDbObjectId OxDbEntity::layerId() const {
    assertReadEnabled();
    return layer_.isNull() && database() ? database()->layerZero() : OxDbObjectId(layer_);
}

bool OxDbEntity::isOnLockedLayer() const {
    if (!database()) return false;
    const OxDbObjectId id = layer_.isNull() ? database()->layerZero() : OxDbObjectId(layer_);
    const auto* const layer = oxrxCast<OxDbLayerTableRecord>(ObjectStore::objectOf(id));
    return layer && layer->isLocked_ && !layer->isErased();
}

CString OxDbEntity::layer() const {
    return nameOf(layerId(), u"0");
}

Quarn::ErrorStatus OxDbEntity::setLayer(OxDbObjectId layer, bool, bool) {
    if (layer.isNull()) return Quarn::eNullObjectId;
    if (!layer.isKindOf(OxDbLayerTableRecord::desc())) return Quarn::eWrongObjectType;
    if (const auto refused = errorMessageFor(OxDb::kLayerChangeAllowed)) return refused;
    assertWriteEnabled();
    layer_ = layer;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbEntity::setLayer(const char16_t* name, bool doSubents, bool allowHidden) {
    OxDbObjectId id;
    const auto status = findRecord(database(), &OxDbDatabase::layerTableId, name, id);
    return status ? status : setLayer(id, doSubents, allowHidden);
}

OxDbObjectId OxDbEntity::linetypeId() const {
    assertReadEnabled();
    return linetype_.isNull() && database() ? database()->byLayerLinetype() : OxDbObjectId(linetype_);
}

CString OxDbEntity::linetype() const {
    return nameOf(linetypeId(), u"ByLayer");
}

Quarn::ErrorStatus OxDbEntity::setLinetype(OxDbObjectId linetype) {
    if (linetype.isNull()) return Quarn::eNullObjectId;
    if (const auto refused = errorMessageFor(OxDb::kLinetypeChangeAllowed)) return refused;
    assertWriteEnabled();
    linetype_ = linetype;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbEntity::setLinetype(const char16_t* name) {
    OxDbObjectId id;
    const auto status = findRecord(database(), &OxDbDatabase::linetypeTableId, name, id);
    return status ? status : setLinetype(id);
}

OxDbObjectId OxDbEntity::materialId() const {
    assertReadEnabled();
    return material_.isNull() && database() ? database()->byLayerMaterial() : OxDbObjectId(material_);
}

Quarn::ErrorStatus OxDbEntity::setMaterial(OxDbObjectId material, bool) {
    assertWriteEnabled();
    material_ = material;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbEntity::setColorIndex(std::uint16_t index) {
    OxCmEntityColor color;
    color.setColorIndex(index);
    return setEntityColor(color);
}

void OxDbEntity::setDatabaseDefaults(OxDbDatabase*) {
    assertWriteEnabled();
    layer_ = linetype_ = material_ = OxDbHardPointerId();
    entityColor_ = OxCmEntityColor(OxCmEntityColor::kByLayer);
    linetypeScale_ = 1;
    lineWeight_ = OxDb::kLineWeightByLayer;
    plotStyleNameType_ = 0;
    plotStyleNameId_ = {};
    transparency_ = {};
    visibility_ = OxDb::kVisible;
}

Quarn::ErrorStatus OxDbEntity::transformBy(const OxGeMatrix3d& matrix) {
    if (const auto refused = errorMessageFor(OxDb::kTransformAllowed)) return refused;
    if (!std::all_of(&matrix.entry[0][0], &matrix.entry[0][0] + 16, [](double value) { return std::isfinite(value); }))
        return Quarn::eInvalidInput;
    assertWriteEnabled();
    return subTransformBy(matrix);
}

Quarn::ErrorStatus OxDbEntity::getTransformedCopy(const OxGeMatrix3d& matrix, OxDbEntity*& copy) const {
    copy = nullptr;
    assertReadEnabled();
    return subGetTransformedCopy(matrix, copy);
}

Quarn::ErrorStatus OxDbEntity::subGetTransformedCopy(const OxGeMatrix3d& matrix, OxDbEntity*& copy) const {
    std::unique_ptr<OxRxObject> made(clone());
    auto* entity = oxrxCast<OxDbEntity>(made.get());
    if (!entity) return Quarn::eOutOfMemory;
    if (const auto status = entity->transformBy(matrix)) return status;
    made.release();
    copy = entity;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbEntity::intersectWith(const OxDbEntity* other, OxDb::Intersect type,
                                             OxArray<OxGePoint3d>& points, std::int64_t thisMarker,
                                             std::int64_t otherMarker) const {
    assertReadEnabled();
    if (!other) return Quarn::eNullEntityPointer;
    return subIntersectWith(other, type, nullptr, points, thisMarker, otherMarker);
}

Quarn::ErrorStatus OxDbEntity::intersectWith(const OxDbEntity* other, OxDb::Intersect type, const OxGePlane& plane,
                                             OxArray<OxGePoint3d>& points, std::int64_t thisMarker,
                                             std::int64_t otherMarker) const {
    assertReadEnabled();
    if (!other) return Quarn::eNullEntityPointer;
    return subIntersectWith(other, type, &plane, points, thisMarker, otherMarker);
}

Quarn::ErrorStatus OxDbEntity::subIntersectWith(const OxDbEntity*, OxDb::Intersect, const OxGePlane*,
                                                OxArray<OxGePoint3d>&, std::int64_t, std::int64_t) const {
    return Quarn::eNotImplementedYet;
}
