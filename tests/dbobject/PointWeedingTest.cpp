#include "dbobject/display/PointWeeding.h"

#include <gtest/gtest.h>

namespace {

using Points = std::vector<OxGePoint3d>;

struct Limits {
    double maximumLength = 10, angle = 0.01, grade = 0.01;
    std::int32_t start = 0, end = 0;
    double minimumDistance = 0.1;
    bool inSpace = false;
};

OxArray<OxGePoint3d> arrayOf(const Points& points) {
    OxArray<OxGePoint3d> array;
    for (const OxGePoint3d& point : points) array.append(point);
    return array;
}

// Returns the x coordinates of the points that aren't removed.
std::vector<double> kept(const Points& points, const Limits& limits) {
    OxArray<OxGePoint3d> array = arrayOf(points), removed;
    vyreWeedPoints(array, limits.maximumLength, limits.angle, limits.grade, removed, limits.start, limits.end,
                   limits.minimumDistance, limits.inSpace);
    EXPECT_EQ(array.length() + removed.length(), static_cast<int>(points.size()));
    std::vector<double> x;
    for (const OxGePoint3d& point : array) x.push_back(point.x);
    return x;
}

Points onLine(int count) {
    Points points;
    for (int i = 0; i < count; ++i) points.emplace_back(i, 0, 0);
    return points;
}

}  // namespace

TEST(PointWeeding, KeepsPointsThatAffectTheShapeOfTheLine) {
    const Points bend{{0, 0, 0}, {1, 0, 0}, {2, 1, 0}, {3, 2, 0}}, crest{{0, 0, 0}, {1, 0, 1}, {2, 0, 0}},
        doubled{{0, 0, 0}, {1, 0, 0}, {1.05, 0.05, 0.05}, {1, 5, 0}}, backwards{{9, 9, 0}, {6, 8, 0}, {0, 9, 0}};
    const struct {
        const char* name;
        Points points;
        Limits limits;
        std::vector<double> kept;
    } cases[] = {
        {"as long as both segments together stay below 10", onLine(21), {}, {0, 9, 18, 20}},
        {"a bend", bend, {}, {0, 1, 3}},
        {"a crest, in plan", crest, {}, {0, 1, 2}},
        {"a crest, when grades don't matter", crest, {.grade = -1}, {0, 2}},
        {"a crest, in space", crest, {.grade = -1, .inSpace = true}, {0, 1, 2}},
        {"almost the same point twice in a bend", doubled, {}, {0, 1, 1}},
        {"towards smaller coordinates", backwards, {}, {9, 6, 0}},
        {"only after the start and before the end", onLine(8), {.start = 2, .end = 5}, {0, 1, 2, 5, 6, 7}},
        {"a range beyond the points", onLine(4), {.start = -3, .end = 99}, {0, 3}},
        {"start after the last point", onLine(4), {.start = 9}, {0, 1, 2, 3}},
        {"no length", onLine(4), {.maximumLength = 0}, {0, 1, 2, 3}},
        {"no points", {}, {}, {}},
    };
    for (const auto& [name, points, limits, expected] : cases) EXPECT_EQ(kept(points, limits), expected) << name;
}
