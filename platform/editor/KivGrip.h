#pragma once

#include "editor/OxDbGripData.h"
#include "runtime/OxRxClass.h"

class KivStreamQuarn;

// A grip of the framework: an object in place of the host record's callbacks, which all lead to it.
//
//     grips.append(new MyGrip(endPoint(), *this)->hostRecord());
class KivGrip : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivGrip);

    KivGrip();
    // The entity may be a temporary one: only its id is kept.
    KivGrip(const OxGePoint3d& gripPoint, const OxDbObject& entity);
    KivGrip(const KivGrip&) = delete;
    KivGrip& operator=(const KivGrip&) = delete;

    // Where the grip was when dragging began.
    const OxGePoint3d& gripPoint() const { return record_.gripPoint; }
    bool hasGripPoint() const { return hasGripPoint_; }
    void setGripPoint(const OxGePoint3d& point);
    const OxGePoint3d& anchorPoint() const { return record_.gripPoint; }
    OxGeVector3d xAxis() const { return OxGeVector3d::kXAxis; }
    OxGeVector3d yAxis() const { return OxGeVector3d::kYAxis; }
    OxDbObjectId ownerId() const { return owner_; }
    // It goes with the grip.
    OxDbGripData* hostRecord() { return &record_; }

    // The glyph as it is dragged.
    const OxGePoint3d& currentPoint() const { return currentPoint_; }
    const OxGeVector3d& currentXAxis() const { return currentXAxis_; }
    const OxGeVector3d& currentYAxis() const { return currentYAxis_; }
    void setCurrentPoint(const OxGePoint3d& point) { currentPoint_ = point; }
    void setCurrentXAxis(const OxGeVector3d& axis) { currentXAxis_ = axis; }
    void setCurrentYAxis(const OxGeVector3d& axis) { currentYAxis_ = axis; }

    virtual OxDb::GripOpStatus hotGrip(OxDbObjectId /*entity*/, int /*contextFlags*/) { return OxDb::kGripOpDone; }
    // Moves the owner, by the entity's `moveGripPointsAt` with this grip.
    virtual Quarn::ErrorStatus applyDrag(const OxGeVector3d& offset);
    // A square about the current point, along the current axes; `size` is half its width in pixels.
    virtual void drawGlyph(KivStreamQuarn& context, OxDb::GripDrawType type, double size);

private:
    OxDbGripData record_;
    bool hasGripPoint_ = false;
    OxDbObjectId owner_;
    OxGePoint3d currentPoint_;
    OxGeVector3d currentXAxis_ = OxGeVector3d::kXAxis, currentYAxis_ = OxGeVector3d::kYAxis;
};
