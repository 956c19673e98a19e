#pragma once

#include <unordered_map>
#include <vector>

#include "editor/OxEdGripGlyph.h"
#include "geometry/OxGePoint3d.h"

// The grips of an entity that passes plain points to the host instead of grip records (OxDbGripData.h). Each grip can
// have a special shape.
//
//     Quarn::ErrorStatus Pipe::subGetGripPoints(OxArray<OxGePoint3d>& points) const {
//         grips_.clear();
//         grips_.addGrip(start(), 0, 0, VyreGripSet::kTriangle);
//         grips_.addGrip(end(), 1, 0);
//         return grips_.buildGripPoints(points);
//     }
//
// A grip also has two tags. These are numbers that the entity chooses, so that it can recognise the grip when the user
// drags it.
class VyreGripSet {
public:
    enum Glyph : std::uint32_t { kNone = 0, kCross = 1, kTriangle = 2, kCircle = 3, kEllipse = 4 };

    virtual ~VyreGripSet() = default;

    // Returns the grip's index, counted from 0. Grips with a special shape and grips without one are counted
    // separately.
    std::size_t addGrip(const OxGePoint3d& point, std::uint32_t firstTag, std::uint32_t secondTag,
                        std::uint32_t glyph = kNone);
    // Appends the points of all grips to `points`, beginning with the grips that have a special shape. Passes the
    // shapes to the host.
    Quarn::ErrorStatus buildGripPoints(OxArray<OxGePoint3d>& points);
    // Finds the tags of a grip. `index` is the index of the grip's point in the array that `buildGripPoints` has
    // filled. If there is no such grip, both tags are left unchanged.
    void getGripTags(std::uint32_t index, std::uint32_t& firstTag, std::uint32_t& secondTag) const;
    void clear();

    static const OxEdGripGlyph& crossGlyph();
    static const OxEdGripGlyph& triangleGlyph();
    static const OxEdGripGlyph& circleGlyph();
    static const OxEdGripGlyph& ellipseGlyph();
    // Passes shapes of grips to the host program. Does nothing if the host program doesn't support them.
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
