#pragma once

#include "database/OxDbEntity.h"

// Shows a block at another place. The rotation is measured from the normal's `perpVector`.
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

    // Returns the matrix that converts block coordinates to world coordinates.
    OxGeMatrix3d blockTransform() const;
    void getEcs(OxGeMatrix3d& system) const override;

    // Adds copies of the block's entities to the owner of the reference, in the places where they are shown. References
    // between the entities become references between the copies. The block reference itself isn't changed. Fails with
    // `eCannotExplodeEntity` if the block shows an attached drawing.
    Quarn::ErrorStatus explodeToOwnerSpace() const;

protected:
    bool subWorldDraw(OxGiWorldDraw* draw) override;
    // Fails if the matrix would shear the block.
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override;
    // Returns the same copies as `explodeToOwnerSpace`, but in no drawing, and therefore without extension
    // dictionaries.
    Quarn::ErrorStatus subExplode(OxArray<void*>& entities) const override;
    Quarn::ErrorStatus subGetSnapPoints(OxDb::SnapMode mode, OxArray<OxGePoint3d>& points) const override;

    OXDB_FILED_FIELDS;
    friend class BlockReferences;
    OxGeMatrix3d placement() const;
    void noteBlockChange();

    OxDbHardPointerId blockTableRecord_;
};
