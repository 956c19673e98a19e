#pragma once

#include "editor/KivEditDimension.h"
#include "framework/KivStreams.h"

// The dimensions that are shown for a grip. They belong to the grip.
class KivGripDimensions : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivGripDimensions);

    // `flags` are stored, but not used.
    explicit KivGripDimensions(KivGrip* grip, std::uint16_t flags = 0);

    KivGrip* grip() const { return grip_; }

    virtual void draw(KivStreamQuarn& /*context*/) {}
    // Called at the end of a drag.
    virtual void releaseDimensions() {}
    // Called, in this order: while the cursor is over the grip, at the start of a drag, and after each step of the
    // drag.
    virtual void appendStaticDimData(OxDbObjectId /*entity*/, double /*scale*/, OxArray<OxDbDimData*>& /*records*/) {}
    virtual void appendEditDimData(OxDbObjectId /*entity*/, double /*scale*/, OxArray<OxDbDimData*>& /*records*/) {}
    virtual void updateDimensions(OxDbObjectId /*entity*/, double /*scale*/, OxArray<OxDbDimData*>& /*records*/) {}
    virtual void setState(bool state) { state_ = state; }

protected:
    // Returns false if the grip or the entity is missing.
    bool canShow(OxDbObjectId entity) const { return grip_ && !entity.isNull(); }
    // Sets the size of the dimensions in drawing units, so that they have the same size on the screen at any zoom.
    void setScale(double scale) {
        if (scale > 0) size_ = distance_ = scale;
    }
    void applyDistance(KivEditDimension& dimension) const { dimension.setDistance(distance_); }
    // `argument` is stored, but not used.
    void setUp(std::intptr_t argument = 0) { argument_ = argument; }

    bool state_ = false;
    OxGeVector3d secondNormal_;
    double size_ = 0, distance_ = 0;
    bool isDrawn_ = true;
    OxGeVector3d orientation_;  // normal of the plane that the grip's axes span

private:
    KivGrip* const grip_;
    const std::uint16_t flags_;
    std::intptr_t argument_ = 0;
};
