#pragma once

#include "database/ObjectFields.h"
#include "database/OxDbFullSubentPath.h"
#include "database/OxDbObject.h"
#include "database/ProxyFlags.h"
#include "geometry/OxGeMatrix3d.h"
#include "geometry/OxGePlane.h"

class OxDbGripData;
using OxDbGripDataPtrArray = OxArray<OxDbGripData*>;

namespace OxDb {

// Which of two entities are extended before they are intersected.
enum Intersect { kAsTheyAre = 0, kExtendThis = 1, kExtendOther = 2, kExtendBoth = 3 };

enum SnapMode { kSnapInsertion = 7 };
enum GripStat { kGripsDone = 1 };
enum Visibility : std::int32_t { kInvisible = 1, kVisible = 0 };

}  // namespace OxDb

// A field that can't be changed for a proxy unless the original class allowed it.
#define OXDB_PROPERTY(change, Type, getter, setter, ...) \
    OXDB_GUARDED_FIELD(Type, getter, setter, errorMessageFor(OxDb::change), __VA_ARGS__)

// An object that can be drawn. Entities can be created, changed, measured and deleted without a drawing.
//
// A null layer id stands for layer "0" of the entity's drawing. A null linetype or material id stands for "ByLayer". So
// an entity needs no drawing before it is added to one, and an entity with default properties doesn't refer to other
// objects.
class OxDbEntity : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbEntity);

    OxDbEntity* asEntity() final { return this; }
    // Returns the block that owns the entity.
    OxDbObjectId blockId() const { return ownerId(); }

    // --- properties ---
    // `doSubents` and `allowHidden` are ignored. Names are looked up in the entity's drawing, or in the working drawing
    // if the entity is in none.
    OxDbObjectId layerId() const;
    CString layer() const;
    Quarn::ErrorStatus setLayer(OxDbObjectId layer, bool doSubents = true, bool allowHidden = false);
    Quarn::ErrorStatus setLayer(const char16_t* name, bool doSubents = true, bool allowHidden = false);
    // Returns whether the entity can't be opened for write because its layer is locked. This also works while the layer
    // itself is open for write.
    bool isOnLockedLayer() const;
    OxDbObjectId linetypeId() const;
    CString linetype() const;
    Quarn::ErrorStatus setLinetype(OxDbObjectId linetype);
    Quarn::ErrorStatus setLinetype(const char16_t* name);
    OxDbObjectId materialId() const;
    Quarn::ErrorStatus setMaterial(OxDbObjectId material, bool doSubents = true);

    OxCmColor color() const { return OxCmColor(entityColor()); }
    Quarn::ErrorStatus setColor(const OxCmColor& color) { return setEntityColor(color.entityColor()); }
    std::uint16_t colorIndex() const { return entityColor().colorIndex(); }
    Quarn::ErrorStatus setColorIndex(std::uint16_t index);
    OXDB_PROPERTY(kColorChangeAllowed, OxCmEntityColor, entityColor, setEntityColor, OxCmEntityColor::kByLayer);
    OXDB_PROPERTY(kLinetypeScaleChangeAllowed, double, linetypeScale, setLinetypeScale, 1.0);
    OXDB_PROPERTY(kLineWeightChangeAllowed, std::int32_t, lineWeight, setLineWeight, OxDb::kLineWeightByLayer);
    // 0: by layer, 1: by block, 2: the drawing's default, 3: the entry `plotStyleNameId` of the plot style dictionary.
    OXDB_PROPERTY(kPlotStyleNameChangeAllowed, std::int32_t, plotStyleNameType, setPlotStyleNameType, 0);
    OXDB_PROPERTY(kPlotStyleNameChangeAllowed, OxDbHardPointerId, plotStyleNameId, setPlotStyleNameId);
    OXDB_FIELD(OxCmTransparency, transparency, setTransparency);
    OXDB_PROPERTY(kVisibilityChangeAllowed, OxDb::Visibility, visibility, setVisibility, OxDb::kVisible);

public:
    // Sets the properties of a new entity. They are the same for all drawings, so the argument is ignored.
    void setDatabaseDefaults(OxDbDatabase* = nullptr);

    // --- graphics mark ---
    // Returns whether the graphics may have changed. Every modification with `assertWriteEnabled` sets the mark. A
    // caller that changes only data saves the mark first, and restores it afterwards.
    bool isModifiedGraphics() const { return graphicsModified(); }
    void recordGraphicsModified(bool modified = true) { setGraphicsModified(modified); }

    // --- geometry ---
    Quarn::ErrorStatus transformBy(const OxGeMatrix3d& matrix);
    // Creates a transformed copy, which is in no drawing and belongs to the caller.
    Quarn::ErrorStatus getTransformedCopy(const OxGeMatrix3d& matrix, OxDbEntity*& copy) const;
    virtual void getEcs(OxGeMatrix3d& system) const { system.setToIdentity(); }

    // Appends the intersections of the two entities, as points of this entity. With a plane, the entities only need to
    // cross as seen along its normal. A marker selects a part of its entity; 0 selects the whole entity.
    Quarn::ErrorStatus intersectWith(const OxDbEntity* other, OxDb::Intersect type, OxArray<OxGePoint3d>& points,
                                     std::int64_t thisMarker = 0, std::int64_t otherMarker = 0) const;
    Quarn::ErrorStatus intersectWith(const OxDbEntity* other, OxDb::Intersect type, const OxGePlane& plane,
                                     OxArray<OxGePoint3d>& points, std::int64_t thisMarker = 0,
                                     std::int64_t otherMarker = 0) const;

    // Creates simpler entities that can replace this one. They belong to the caller.
    Quarn::ErrorStatus explode(OxArray<void*>& entities) const { return subExplode(entities); }
    void list() const { subList(); }
    Quarn::ErrorStatus getSnapPoints(OxDb::SnapMode mode, OxArray<OxGePoint3d>& points) const {
        return subGetSnapPoints(mode, points);
    }
    virtual void dragStatus(int /*status*/) {}

    // --- parts and grips ---
    Quarn::ErrorStatus highlight(const OxDbFullSubentPath& path, bool highlightAll = false) const {
        return subHighlight(path, highlightAll);
    }
    Quarn::ErrorStatus unhighlight(const OxDbFullSubentPath& path, bool highlightAll = false) const {
        return subUnhighlight(path, highlightAll);
    }
    Quarn::ErrorStatus getSubentPathsAtGsMarker(OxDb::SubentType type, std::int64_t marker, const OxGePoint3d& pick,
                                                const OxGeMatrix3d& view, OxArray<OxDbFullSubentPath>& paths) const {
        return subGetSubentPathsAtGsMarker(type, marker, pick, view, paths);
    }
    Quarn::ErrorStatus getGsMarkersAtSubentPath(const OxDbFullSubentPath& path, OxArray<std::int64_t>& markers) const {
        return subGetGsMarkersAtSubentPath(path, markers);
    }
    // Returns the grips with their data. If this fails, the caller uses the second function, which returns only points.
    Quarn::ErrorStatus getGripPoints(OxDbGripDataPtrArray& grips, double viewUnitSize, int gripSize,
                                     const OxGeVector3d& viewDirection, int flags) const {
        return subGetGripPoints(grips, viewUnitSize, gripSize, viewDirection, flags);
    }
    Quarn::ErrorStatus getGripPoints(OxArray<OxGePoint3d>& points) const { return subGetGripPoints(points); }
    Quarn::ErrorStatus moveGripPointsAt(const OxArray<int>& indices, const OxGeVector3d& offset) {
        return subMoveGripPointsAt(indices, offset);
    }
    // `grips` contains the application data of each grip that moves.
    Quarn::ErrorStatus moveGripPointsAt(const OxArray<void*>& grips, const OxGeVector3d& offset, int flags) {
        return subMoveGripPointsAt(grips, offset, flags);
    }
    void gripStatus(OxDb::GripStat status) { subGripStatus(status); }

protected:
    std::uint32_t subSetAttributes(OxGiSubEntityTraits* traits) override;

    // Returns a failure if the entity is a proxy and its original class didn't allow this change.
    virtual Quarn::ErrorStatus errorMessageFor(OxDb::ProxyFlags) const { return Quarn::eOk; }

    // Functions that entity classes override.
    virtual Quarn::ErrorStatus subTransformBy(const OxGeMatrix3d&) { return Quarn::eNotApplicable; }
    virtual Quarn::ErrorStatus subGetTransformedCopy(const OxGeMatrix3d& matrix, OxDbEntity*& copy) const;
    virtual Quarn::ErrorStatus subIntersectWith(const OxDbEntity* other, OxDb::Intersect type, const OxGePlane* plane,
                                                OxArray<OxGePoint3d>& points, std::int64_t thisMarker,
                                                std::int64_t otherMarker) const;
    virtual Quarn::ErrorStatus subExplode(OxArray<void*>&) const { return Quarn::eCannotExplodeEntity; }
    virtual void subList() const {}
    virtual Quarn::ErrorStatus subGetSnapPoints(OxDb::SnapMode, OxArray<OxGePoint3d>&) const { return Quarn::eOk; }
    virtual Quarn::ErrorStatus subHighlight(const OxDbFullSubentPath&, bool) const { return Quarn::eOk; }
    virtual Quarn::ErrorStatus subUnhighlight(const OxDbFullSubentPath&, bool) const { return Quarn::eOk; }
    virtual Quarn::ErrorStatus subGetSubentPathsAtGsMarker(OxDb::SubentType, std::int64_t, const OxGePoint3d&,
                                                           const OxGeMatrix3d&, OxArray<OxDbFullSubentPath>&) const {
        return Quarn::eNotImplementedYet;
    }
    virtual Quarn::ErrorStatus subGetGsMarkersAtSubentPath(const OxDbFullSubentPath&, OxArray<std::int64_t>&) const {
        return Quarn::eNotImplementedYet;
    }
    virtual Quarn::ErrorStatus subGetGripPoints(OxDbGripDataPtrArray&, double, int, const OxGeVector3d&, int) const {
        return Quarn::eNotImplementedYet;
    }
    virtual Quarn::ErrorStatus subGetGripPoints(OxArray<OxGePoint3d>&) const { return Quarn::eNotImplementedYet; }
    virtual Quarn::ErrorStatus subMoveGripPointsAt(const OxArray<int>&, const OxGeVector3d&) {
        return Quarn::eNotImplementedYet;
    }
    virtual Quarn::ErrorStatus subMoveGripPointsAt(const OxArray<void*>&, const OxGeVector3d&, int) {
        return Quarn::eNotImplementedYet;
    }
    virtual void subGripStatus(OxDb::GripStat) {}

public:
    virtual Quarn::ErrorStatus subGetGripPointsAtSubentPath(const OxDbFullSubentPath&, OxDbGripDataPtrArray&, double,
                                                            int, const OxGeVector3d&, int) const {
        return Quarn::eNotImplementedYet;
    }
    virtual Quarn::ErrorStatus subMoveGripPointsAtSubentPaths(const OxArray<OxDbFullSubentPath>&, const OxArray<void*>&,
                                                              const OxGeVector3d&, int) {
        return Quarn::eNotImplementedYet;
    }
    virtual Quarn::ErrorStatus subDeleteSubentPaths(const OxArray<OxDbFullSubentPath>&) {
        return Quarn::eNotImplementedYet;
    }
    virtual void subSubentGripStatus(OxDb::GripStat, const OxDbFullSubentPath&) {}

    OXDB_FILED_FIELDS;
    OxDbHardPointerId layer_, linetype_, material_;
};
