#pragma once

#include "database/OxDbEntity.h"

// Shows a block at another place. Its rotation counts from the normal's `perpVector`.
class OxDbBlockReference : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(OxDbBlockReference);

    OxDbBlockReference() = default;
    OxDbBlockReference(const OxGePoint3d& position, OxDbObjectId block)
        : position_(position), blockTableRecord_(block) {}

    OXDB_FIELD(OxGePoint3d, position, setPosition);
    OXDB_FIELD(OxGeVector3d, scaleFactors, setScaleFactors, 1, 1, 1);
    OXDB_FIELD(double, rotation, setRotation, 0.0);
    OXDB_FIELD(OxGeVector3d, normal, setNormal, OxGeVector3d::kZAxis);

public:
    OxDbObjectId blockTableRecord() const;
    Quarn::ErrorStatus setBlockTableRecord(OxDbObjectId block);

    // From the block's coordinates to the world's.
    OxGeMatrix3d blockTransform() const;
    void getEcs(OxGeMatrix3d& system) const override;

    // Puts copies of the block's entities where they are seen, into the space that the reference is in. They refer to
    // each other as the block's entities do. The reference stays.
    Quarn::ErrorStatus explodeToOwnerSpace() const;

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override;
    // A matrix that would shear the block is refused.
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;
    // The same copies, in no drawing.
    Quarn::ErrorStatus subExplode(OxArray<void*>& entities) const override;
    Quarn::ErrorStatus subGetSnapPoints(OxDb::SnapMode mode, OxArray<OxGePoint3d>& points) const override;

    OXDB_FILED_FIELDS;
    friend class BlockReferences;
    OxGeMatrix3d placement() const;
    void showsAnotherBlock();

    OxDbHardPointerId blockTableRecord_;
};
