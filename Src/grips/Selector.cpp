#include "grips/Selector.h"

#include "grips/SelectionChain.h"

// --- reading ---

static OxGePoint3d pointOf(const resbuf& element) {
    const auto& [x, y, z] = element.resval.rpoint;
    return {x, y, z};
}

bool VyrePointDescriptor::readResbuf(const resbuf*& cursor) {
    if (!takeElement(cursor, kListBegin)) return false;
    if (!isElement(cursor, kInt16)) return false;
    id = cursor->resval.rint;
    cursor = cursor->rbnext;
    if (!isElement(cursor, kPoint)) return false;
    point = pointOf(*cursor);
    cursor = cursor->rbnext;
    hasVector = isElement(cursor, kPoint);
    vector = hasVector ? pointOf(*cursor) - OxGePoint3d::kOrigin : OxGeVector3d();
    if (hasVector) cursor = cursor->rbnext;
    return isElement(cursor, kListEnd) && cursor->rbnext;
}

bool readPointDescriptorList(const resbuf*& cursor, VyrePointDescriptors& points) {
    bool isComplete = isElement(cursor, kListBegin);
    while (isElement(cursor, kListBegin)) {
        VyrePointDescriptor point;
        if (!point.readResbuf(cursor)) return false;
        points.push_back(point);
        cursor = cursor->rbnext;
    }
    return isComplete && isElement(cursor, kListEnd);
}

// --- geometry ---

VyreImpSelector::VyreImpSelector(const VyrePointDescriptors& points) {
    for (const VyrePointDescriptor& descriptor : points)
        if (!descriptor.hasVector) vertices_.push_back(descriptor.point);
}

void VyreImpSelector::getPoints(OxArray<OxGePoint3d>& points) const {
    points.removeAll();
    for (const OxGePoint3d& vertex : vertices_) points.append(vertex);
}

// A point is inside if a ray from it in the direction of +X crosses an odd number of edges. The formula for a crossing
// avoids a division.
bool VyreVolumeSelector::isInside(const OxGePoint3d& point) const {
    if (vertices_.size() < 3) return false;
    const OxGePoint3d* from = &vertices_.back();
    bool wasAbove = from->y >= point.y, isInside = false;
    for (const OxGePoint3d& to : vertices_) {
        const bool isAbove = to.y >= point.y;
        if (wasAbove != isAbove) {
            const bool isRight = (to.y - point.y) * (from->x - to.x) >= (to.x - point.x) * (from->y - to.y);
            if (isRight == isAbove) isInside = !isInside;
        }
        wasAbove = isAbove;
        from = &to;
    }
    return isInside;
}
