#pragma once

#include <unordered_map>
#include <vector>

#include "editor/OxEdGripGlyph.h"
#include "geometry/OxGePoint3d.h"

// Plain grip points, some of them with shapes of their own, for entities that hand out no grip records.
//
//     Quarn::ErrorStatus Pipe::subGetGripPoints(OxArray<OxGePoint3d>& points) const {
//         grips_.clear();
//         grips_.addGrip(start(), 0, 0, VyreGripSet::kTriangle);
//         grips_.addGrip(end(), 1, 0);
//         return grips_.buildGripPoints(points);
//     }
//
// The two tags tell later what a grip stands for. Grips with shapes come first in the array.
class VyreGripSet {
public:
    enum Glyph : std::uint32_t { kNone = 0, kCross = 1, kTriangle = 2, kCircle = 3, kEllipse = 4 };

    virtual ~VyreGripSet() = default;

    // Answers the grip's place among those that have a shape, or among those that have none.
    std::size_t addGrip(const OxGePoint3d& point, std::uint32_t firstTag, std::uint32_t secondTag,
                        std::uint32_t glyph = kNone);
    // Behind the points that the array holds already.
    Quarn::ErrorStatus buildGripPoints(OxArray<OxGePoint3d>& points);
    // By the index in that array. An unknown one leaves both alone.
    void getGripTags(std::uint32_t index, std::uint32_t& firstTag, std::uint32_t& secondTag) const;
    void clear();

    static const OxEdGripGlyph& crossGlyph();
    static const OxEdGripGlyph& triangleGlyph();
    static const OxEdGripGlyph& circleGlyph();
    static const OxEdGripGlyph& ellipseGlyph();
    // Hands shapes to the host, where it takes any.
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
