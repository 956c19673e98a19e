#pragma once

#include "framework/KivCoordinateSystem.h"
#include "framework/KivDbObject.h"
#include "framework/KivImpEnt.h"

// A uniform scaling of an entity.
struct KivScaling {
    explicit KivScaling(const OxGeMatrix3d& matrix, bool referenceMoves = false)
        : factor(matrix.scale()), referenceMoves(referenceMoves) {}

    double factor;
    bool referenceMoves;  // the object that the entity is anchored to is scaled along
};

class KivAnchor;
class KivDbEntity;

// A database object that can hand out an anchor.
class KivAnchorSource {
public:
    virtual ~KivAnchorSource() = default;
    // A new one, in no drawing, which the caller owns.
    virtual KivAnchor* makeAnchor() const = 0;
};
// Null where the object hands out none.
KivAnchor* kivMakeAnchor(const OxDbObject& object);

// Decides how an entity may be placed. This one leaves it free: each request is fulfilled as it is.
//
// An anchor belongs to one entity, which owns it in the drawing. All others share the default anchor.
class KivAnchor : public KivDbObject, public KivAnchorSource {
public:
    OXRX_DECLARE_MEMBERS(KivAnchor);

    // Never deleted, closed or filed, and in no drawing.
    static KivAnchor* defaultAnchor();

    virtual Quarn::ErrorStatus setLocation(const OxGePoint3d& location, KivCoordinateSystem& place);
    // The x axis, as far as it lies in the plane of the normal. `eInvalidInput` for a direction along the normal.
    virtual Quarn::ErrorStatus setDirection(const OxGeVector3d& direction, KivCoordinateSystem& place);
    virtual Quarn::ErrorStatus setRotation(double angle, KivCoordinateSystem& place);
    // The rotation stays.
    virtual Quarn::ErrorStatus setNormal(const OxGeVector3d& normal, KivCoordinateSystem& place);
    virtual Quarn::ErrorStatus setEcs(const OxGeMatrix3d& ecs, KivCoordinateSystem& place);
    virtual Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix, KivCoordinateSystem& place);
    // What anchors of other kinds offer besides.
    virtual Quarn::ErrorStatus adjust1(double, KivCoordinateSystem&) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus adjust2(double, KivCoordinateSystem&) { return Quarn::eOk; }
    virtual Quarn::ErrorStatus adjust3(double, KivCoordinateSystem&) { return Quarn::eOk; }

    // Puts the entity where the anchor wants it.
    virtual void apply(KivCoordinateSystem&) {}
    virtual void notify(const KivReferenceNotice&) {}
    virtual void list(KivPropertyWriter&) const {}
    KivAnchor* makeAnchor() const override;
};

// The rotation of an x axis about the normal, from the normal's own reference direction: 0 to 2π.
double kivRotationOf(const OxGeVector3d& normal, const OxGeVector3d& xAxis);

// Ties an entity to others: when the first of them moves, the entity keeps its place relative to it.
class KivObjectAnchor : public KivAnchor {
public:
    OXRX_DECLARE_MEMBERS(KivObjectAnchor);

    const KivReferencePairs& references() const { return references_; }
    void clearReferences();
    void addReference(OxDbObjectId object, std::int32_t number);
    void replaceReference(OxDbObjectId from, OxDbObjectId to);

    std::vector<OxDbObjectId> referredObjects() const;
    // Whether the entity would follow itself by this anchor, perhaps by way of others.
    bool leadsBackTo(const OxDbObject& entity) const;
    // Has its entity told of changes to the objects, or no longer. The layer calls it as the anchor comes and goes.
    void registerEntity(bool follows) const;

    // An anchor that keeps distances scales them.
    virtual void scaleBy(const KivScaling&) {}
    virtual void mirrored(bool, KivDbEntity*, const OxGeMatrix3d&) {}

    // Whether the first object has moved without its entity: where the entity's module was missing.
    bool isBehind() const;
    // An object that can't be opened changes nothing.
    void apply(KivCoordinateSystem& place) override;

    Quarn::ErrorStatus setOwnerId(OxDbObjectId owner) override;
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;

private:
    bool movesAlong() const;

    KivReferencePairs references_;
    OxGeMatrix3d followed_;  // where the first object was when the entity last followed it
};
