#pragma once

#include <vector>

#include "geometry/OxGePoint3d.h"
#include "runtime/OxDbObjectId.h"
#include "runtime/resbuf.h"

// The user's selection of entities, in the form in which the host passes it to modules: a flat chain of values that has
// a list for each entity and a list for each polygon.
//
//     ( method, entity, marker [, descriptor… | polygon number] ) … ( polygon number, descriptor… ) …
//
// A descriptor is itself a list, of a number and a point.
class OxEdSelection {
public:
    using Points = std::vector<OxGePoint3d>;

    // `marker` identifies the part of the entity that was hit.
    void addPlain(OxDbObjectId entity, std::int64_t marker = 0) { items_.push_back({kPlain, entity, marker, {}}); }
    void addPick(OxDbObjectId entity, std::int64_t marker, const OxGePoint3d& point) {
        items_.push_back({kPick, entity, marker, {point}});
    }
    void addFence(OxDbObjectId entity, std::int64_t marker, const Points& fence) {
        items_.push_back({kFence, entity, marker, fence});
    }
    // Entities that were selected with the same polygon refer to a single list for it.
    void addWindow(OxDbObjectId entity, std::int64_t marker, const Points& polygon) {
        items_.push_back({kWindow, entity, marker, polygon});
    }
    void addCrossing(OxDbObjectId entity, std::int64_t marker, const Points& polygon) {
        items_.push_back({kCrossing, entity, marker, polygon});
    }

    // Returns the chain: first the entities, then the polygons, which have the numbers -1, -2 and so on.
    ResbufChain toResbuf() const;

private:
    enum Method { kPlain = 0, kPick = 1, kWindow = 2, kCrossing = 3, kFence = 4 };
    struct Item {
        Method method;
        OxDbObjectId entity;
        std::int64_t marker;
        Points points;
    };
    std::vector<Item> items_;
};
