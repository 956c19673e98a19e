#pragma once

#include <vector>

#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"

struct resbuf;

// A point that the user has entered while selecting entities, sometimes with a direction.
struct VyrePointDescriptor {
    VyrePointDescriptor() = default;
    VyrePointDescriptor(const OxGePoint3d& point) : point(point) {}
    VyrePointDescriptor(double x, double y, double z) : point(x, y, z) {}

    // Reads a point, which is a list of its own within the chain. On success, the cursor is left at the value that
    // marks the end of this list. Fails if the chain has no more values after that.
    bool readResbuf(const resbuf*& cursor);

    OxGePoint3d point;
    OxGeVector3d vector;
    std::int32_t id = 0;
    bool hasVector = false;
};
using VyrePointDescriptors = std::vector<VyrePointDescriptor>;

// Appends all points at the cursor. Returns false if there is none, if a point is incomplete, or if the enclosing list
// doesn't end after the last point.
bool readPointDescriptorList(const resbuf*& cursor, VyrePointDescriptors& points);

// Tells which points are inside the shape with which the user has selected entities. A fence has no inside, because it
// selects the entities that it crosses.
class VyreSelector {
public:
    virtual bool isInside(const OxGePoint3d& point) const = 0;
    // All selectors of this module return false.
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

// A polygon seen from above. The heights of its vertices are ignored.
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
