#include "grips/GmConstraints.h"

#include "filers/OxDbDwgFiler.h"
#include "grips/FreeArcSolver.h"

using Quarn::ErrorStatus;

// --- an arc through a point ---

ErrorStatus VyrePGPassPtConstraint::dwgInFields(OxDbDwgFiler* filer) {
    return filer->readPoint2d(point_);
}

ErrorStatus VyrePGPassPtConstraint::dwgOutFields(OxDbDwgFiler* filer) const {
    return filer->writePoint2d(point_);
}

bool VyrePGPassPtConstraint::arcBulge(OxGePoint2d& start, OxGePoint2d& end, double& bulge) const {
    VyreCircularArc arc;
    if (!arc.setThreePoints(start, point_, end, OxGeContext::gTol.equalPoint())) return false;
    bulge = arc.bulge();
    return true;
}

// --- an arc of a given radius ---

ErrorStatus VyrePGRadiusConstraint::dwgInFields(OxDbDwgFiler* filer) {
    std::uint32_t flag = 0;
    filer->readDouble(radius_);
    const ErrorStatus status = filer->readUInt32(flag);
    isClockwise_ = flag != 0;
    return status;
}

ErrorStatus VyrePGRadiusConstraint::dwgOutFields(OxDbDwgFiler* filer) const {
    filer->writeDouble(radius_);
    return filer->writeUInt32(isClockwise_);
}

bool VyrePGRadiusConstraint::arcBulge(OxGePoint2d& start, OxGePoint2d& end, double& bulge) const {
    VyreCircularArc arc;
    if (!arc.setRadius(start, end, radius_, isClockwise_)) return false;
    bulge = arc.bulge();
    return true;
}

bool VyrePGRadiusConstraint::setRadius(double radius, bool isClockwise) {
    radius_ = radius;
    isClockwise_ = isClockwise;
    return true;
}

bool VyrePGRadiusConstraint::getRadius(double& radius, bool& isClockwise) const {
    radius = radius_;
    isClockwise = isClockwise_;
    return true;
}

// --- a free arc ---

namespace {

// Opens the line to which a path in the relation graph leads, and closes it at the end of the scope.
class OpenedLine {
public:
    explicit OpenedLine(const VyreRelPath& path) : path_(path) {
        VyreObject* object = nullptr;
        VyreRelNode* const node = path.resolve();
        isOpen_ = node && !node->getObject(object, VyreRelNode::Read);
        if (isOpen_) line_ = dynamic_cast<const VyreGmLinearCurve*>(object);
    }
    ~OpenedLine() {
        if (isOpen_) path_.release();
    }
    OpenedLine(const OpenedLine&) = delete;
    OpenedLine& operator=(const OpenedLine&) = delete;

    const VyreGmLinearCurve* get() const { return line_; }

private:
    const VyreRelPath& path_;
    bool isOpen_;
    const VyreGmLinearCurve* line_ = nullptr;
};

}  // namespace

bool VyreGmFreeArcPassPtConstraint::arcBulge(OxGePoint2d& start, OxGePoint2d& end, double& bulge) const {
    const OpenedLine incoming(incoming_), outgoing(outgoing_);
    VyreCircularArc arc;
    if (!solveFreeArc(incoming.get(), outgoing.get(), &point_, arc)) return false;
    start = arc.start();
    end = arc.end();
    bulge = arc.bulge();
    return true;
}
