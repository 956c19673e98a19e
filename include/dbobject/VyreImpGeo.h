#pragma once

#include "dbobject/GeoAnchor.h"
#include "dbobject/VyreImpEnt.h"
#include "framework/KivCoordinateSystem.h"

// The half of a placed entity that owns its data: where the entity is, and the anchor that decides about it.
//
// Every wish for another place goes through the anchor, which may fulfil it, change it or refuse it; without one the
// entity goes where it is told. What isn't a place, such as one that a scaling by 0 would leave, is refused with
// `eInvalidInput`.
class VyreImpGeo_kiv : public VyreImpEnt {
    VYRE_DECLARE_CLASS(VyreImpGeo_kiv);

    VyreImpGeo_kiv() : place_(this) {}

    // The place and the anchor come along; a copy gets an anchor of its own. `eInvalidInput` for another kind of
    // entity.
    Quarn::ErrorStatus copyFrom(const OxRxObject* other) override;
    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus audit(OxDbAuditInfo* info) override;

    // --- the framework's questions and notices ---
    Quarn::ErrorStatus referencesChanged(const KivReferenceNotice& notice) override;
    void list(KivPropertyWriter& writer) const override;
    // Scales the anchor's distances. Classes that have a size scale it behind this one.
    Quarn::ErrorStatus applyScaling(const KivScaling& scaling) override;
    // Frees the entity of an anchor that refers to nothing. `strict`: also to what isn't an entity any more.
    Quarn::ErrorStatus repair(int& repaired, bool strict) override;
    OxDbLine* makeNormalLine() const override { return normalLine(); }

    // --- what classes override, in the interface's order ---
    // From the location along the normal; the caller deletes it.
    virtual OxDbLine* normalLine() const;
    virtual const OxGePoint3d& location() const { return place_.origin(); }
    // `withoutUndo`: nothing is recorded.
    virtual Quarn::ErrorStatus setLocation(const OxGePoint3d& location, bool withoutUndo);
    virtual const OxGeVector3d& direction() const { return place_.xAxis(); }
    virtual Quarn::ErrorStatus setDirection(const OxGeVector3d& direction);
    // About the normal, from its own reference direction; 0 to 2π.
    virtual double rotation() const { return kivRotationOf(place_.zAxis(), place_.xAxis()); }
    virtual Quarn::ErrorStatus setRotation(double angle);
    virtual const OxGeVector3d& normal() const { return place_.zAxis(); }
    virtual Quarn::ErrorStatus setNormal(const OxGeVector3d& normal);
    virtual void getEcs(OxGeMatrix3d& ecs) const { ecs = place_.matrix(); }
    virtual OxGeMatrix3d ecs() const { return place_.matrix(); }
    // Lets the anchor put the entity in its place, when something has changed or `force` asks for it.
    virtual void updateFromAnchor(bool force);
    // An entity whose anchor is switched off goes there all the same.
    virtual Quarn::ErrorStatus setEcs(const OxGeMatrix3d& ecs);
    // Takes the anchor over, which must be in no drawing yet. `eInvalidInput` where the entity would follow itself.
    // After a failure or an exception the anchor is still the caller's.
    virtual Quarn::ErrorStatus setAnchor(KivAnchor* anchor);
    // The same, and the entity is at once where the anchor wants it. `eInvalidInput` also outside a drawing.
    virtual Quarn::ErrorStatus attachAnchor(KivAnchor* anchor);
    virtual OxDbObjectId anchorId() const { return anchor_.id(); }
    // Null when it can't be opened; each other call needs a `closeAnchor`. OpenAnchor in GeoAnchor.h does both.
    virtual KivAnchor* openAnchor() const { return anchor_.open(); }
    virtual void closeAnchor() const { anchor_.close(); }
    // The entity is free. An anchor of its own in the drawing is erased.
    virtual void releaseAnchor();
    virtual Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix);
    // What anchors of other kinds offer besides.
    virtual Quarn::ErrorStatus adjustAnchor1(double argument);
    virtual Quarn::ErrorStatus adjustAnchor2(double argument);
    virtual Quarn::ErrorStatus adjustAnchor3(double argument);
    // The entity was somewhere else before.
    virtual void ecsChanged(const OxGeMatrix3d& /*former*/) {}
    virtual void setUpdatePending(bool pending);

    const KivCoordinateSystem& place() const { return place_; }
    GeoAnchor& anchor() { return anchor_; }
    const GeoAnchor& anchor() const { return anchor_; }

private:
    // Asks the anchor for the change, lets it have the last word, and tells the entity.
    template <class Change>
    Quarn::ErrorStatus throughAnchor(Change&& change);
    template <class Change>
    Quarn::ErrorStatus through(KivAnchor& anchor, Change&& change, OpenAnchor<VyreImpGeo_kiv>* scope = nullptr);
    // Whether anchors don't react at present, so that the entity is moved as if it had none.
    bool isAnchorSuspended() const;
    bool movesWithReference();

    KivCoordinateSystem place_;
    mutable GeoAnchor anchor_;  // opening it may find it gone, or make a copy's own
};

// For classes that want a name of their own.
class VyreImpGeo : public VyreImpGeo_kiv {
    VYRE_DECLARE_CLASS(VyreImpGeo);

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler* filer, int version) override;
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler* filer, int version) const override;
};
