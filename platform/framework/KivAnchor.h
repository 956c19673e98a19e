#pragma once

#include "framework/KivCoordinateSystem.h"
#include "framework/KivDbObject.h"
#include "framework/KivImpEnt.h"

// A uniform scaling of an entity.
struct KivScaling {
    explicit KivScaling(const OxGeMatrix3d& matrix, bool referenceMoves = false)
        : factor(matrix.scale()), referenceMoves(referenceMoves) {}

    double factor;
    bool referenceMoves;  // whether the object that the entity is anchored to is scaled too
};

class KivAnchor;
class KivDbEntity;

// Base class of database objects that can create an anchor.
class KivAnchorSource {
public:
    virtual ~KivAnchorSource() = default;
    // Returns a new anchor that is in no drawing. The caller owns it.
    virtual KivAnchor* makeAnchor() const = 0;
};
// Returns a new anchor, or null if the object isn't a `KivAnchorSource`.
KivAnchor* kivMakeAnchor(const OxDbObject& object);

// Decides where an entity can be placed. This base class allows every place: each function does exactly what was
// requested. Derived classes can change or refuse the request.
//
// An anchor belongs to one entity, which owns it in the drawing. All entities without an anchor of their own share the
// default anchor.
class KivAnchor : public KivDbObject, public KivAnchorSource {
public:
    OXRX_DECLARE_MEMBERS(KivAnchor);

    // The default anchor is in no drawing, and is never deleted, closed or filed.
    static KivAnchor* defaultAnchor();

    virtual Quarn::ErrorStatus setLocation(const OxGePoint3d& location, KivCoordinateSystem& place);
    // Sets the x axis to the part of the direction that lies in the plane of the normal. Returns `eInvalidInput` if the
    // direction is parallel to the normal.
    virtual Quarn::ErrorStatus setDirection(const OxGeVector3d& direction, KivCoordinateSystem& place);
    virtual Quarn::ErrorStatus setRotation(double angle, KivCoordinateSystem& place);
    // Keeps the rotation about the normal.
    virtual Quarn::ErrorStatus setNormal(const OxGeVector3d& normal, KivCoordinateSystem& place);
    virtual Quarn::ErrorStatus setEcs(const OxGeMatrix3d& ecs, KivCoordinateSystem& place);
    virtual Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix, KivCoordinateSystem& place);
    // Additional changes that derived classes may offer. What the number means depends on the class.
    virtual Quarn::ErrorStatus adjust1(double, KivCoordinateSystem&) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus adjust2(double, KivCoordinateSystem&) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus adjust3(double, KivCoordinateSystem&) { return Quarn::eOk; }

    // Moves the entity to the place that the anchor requires.
    virtual void apply(KivCoordinateSystem&) {}
    virtual void notify(const KivReferenceNotice&) {}
    virtual void list(KivPropertyWriter&) const {}
    KivAnchor* makeAnchor() const override;
};

// Returns the rotation of the x axis about the normal, from 0 to 2π. It is measured from `normal.perpVector()`.
double kivRotationOf(const OxGeVector3d& normal, const OxGeVector3d& xAxis);

// Ties an entity to other objects. When the first of these objects moves, the entity moves with it.
class KivObjectAnchor : public KivAnchor {
public:
    OXRX_DECLARE_MEMBERS(KivObjectAnchor);

    const KivReferencePairs& references() const { return references_; }
    void clearReferences();
    void addReference(OxDbObjectId object, std::int32_t number);
    void replaceReference(OxDbObjectId from, OxDbObjectId to);

    std::vector<OxDbObjectId> referredObjects() const;
    // Returns whether the entity would follow itself, directly or through other entities, if it had this anchor.
    bool wouldMakeEntityFollowItself(const OxDbObject& entity) const;
    // Registers the entity as a follower of the objects, or unregisters it (KivFollowers.h). The framework calls this
    // when the anchor enters or leaves the drawing.
    void registerEntity(bool follows) const;

    // Scales the distances to the objects, if the anchor keeps any.
    virtual void scaleBy(const KivScaling&) {}
    virtual void mirrored(bool, KivDbEntity*, const OxGeMatrix3d&) {}

    // Returns whether the first of these objects has moved but the entity hasn't followed it. This happens while the
    // entity's module isn't loaded.
    bool hasMissedMove() const;
    // Changes nothing if the object can't be opened.
    void apply(KivCoordinateSystem& place) override;

    Quarn::ErrorStatus setOwnerId(OxDbObjectId owner) override;
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    bool isTransformedWithReference() const;

    KivReferencePairs references_;
    OxGeMatrix3d followed_;  // place of the first object when the entity last followed it
};
