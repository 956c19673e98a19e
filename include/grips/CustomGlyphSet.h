#pragma once

#include <unordered_map>
#include <vector>

#include "editor/OxEdGripGlyph.h"
#include "geometry/OxGePoint3d.h"

// Plain grip points, some of which have a special shape, for entities that don't provide grip records.
//
//     Quarn::ErrorStatus Pipe::subGetGripPoints(OxArray<OxGePoint3d>& points) const {
//         grips_.clear();
//         grips_.addGrip(start(), 0, 0, VyreGripSet::kTriangle);
//         grips_.addGrip(end(), 1, 0);
//         return grips_.buildGripPoints(points);
//     }
//
// The two tags of a grip tell the entity later what the grip stands for. Grips with a shape come first in the array.
class VyreGripSet {
public:
    enum Glyph : std::uint32_t { kNone = 0, kCross = 1, kTriangle = 2, kCircle = 3, kEllipse = 4 };

    virtual ~VyreGripSet() = default;

    // Returns the index of the grip among the grips with a shape, or among those without one.
    std::size_t addGrip(const OxGePoint3d& point, std::uint32_t firstTag, std::uint32_t secondTag,
                        std::uint32_t glyph = kNone);
    // Appends the grip points to `points`, and passes their shapes to the host.
    Quarn::ErrorStatus buildGripPoints(OxArray<OxGePoint3d>& points);
    // `index` is the grip's index in the array. If it is unknown, both tags are left unchanged.
    void getGripTags(std::uint32_t index, std::uint32_t& firstTag, std::uint32_t& secondTag) const;
    void clear();

    static const OxEdGripGlyph& crossGlyph();
    static const OxEdGripGlyph& triangleGlyph();
    static const OxEdGripGlyph& circleGlyph();
    static const OxEdGripGlyph& ellipseGlyph();
    // Passes shapes to the host, if the host supports them.
    static void setCustomGrips(OxEdGripGlyphs& glyphs);

private:
    struct Tags {
        std::uint32_t first, second;
    };
    struct Grip {
        OxGePoint3d point;
        Tags tags;
        std::uint32_t glyph;
    };
    std::vector<Grip> withGlyph_, plain_;
    std::unordered_map<std::uint32_t, Tags> tags_;
};
