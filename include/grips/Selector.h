#pragma once

#include <vector>

#include "geometry/OxArray.h"
#include "geometry/OxGePoint3d.h"

struct resbuf;

// A point that the user has given while selecting, sometimes with a direction.
struct VyrePointDescriptor {
    VyrePointDescriptor() = default;
    VyrePointDescriptor(const OxGePoint3d& point) : point(point) {}
    VyrePointDescriptor(double x, double y, double z) : point(x, y, z) {}

    // On success the cursor stands on the list's end. An end that nothing follows is a failure.
    bool readResbuf(const resbuf*& cursor);

    OxGePoint3d point;
    OxGeVector3d vector;
    std::int32_t id = 0;
    bool hasVector = false;
};
using VyrePointDescriptors = std::vector<VyrePointDescriptor>;

// Appends all descriptors at the cursor. False when there is none, one isn't complete, or no list's end follows.
bool readPointDescriptorList(const resbuf*& cursor, VyrePointDescriptors& points);

// Tells which points a selection takes in. A fence takes in none: it stands for what crosses it.
class VyreSelector {
public:
    virtual bool isInside(const OxGePoint3d& point) const = 0;
    // No selector here answers true.
    virtual bool isSelected(const OxGePoint3d& point) const = 0;
    virtual ~VyreSelector() = default;
};

class VyreImpSelector : public VyreSelector {
public:
    bool isInside(const OxGePoint3d&) const override { return false; }
    bool isSelected(const OxGePoint3d&) const override { return false; }

    // Of the shape; whatever the list held before is gone.
    void getPoints(OxArray<OxGePoint3d>& points) const;
    void getPoints(std::vector<OxGePoint3d>& points) const { points = vertices_; }

protected:
    // Descriptors with a vector are no vertices.
    explicit VyreImpSelector(const VyrePointDescriptors& points);

    std::vector<OxGePoint3d> vertices_;
};

// A polygon in plan, however high its points lie.
class VyreVolumeSelector : public VyreImpSelector {
public:
    VyreVolumeSelector(const VyrePointDescriptors& points, bool isCrossing)
        : VyreImpSelector(points), isCrossing_(isCrossing) {}

    bool isInside(const OxGePoint3d& point) const override;
    // Also takes what lies only partly inside.
    bool isCrossing() const { return isCrossing_; }

private:
    const bool isCrossing_;
};

class VyreFenceSelector : public VyreImpSelector {
public:
    explicit VyreFenceSelector(const VyrePointDescriptors& points) : VyreImpSelector(points) {}
};
