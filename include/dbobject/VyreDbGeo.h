#pragma once

#include "dbobject/VyreEntityLevel.h"
#include "dbobject/VyreImpGeo.h"

// An entity that has a place in the drawing: a location, a direction and a normal. An anchor may decide about them, so
// that the entity follows another one:
//
//     auto* const anchor = new KivObjectAnchor;
//     anchor->addReference(roadLine, 0);
//     if (sign->setAnchor(anchor)) delete anchor;
//
// The anchor is in the drawing once the entity is closed there, and belongs to it. Each operation is that of the
// implementation, where it is explained.
//
// Whoever moves several entities enters them in `KivDrawingState::moved` for that time. An entity among them that is
// anchored to another one then moves with that one alone, not twice.
class VyreDbGeo_kiv : public VyreEntityLevel<VyreDbGeo_kiv, VyreDbBridgeImpl<VyreDbEntity, VyreImpGeo_kiv>> {
    VYRE_DECLARE_CLASS(VyreDbGeo_kiv);

    using VyreEntityLevel::VyreEntityLevel;

    // --- in the interface's order ---
    virtual const OxGePoint3d& location() const { return impForRead()->location(); }
    virtual Quarn::ErrorStatus setLocation(const OxGePoint3d& location) {
        return impForWrite()->setLocation(location, false);
    }
    virtual const OxGeVector3d& direction() const { return impForRead()->direction(); }
    virtual Quarn::ErrorStatus setDirection(const OxGeVector3d& direction) {
        return impForWrite()->setDirection(direction);
    }
    virtual double rotation() const { return impForRead()->rotation(); }
    virtual Quarn::ErrorStatus setRotation(double angle) { return impForWrite()->setRotation(angle); }
    virtual const OxGeVector3d& normal() const { return impForRead()->normal(); }
    virtual Quarn::ErrorStatus setNormal(const OxGeVector3d& normal) { return impForWrite()->setNormal(normal); }
    virtual OxGeMatrix3d ecs() const { return impForRead()->ecs(); }
    virtual Quarn::ErrorStatus setEcs(const OxGeMatrix3d& ecs) { return impForWrite()->setEcs(ecs); }
    virtual void updateFromAnchor(bool force) { impForWrite()->updateFromAnchor(force); }
    virtual void setUpdatePending(bool pending) { impForWrite()->setUpdatePending(pending); }
    virtual Quarn::ErrorStatus adjustAnchor1(double argument) { return impForWrite()->adjustAnchor1(argument); }
    virtual Quarn::ErrorStatus adjustAnchor2(double argument) { return impForWrite()->adjustAnchor2(argument); }
    virtual Quarn::ErrorStatus adjustAnchor3(double argument) { return impForWrite()->adjustAnchor3(argument); }
    // Called after every change of place.
    virtual void ecsChanged(const OxGeMatrix3d& former) { impForWrite()->ecsChanged(former); }
    virtual OxDbObjectId anchorId() const { return impForRead()->anchorId(); }
    virtual KivAnchor* openAnchor() const { return impForRead()->openAnchor(); }
    virtual void closeAnchor() const { impForRead()->closeAnchor(); }
    // `eNullEntityPointer` for null, `eInvalidInput` for an anchor that is in a drawing already.
    virtual Quarn::ErrorStatus setAnchor(KivAnchor* anchor) { return impForWrite()->setAnchor(anchor); }
    virtual Quarn::ErrorStatus attachAnchor(KivAnchor* anchor) { return impForWrite()->attachAnchor(anchor); }
    virtual void releaseAnchor() { impForWrite()->releaseAnchor(); }

    const OxGeVector3d& xAxis() const { return impForRead()->place().xAxis(); }
    const OxGeVector3d& yAxis() const { return impForRead()->place().yAxis(); }
    const OxGeVector3d& zAxis() const { return impForRead()->place().zAxis(); }

    // --- the host's and the framework's operations ---
    void getEcs(OxGeMatrix3d& ecs) const override { impForRead()->getEcs(ecs); }
    Quarn::ErrorStatus subClose() override;
    // One that comes back goes where its anchor wants it now.
    Quarn::ErrorStatus subErase(bool erasing) override;
    // The anchor belongs to whoever carries this id now.
    Quarn::ErrorStatus swapReferences(OxDbIdMapping& map) override;
    void ownerModified(const OxDbObject& owner) override;

protected:
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override {
        return impForWrite()->transformBy(matrix);
    }
    // Without an anchor. Only while EXPLODE runs does the copy take one along, for a copy of what it refers to.
    Quarn::ErrorStatus subGetTransformedCopy(const OxGeMatrix3d& matrix, OxDbEntity*& copy) const override;
    Quarn::ErrorStatus subGetSnapPoints(OxDb::SnapMode mode, OxArray<OxGePoint3d>& points) const override;
};

// What product classes with a place derive from. Their implementations derive from VyreImpGeo_kiv.
class VyreDbGeo : public VyreEntityLevel<VyreDbGeo, VyreDbGeo_kiv> {
    VYRE_DECLARE_CLASS(VyreDbGeo);
    using VyreEntityLevel::VyreEntityLevel;
};
