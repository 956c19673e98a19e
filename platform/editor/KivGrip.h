#pragma once

#include "editor/KivGripConstraint.h"
#include "editor/KivGripDimensions.h"
#include "editor/OxDbGripData.h"

// Goes along with grips that have several modes; nobody asks it anything.
class KivGripCompanion {
public:
    explicit KivGripCompanion(int kind) : kind_(kind) {}
    void init(int first, int second) { first_ = first, second_ = second; }

private:
    [[maybe_unused]] int kind_, first_ = 0, second_ = 0;
};

// A grip of the framework: an object in place of the host record's callbacks, which all lead to it.
//
//     auto grip = std::make_unique<KivGrip>(endPoint(), *this);
//     grip->setConstraint(std::make_unique<MyConstraint>(grip.get()));
//     grips.append(grip.release()->hostRecord());
//
// Its constraint says where it may be dragged, its dimensions what is shown and can be typed meanwhile.
class KivGrip : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivGrip);

    KivGrip();
    // The entity may be a temporary one: only its id is kept.
    KivGrip(const OxGePoint3d& gripPoint, const OxDbObject& entity);
    ~KivGrip() override;
    KivGrip(const KivGrip&) = delete;
    KivGrip& operator=(const KivGrip&) = delete;

    // Where the grip was when dragging began.
    const OxGePoint3d& gripPoint() const { return record_.gripPoint; }
    bool hasGripPoint() const { return hasGripPoint_; }
    void setGripPoint(const OxGePoint3d& point);
    // Where it is now; the glyph is drawn around it.
    const OxGePoint3d& anchorPoint() const { return glyph_.point; }
    OxGeVector3d xAxis() const { return OxGeVector3d::kXAxis; }
    OxGeVector3d yAxis() const { return OxGeVector3d::kYAxis; }
    OxDbObjectId ownerId() const { return owner_; }
    // It goes with the grip.
    OxDbGripData* hostRecord() { return &record_; }

    // The glyph as it is dragged.
    const OxGePoint3d& currentPoint() const { return glyph_.point; }
    const OxGeVector3d& currentXAxis() const { return glyph_.xAxis; }
    const OxGeVector3d& currentYAxis() const { return glyph_.yAxis; }
    void setCurrentPoint(const OxGePoint3d& point) { glyph_.point = point; }
    void setCurrentXAxis(const OxGeVector3d& axis) { glyph_.xAxis = axis; }
    void setCurrentYAxis(const OxGeVector3d& axis) { glyph_.yAxis = axis; }

    void setConstraint(std::unique_ptr<KivGripConstraint> constraint) { constraint_ = std::move(constraint); }
    KivGripConstraint* constraint() const { return constraint_.get(); }
    void setDimensions(std::unique_ptr<KivGripDimensions> dimensions) { dimensions_ = std::move(dimensions); }
    KivGripDimensions* dimensions() const { return dimensions_.get(); }
    void setCompanion(std::shared_ptr<KivGripCompanion> companion) { companion_ = std::move(companion); }

    virtual OxDb::GripOpStatus hotGrip(OxDbObjectId /*entity*/, int /*contextFlags*/) { return OxDb::kGripOpDone; }
    // Moves the owner, by the entity's `moveGripPointsAt` with this grip.
    virtual Quarn::ErrorStatus applyDrag(const OxGeVector3d& offset);
    // A square about the current point, along the current axes; `size` is half its width in pixels.
    virtual void drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType type, double size);

    // --- a drag, as the host's session leads it ---
    // Free: the constraint isn't asked, since the host moves the entity by itself.
    void beginDrag(bool isFree);
    // One step: where the cursor is. Another answer than 0: the grip stays where it was.
    Quarn::ErrorStatus dragTo(const OxGePoint3d& input);
    // The constraint's and the dimensions' lines.
    void drawDrag(KivStreamQuarn& context);
    // Goes to where the dimension has the value. What has been typed into dimensions across it stays. `eInvalidInput`
    // when the value isn't allowed, or the constraint doesn't let the grip through: then it is where it was.
    Quarn::ErrorStatus typeValue(KivEditDimension& dimension, double value);
    // The glyph goes back to where it was before.
    void endDrag();

private:
    struct Glyph {
        OxGePoint3d point;
        OxGeVector3d xAxis = OxGeVector3d::kXAxis, yAxis = OxGeVector3d::kYAxis;
    };

    void appendEditDimensions(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records);
    void turnTo(const OxGeVector3d& xAxis, const OxGeVector3d& yAxis);
    bool goesWhereItShows(KivEditDimension& dimension, double value);

    OxDbGripData record_;
    bool hasGripPoint_ = false, isFree_ = false;
    OxDbObjectId owner_;
    OxGePoint3d inputPoint_;
    Glyph glyph_;
    std::optional<Glyph> beforeDrag_;
    std::unique_ptr<KivGripConstraint> constraint_;
    std::unique_ptr<KivGripDimensions> dimensions_;
    std::shared_ptr<KivGripCompanion> companion_;
    // Of the present drag.
    double scale_ = 0;
    OxArray<OxDbDimData*> shown_;
};
