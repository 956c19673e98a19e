#pragma once

#include "dbobject/GeoAnchor.h"
#include "dbobject/VyreImpEnt.h"
#include "framework/KivCoordinateSystem.h"

// The implementation of an entity with a place in the drawing. It contains the place, and the anchor that may control
// it.
//
// Each request to move the entity is passed to its anchor, which can fulfil, change or refuse it. Without an anchor,
// the entity moves as requested. Requests that don't result in a valid place, such as scaling by 0, fail with
// `eInvalidInput`.
class VyreImpGeo_kiv : public VyreImpEnt {
    VYRE_DECLARE_CLASS(VyreImpGeo_kiv);

    VyreImpGeo_kiv() : place_(this) {}

    // Also copies the place and the anchor, so that both entities have an anchor of their own. Fails with
    // `eInvalidInput` if the other entity has no place.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;

    // --- functions that the framework calls ---
    Quarn::ErrorStatus referencesChanged(const KivReferenceNotice& notice) override;
    void list(KivPropertyWriter& writer) const override;
    // Scales the distances that the anchor keeps. Classes with dimensions must override this: call the base function,
    // then scale the dimensions.
    Quarn::ErrorStatus applyScaling(const KivScaling& scaling) override;
    // Removes an anchor that refers to a null id. If `strict` is set, also removes an anchor that refers to no object,
    // or to something that isn't an entity.
    Quarn::ErrorStatus repair(int& repaired, bool strict) override;
    OxDbLine* makeNormalLine() const override { return normalLine(); }

    // --- functions that classes may override; other modules rely on their order ---
    // Returns a line from the location along the normal. The caller must delete it.
    virtual OxDbLine* normalLine() const;
    virtual const OxGePoint3d& location() const { return place_.origin(); }
    // If `withoutUndo` is set, nothing is recorded for undo.
    virtual Quarn::ErrorStatus setLocation(const OxGePoint3d& location, bool withoutUndo);
    virtual const OxGeVector3d& direction() const { return place_.xAxis(); }
    virtual Quarn::ErrorStatus setDirection(const OxGeVector3d& direction);
    // The angle of the direction about the normal, from 0 to 2π. It is measured from `normal.perpVector()`.
    virtual double rotation() const { return kivRotationOf(place_.zAxis(), place_.xAxis()); }
    virtual Quarn::ErrorStatus setRotation(double angle);
    virtual const OxGeVector3d& normal() const { return place_.zAxis(); }
    virtual Quarn::ErrorStatus setNormal(const OxGeVector3d& normal);
    virtual void getEcs(OxGeMatrix3d& ecs) const { ecs = place_.matrix(); }
    virtual OxGeMatrix3d ecs() const { return place_.matrix(); }
    // Lets the anchor move the entity to the place that it requires. Does nothing if no update is pending, unless
    // `force` is set.
    virtual void updateFromAnchor(bool force);
    // If the anchor is switched off, the entity moves as if it had none.
    virtual Quarn::ErrorStatus setEcs(const OxGeMatrix3d& ecs);
    // Takes ownership of an anchor that is in no drawing yet. Fails with `eInvalidInput` if the entity would follow
    // itself. If this fails or throws, the caller still owns the anchor.
    virtual Quarn::ErrorStatus setAnchor(KivAnchor* anchor);
    // Does the same as `setAnchor`, and moves the entity immediately to the place that the anchor requires. Also fails
    // with `eInvalidInput` if the entity is in no drawing.
    virtual Quarn::ErrorStatus attachAnchor(KivAnchor* anchor);
    virtual OxDbObjectId anchorId() const { return anchor_.id(); }
    // Returns null if the anchor can't be opened. Otherwise, the caller must call `closeAnchor`. OpenAnchor in
    // GeoAnchor.h does both.
    virtual KivAnchor* openAnchor() const { return anchor_.open(); }
    virtual void closeAnchor() const { anchor_.close(); }
    // Removes the anchor, so that the entity can be moved freely. If the anchor is in the drawing and belongs to this
    // entity, it is erased.
    virtual void releaseAnchor();
    virtual Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix);
    // Additional changes that some classes of anchors offer (KivAnchor.h).
    virtual Quarn::ErrorStatus adjustAnchor1(double argument);
    virtual Quarn::ErrorStatus adjustAnchor2(double argument);
    virtual Quarn::ErrorStatus adjustAnchor3(double argument);
    // Called after each change of the entity's location, direction or normal. `former` is the previous coordinate
    // system.
    virtual void ecsChanged(const OxGeMatrix3d& /*former*/) {}
    virtual void setUpdatePending(bool pending);

    const KivCoordinateSystem& place() const { return place_; }
    GeoAnchor& anchor() { return anchor_; }
    const GeoAnchor& anchor() const { return anchor_; }

private:
    // Applies a change through the anchor, then lets the anchor correct the place, and finally calls `ecsChanged`.
    template <class Change>
    Quarn::ErrorStatus throughAnchor(Change&& change);
    template <class Change>
    Quarn::ErrorStatus through(KivAnchor& anchor, Change&& change, OpenAnchor<VyreImpGeo_kiv>* scope = nullptr);
    // Whether anchors are suspended at present, so that the entity is moved as if it had none.
    bool isAnchorSuspended() const;
    bool movesWithReference();

    KivCoordinateSystem place_;
    mutable GeoAnchor anchor_;  // changes when it is opened: a copied entity then gets its own anchor
};

// The same implementation under a class name of its own, for product classes that derive from it.
class VyreImpGeo : public VyreImpGeo_kiv {
    VYRE_DECLARE_CLASS(VyreImpGeo);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int version) override;
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const override;
};
