#pragma once

#include "editor/KivEditDimension.h"
#include "framework/KivStreams.h"

// Chooses which dimensions a grip shows. It belongs to its grip.
class KivGripDimensions : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(KivGripDimensions);

    // The flags are only kept.
    explicit KivGripDimensions(KivGrip* grip, std::uint16_t flags = 0);

    KivGrip* grip() const { return grip_; }

    virtual void draw(KivStreamQuarn& /*context*/) {}
    // The drag has ended.
    virtual void releaseDimensions() {}
    // While the cursor stands over the grip; then while the grip is dragged: at its start, and after each step.
    virtual void appendStaticDimData(OxDbObjectId /*entity*/, double /*scale*/, OxArray<OxDbDimData*>& /*records*/) {}
    virtual void appendEditDimData(OxDbObjectId /*entity*/, double /*scale*/, OxArray<OxDbDimData*>& /*records*/) {}
    virtual void updateDimensions(OxDbObjectId /*entity*/, double /*scale*/, OxArray<OxDbDimData*>& /*records*/) {}
    virtual void setState(bool state) { state_ = state; }

protected:
    // False: there is nothing to show dimensions for.
    bool canShow(OxDbObjectId entity) const { return grip_ && !entity.isNull(); }
    // How large things are on the screen, in drawing units.
    void setScale(double scale) {
        if (scale > 0) size_ = distance_ = scale;
    }
    void applyDistance(KivEditDimension& dimension) const { dimension.setDistance(distance_); }
    // Only kept.
    void setUp(std::intptr_t argument = 0) { argument_ = argument; }

    bool state_ = false;
    OxGeVector3d secondNormal_;
    double size_ = 0, distance_ = 0;
    bool isDrawn_ = true;
    OxGeVector3d orientation_;  // that of the grip's plane

private:
    KivGrip* const grip_;
    const std::uint16_t flags_;
    std::intptr_t argument_ = 0;
};
