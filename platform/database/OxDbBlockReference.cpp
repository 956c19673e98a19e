#include "database/OxDbBlockReference.h"

#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(OxDbBlockReference)

static const HostClasses classes{{u"OxDbBlockReference", u"OxDbEntity", oxrxCreate<OxDbBlockReference>}};

OXDB_DEFINE_FILING(OxDbBlockReference, OxDbEntity, record(position_), record(blockTableRecord_), record(scaleFactors_),
                   record(rotation_), record(normal_), Record::reading ? noteBlockChange() : void())

OxDbObjectId OxDbBlockReference::blockTableRecord() const {
    assertReadEnabled();
    return blockTableRecord_;
}

Quarn::ErrorStatus OxDbBlockReference::setBlockTableRecord(OxDbObjectId block) {
    assertWriteEnabled();
    blockTableRecord_ = block;
    noteBlockChange();
    return Quarn::eOk;
}

void OxDbBlockReference::noteBlockChange() {
    if (OxDbDatabase* drawing = database()) drawing->objects().noteChange(objectId());
}

// Like `blockTransform`, but for coordinates relative to the block's origin.
OxGeMatrix3d OxDbBlockReference::placement() const {
    const OxGeMatrix3d scaling = OxGeMatrix3d().setToScaling(scaleFactors_.x, scaleFactors_.y, scaleFactors_.z);
    const OxGeMatrix3d rotating = OxGeMatrix3d().setToRotation(rotation_, OxGeVector3d::kZAxis);
    OxGeMatrix3d placed = OxGeMatrix3d::planeToWorld(normal_) * rotating * scaling;
    return placed.setTranslation(position_ - OxGePoint3d::kOrigin);
}

OxGeMatrix3d OxDbBlockReference::blockTransform() const {
    assertReadEnabled();
    OxGePoint3d origin;
    if (const SmartObject<OxDbBlockTableRecord> block(blockTableRecord_); block) origin = block->origin();
    return placement() * OxGeMatrix3d().setToTranslation(OxGePoint3d::kOrigin - origin);
}

void OxDbBlockReference::getEcs(OxGeMatrix3d& system) const {
    system = OxGeMatrix3d::planeToWorld(normal());
}

Quarn::ErrorStatus OxDbBlockReference::subTransformBy(const OxGeMatrix3d& matrix) {
    OxGePoint3d position;
    OxGeVector3d x, y, z;
    (matrix * placement()).getCoordSystem(position, x, y, z);
    if (!x.isPerpendicularTo(y) || !y.isPerpendicularTo(z) || !z.isPerpendicularTo(x)) return Quarn::eInvalidInput;

    // The scale factors keep their signs. Mirroring changes the direction of the normal instead.
    const auto sign = [](double factor) { return factor < 0 ? -1.0 : 1.0; };
    const OxGeVector3d signs(sign(scaleFactors_.x), sign(scaleFactors_.y), 1);
    const OxGeVector3d xAxis = x.normal() * signs.x, yAxis = y.normal() * signs.y;
    const OxGeVector3d normal = xAxis.crossProduct(yAxis).normal();
    position_ = position;
    scaleFactors_ = {x.length() * signs.x, y.length() * signs.y, z.length() * sign(z.dotProduct(normal))};
    rotation_ = normal.perpVector().angleTo(xAxis, normal);
    normal_ = normal;
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbBlockReference::subExplode(OxArray<void*>& entities) const {
    const SmartObject<OxDbBlockTableRecord> block(blockTableRecord());
    if (!block) return block.status();
    if (!block->xrefPath().IsEmpty()) return Quarn::eCannotExplodeEntity;
    std::vector<std::unique_ptr<OxDbEntity>> copies;
    for (const OxDbObjectId id : block->entities()) {
        const SmartObject<OxDbEntity> entity(id);
        if (!entity) return entity.status();
        OxDbEntity* copy = nullptr;
        if (const auto status = entity->getTransformedCopy(blockTransform(), copy)) return status;
        copies.emplace_back(copy);
    }
    for (auto& copy : copies) entities.append(copy.release());
    return Quarn::eOk;
}

Quarn::ErrorStatus OxDbBlockReference::subGetSnapPoints(OxDb::SnapMode mode, OxArray<OxGePoint3d>& points) const {
    if (mode == OxDb::kSnapInsertion) points.append(position_);
    return Quarn::eOk;
}
