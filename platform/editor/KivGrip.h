#pragma once

#include "editor/KivGripConstraint.h"
#include "editor/KivGripDimensions.h"
#include "editor/OxDbGripData.h"

// Attached to grips that have several modes. It only stores its arguments.
class KivGripCompanion {
public:
    explicit KivGripCompanion(int kind) : kind_(kind) {}
    void init(int first, int second) { first_ = first, second_ = second; }

private:
    [[maybe_unused]] int kind_, first_ = 0, second_ = 0;
};

// A grip of the framework. The host's grips are records with callbacks (OxDbGripData.h). This class has such a record,
// whose callbacks call the functions of the object.
//
//     auto grip = std::make_unique<KivGrip>(endPoint(), *this);
//     grip->setConstraint(std::make_unique<MyConstraint>(grip.get()));
//     grips.append(grip.release()->hostRecord());
//
// The constraint limits where the grip can be dragged. The dimensions are shown during the drag, and the user can type
// values into them.
class KivGrip : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivGrip);

    KivGrip();
    // `entity` may be a temporary object, because only its id is stored.
    KivGrip(const OxGePoint3d& gripPoint, const OxDbObject& entity);
    ~KivGrip() override;
    KivGrip(const KivGrip&) = delete;
    KivGrip& operator=(const KivGrip&) = delete;

    // The position of the grip on its entity. It doesn't change during a drag.
    const OxGePoint3d& gripPoint() const { return record_.gripPoint; }
    bool hasGripPoint() const { return hasGripPoint_; }
    void setGripPoint(const OxGePoint3d& point);
    // The current position, around which the glyph is drawn.
    const OxGePoint3d& anchorPoint() const { return glyph_.point; }
    OxGeVector3d xAxis() const { return OxGeVector3d::kXAxis; }
    OxGeVector3d yAxis() const { return OxGeVector3d::kYAxis; }
    OxDbObjectId ownerId() const { return owner_; }
    // The record belongs to the grip and is destroyed with it.
    OxDbGripData* hostRecord() { return &record_; }

    // The current position and axes of the glyph. They change during a drag.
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
    // Moves the owner: calls the entity's `moveGripPointsAt` with this grip.
    virtual Quarn::ErrorStatus applyDrag(const OxGeVector3d& offset);
    // Draws a square around the current position, along the current axes. `size` is half its width in pixels.
    virtual void drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType type, double size);

    // --- a drag: the host calls these functions, see OxEdGripSession.h ---
    // If `isFree` is set, the host moves the entity itself, and the constraint isn't used.
    void beginDrag(bool isFree);
    // Moves the grip to the point that is allowed for this position of the cursor. If this fails, the grip isn't moved.
    Quarn::ErrorStatus dragTo(const OxGePoint3d& input);
    // Draws the lines of the constraint and of the dimensions.
    void drawDrag(KivStreamQuarn& context);
    // Moves the grip to where the dimension has the value. Values that were typed into other dimensions, at right
    // angles to this one, are kept. If the value isn't allowed or the constraint keeps the grip away from that point,
    // returns `eInvalidInput` and doesn't move the grip.
    Quarn::ErrorStatus applyTypedValue(KivEditDimension& dimension, double value);
    // Moves the glyph back to where it was before the drag.
    void endDrag();

private:
    struct Glyph {
        OxGePoint3d point;
        OxGeVector3d xAxis = OxGeVector3d::kXAxis, yAxis = OxGeVector3d::kYAxis;
    };

    void appendEditDimensions(OxDbObjectId entity, double scale, OxArray<OxDbDimData*>& records);
    void setGlyphAxes(const OxGeVector3d& xAxis, const OxGeVector3d& yAxis);
    bool moveToShowValue(KivEditDimension& dimension, double value);

    OxDbGripData record_;
    bool hasGripPoint_ = false, isFree_ = false;
    OxDbObjectId owner_;
    OxGePoint3d inputPoint_;
    Glyph glyph_;
    std::optional<Glyph> beforeDrag_;
    std::unique_ptr<KivGripConstraint> constraint_;
    std::unique_ptr<KivGripDimensions> dimensions_;
    std::shared_ptr<KivGripCompanion> companion_;
    // Scale and dimensions of the current drag.
    double scale_ = 0;
    OxArray<OxDbDimData*> shown_;
};
