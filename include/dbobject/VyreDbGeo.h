#pragma once

#include "dbobject/VyreEntityLevel.h"
#include "dbobject/VyreImpGeo.h"

// An entity that has a location, a direction and a normal, which together are called its place. The entity can have an
// anchor, which ties it to other objects, so that it moves with them:
//
//     auto* const anchor = new KivObjectAnchor;
//     anchor->addReference(roadLine, 0);
//     if (sign->setAnchor(anchor)) delete anchor;  // the anchor wasn't accepted
//
// The anchor belongs to the entity. It is added to the drawing together with the entity, or immediately if the entity
// already is in a drawing. Most functions call a function of the implementation with the same name: see the comments in
// VyreImpGeo.h.
//
// Code that moves several entities in one operation must list them in `KivDrawingState::moved` until it has finished.
// Otherwise, if one of these entities is anchored to another, it would be moved twice: by the operation, and by its
// anchor.
class VyreDbGeo_kiv : public VyreEntityLevel<VyreDbGeo_kiv, VyreDbBridgeImpl<VyreDbEntity, VyreImpGeo_kiv>> {
    VYRE_DECLARE_CLASS(VyreDbGeo_kiv);

    using VyreEntityLevel::VyreEntityLevel;

    // --- functions that classes may override; keep their order, because compiled modules rely on it ---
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
    // Called after each change of the entity's location, direction or normal. `former` is the previous coordinate
    // system.
    virtual void ecsChanged(const OxGeMatrix3d& former) { impForWrite()->ecsChanged(former); }
    virtual OxDbObjectId anchorId() const { return impForRead()->anchorId(); }
    virtual KivAnchor* openAnchor() const { return impForRead()->openAnchor(); }
    virtual void closeAnchor() const { impForRead()->closeAnchor(); }
    // Ties the entity to other objects. Fails with `eNullEntityPointer` if `anchor` is null, and with `eInvalidInput`
    // if the anchor already is in a drawing.
    virtual Quarn::ErrorStatus setAnchor(KivAnchor* anchor) { return impForWrite()->setAnchor(anchor); }
    virtual Quarn::ErrorStatus attachAnchor(KivAnchor* anchor) { return impForWrite()->attachAnchor(anchor); }
    virtual void releaseAnchor() { impForWrite()->releaseAnchor(); }

    const OxGeVector3d& xAxis() const { return impForRead()->place().xAxis(); }
    const OxGeVector3d& yAxis() const { return impForRead()->place().yAxis(); }
    const OxGeVector3d& zAxis() const { return impForRead()->place().zAxis(); }

    // --- functions of the host and of the framework ---
    void getEcs(OxGeMatrix3d& ecs) const override { impForRead()->getEcs(ecs); }
    Quarn::ErrorStatus subClose() override;
    // When an erased entity is restored, its anchor moves it again, because the object that the entity is anchored to
    // may have moved in the meantime.
    Quarn::ErrorStatus subErase(bool erasing) override;
    // Called after the entity has swapped its id with another object. Updates the ids of the objects that this entity
    // is anchored to.
    Quarn::ErrorStatus swapReferences(OxDbIdMapping& map) override;
    void ownerModified(const OxDbObject& owner) override;

protected:
    Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d& matrix) override {
        return impForWrite()->transformBy(matrix);
    }
    // Creates a copy that isn't anchored to other objects, except while the command EXPLODE runs. The anchor is then
    // copied too, because EXPLODE also copies the objects that the anchor refers to.
    Quarn::ErrorStatus subGetTransformedCopy(const OxGeMatrix3d& matrix, OxDbEntity*& copy) const override;
    Quarn::ErrorStatus subGetSnapPoints(OxDb::SnapMode mode, OxArray<OxGePoint3d>& points) const override;
};

// The base class for product entities that have a location, a direction and a normal. The classes that contain the data
// of these entities must derive from VyreImpGeo_kiv.
class VyreDbGeo : public VyreEntityLevel<VyreDbGeo, VyreDbGeo_kiv> {
    VYRE_DECLARE_CLASS(VyreDbGeo);
    using VyreEntityLevel::VyreEntityLevel;
};
