#pragma once

#include "dbobject/GeoAnchor.h"
#include "dbobject/VyreImpEnt.h"
#include "framework/KivCoordinateSystem.h"

// Contains the data of an entity that has a location, a direction and a normal, which together are called its place.
// The entity can also have an anchor, which ties it to other objects.
//
// Each request to move the entity is passed to its anchor, which can fulfil, change or refuse the request. Without an
// anchor, the entity moves as requested. Requests that don't result in a valid place, such as scaling by 0, fail with
// `eInvalidInput`.
class VyreImpGeo_kiv : public VyreImpEnt {
    VYRE_DECLARE_CLASS(VyreImpGeo_kiv);

    VyreImpGeo_kiv() : place_(this) {}

    // Copies the data, the location, the direction and the normal of another entity. If that entity is anchored to
    // other objects, this one gets a copy of the anchor. Fails with `eInvalidInput` if the other entity has no
    // location.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;

    // --- functions that the framework calls ---
    Quarn::ErrorStatus referencesChanged(const KivReferenceNotice& notice) override;
    void list(KivPropertyWriter& writer) const override;
    // Called after the entity has been scaled. If the entity is anchored to another object, scales the distances that
    // its anchor stores. Classes that store lengths must override this function: call the base function, then scale the
    // lengths.
    Quarn::ErrorStatus applyScaling(const KivScaling& scaling) override;
    // Removes the entity's anchor if it refers to a null id. If `strict` is set, also removes an anchor that refers to
    // no object, or to something that isn't an entity.
    Quarn::ErrorStatus repair(int& repaired, bool strict) override;
    OxDbLine* makeNormalLine() const override { return normalLine(); }

    // --- functions that classes may override; keep their order, because compiled modules rely on it ---
    // Returns a line from the location along the normal. The caller must delete it.
    virtual OxDbLine* normalLine() const;
    virtual const OxGePoint3d& location() const { return place_.origin(); }
    // If `withoutUndo` is set, nothing is recorded for undo.
    virtual Quarn::ErrorStatus setLocation(const OxGePoint3d& location, bool withoutUndo);
    virtual const OxGeVector3d& direction() const { return place_.xAxis(); }
    virtual Quarn::ErrorStatus setDirection(const OxGeVector3d& direction);
    // Returns the angle of the direction about the normal, from 0 to 2π. It is measured from `normal.perpVector()`.
    virtual double rotation() const { return kivRotationOf(place_.zAxis(), place_.xAxis()); }
    virtual Quarn::ErrorStatus setRotation(double angle);
    virtual const OxGeVector3d& normal() const { return place_.zAxis(); }
    virtual Quarn::ErrorStatus setNormal(const OxGeVector3d& normal);
    virtual void getEcs(OxGeMatrix3d& ecs) const { ecs = place_.matrix(); }
    virtual OxGeMatrix3d ecs() const { return place_.matrix(); }
    // If the entity is anchored to another object, moves it to the place that the anchor requires. Does nothing if no
    // update is pending, unless `force` is set.
    virtual void updateFromAnchor(bool force);
    // Moves and turns the entity to the coordinate system `ecs`. If the entity is anchored to another object, the
    // anchor can change or refuse this, unless the anchor is switched off (GeoAnchor.h).
    virtual Quarn::ErrorStatus setEcs(const OxGeMatrix3d& ecs);
    // Gives the entity an anchor that is in no drawing yet, and takes ownership of this anchor. Fails with
    // `eInvalidInput` if the entity would then follow itself, directly or through other entities. If this function
    // fails or throws, the caller still owns the anchor.
    virtual Quarn::ErrorStatus setAnchor(KivAnchor* anchor);
    // Calls `setAnchor`, then moves the entity immediately to the place that the anchor requires. Fails with
    // `eInvalidInput` if the entity is in no drawing.
    virtual Quarn::ErrorStatus attachAnchor(KivAnchor* anchor);
    virtual OxDbObjectId anchorId() const { return anchor_.id(); }
    // Opens the entity's anchor, which ties it to other objects. Returns null if this isn't possible. The caller must
    // call `closeAnchor` afterwards. The class OpenAnchor (GeoAnchor.h) calls both functions.
    virtual KivAnchor* openAnchor() const { return anchor_.open(); }
    virtual void closeAnchor() const { anchor_.close(); }
    // Removes the anchor, so that the entity can be moved freely. If the anchor is in the drawing and belongs to this
    // entity, it is erased.
    virtual void releaseAnchor();
    virtual Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix);
    // Pass a number to the anchor. Only some classes of anchors use it, each in its own way (KivAnchor.h).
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
    // Changes the entity's location, direction or normal: calls `change` with the entity's anchor, lets the anchor
    // correct the result, and then calls `ecsChanged`.
    template <class Change>
    Quarn::ErrorStatus throughAnchor(Change&& change);
    template <class Change>
    Quarn::ErrorStatus through(KivAnchor& anchor, Change&& change, OpenAnchor<VyreImpGeo_kiv>* scope = nullptr);
    // Returns whether the entity has an anchor that has no effect at present, because anchors are suspended in the
    // drawing.
    bool isAnchorSuspended() const;
    bool movesWithReference();

    KivCoordinateSystem place_;
    mutable GeoAnchor anchor_;  // mutable, because opening it may first copy another entity's anchor
};

// Has the same data and functions as its base class. It exists because other product modules use its name.
class VyreImpGeo : public VyreImpGeo_kiv {
    VYRE_DECLARE_CLASS(VyreImpGeo);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int version) override;
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const override;
};
