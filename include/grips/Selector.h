#pragma once

#include <vector>

#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"

struct resbuf;

// A point that the user has entered while selecting entities. Some points also have a direction.
struct VyrePointDescriptor {
    VyrePointDescriptor() = default;
    VyrePointDescriptor(const OxGePoint3d& point) : point(point) {}
    VyrePointDescriptor(double x, double y, double z) : point(x, y, z) {}

    // Reads the point from the chain of values by which the host describes a selection (OxEdSelection.h). Within the
    // chain, a point is a list with a beginning and an end mark. `cursor` must be at the beginning mark, and is moved
    // to the end mark. Returns false if the list has an error, or if no value follows the list.
    bool readResbuf(const resbuf*& cursor);

    OxGePoint3d point;
    OxGeVector3d vector;
    std::int32_t id = 0;
    bool hasVector = false;
};
using VyrePointDescriptors = std::vector<VyrePointDescriptor>;

// Reads points up to the end of the list that contains them, and appends them to `points`. Returns false if there are
// no points, if a point is incomplete, or if the list contains something else after the points.
bool readPointDescriptorList(const resbuf*& cursor, VyrePointDescriptors& points);

// The shape with which the user has selected entities: a polygon or a fence. A fence is an open line that selects the
// entities that it crosses. No point is inside a fence.
class VyreSelector {
public:
    virtual bool isInside(const OxGePoint3d& point) const = 0;
    // Not supported: all selectors of this module return false.
    virtual bool isSelected(const OxGePoint3d& point) const = 0;
    virtual ~VyreSelector() = default;
};

class VyreImpSelector : public VyreSelector {
public:
    bool isInside(const OxGePoint3d&) const override { return false; }
    bool isSelected(const OxGePoint3d&) const override { return false; }

    // Set `points` to the vertices of the shape.
    void getPoints(OxArray<OxGePoint3d>& points) const;
    void getPoints(std::vector<OxGePoint3d>& points) const { points = vertices_; }

protected:
    // Points that have a direction aren't used as vertices.
    explicit VyreImpSelector(const VyrePointDescriptors& points);

    std::vector<OxGePoint3d> vertices_;
};

// A polygon seen from above. The z coordinates of its vertices are ignored.
class VyreVolumeSelector : public VyreImpSelector {
public:
    VyreVolumeSelector(const VyrePointDescriptors& points, bool isCrossing)
        : VyreImpSelector(points), isCrossing_(isCrossing) {}

    bool isInside(const OxGePoint3d& point) const override;
    // Returns whether the polygon also selects entities that are only partly inside.
    bool isCrossing() const { return isCrossing_; }

private:
    const bool isCrossing_;
};

class VyreFenceSelector : public VyreImpSelector {
public:
    explicit VyreFenceSelector(const VyrePointDescriptors& points) : VyreImpSelector(points) {}
};
