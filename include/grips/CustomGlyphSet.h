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
// The two tags of a grip tell the entity later what the grip stands for.
class VyreGripSet {
public:
    enum Glyph : std::uint32_t { kNone = 0, kCross = 1, kTriangle = 2, kCircle = 3, kEllipse = 4 };

    virtual ~VyreGripSet() = default;

    // Returns the grip's index. Grips with a shape and grips without one are counted separately.
    std::size_t addGrip(const OxGePoint3d& point, std::uint32_t firstTag, std::uint32_t secondTag,
                        std::uint32_t glyph = kNone);
    // Appends the grip points to `points`, beginning with those that have a shape, and passes the shapes to the host.
    Quarn::ErrorStatus buildGripPoints(OxArray<OxGePoint3d>& points);
    // `index` is the index of the grip point in the array that `buildGripPoints` has filled. If the index is unknown,
    // both tags are left unchanged.
    void getGripTags(std::uint32_t index, std::uint32_t& firstTag, std::uint32_t& secondTag) const;
    void clear();

    static const OxEdGripGlyph& crossGlyph();
    static const OxEdGripGlyph& triangleGlyph();
    static const OxEdGripGlyph& circleGlyph();
    static const OxEdGripGlyph& ellipseGlyph();
    // Passes shapes to the host program. Does nothing if the host program has no function for them.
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
