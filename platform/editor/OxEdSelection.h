#pragma once

#include <vector>

#include "geometry/OxGePoint3d.h"
#include "runtime/OxDbObjectId.h"
#include "runtime/resbuf.h"

// How the user has selected entities, as the host tells it to modules: a flat chain with a list for each entity and one
// for each polygon.
//
//     ( method, entity, marker [, descriptor… | polygon number] ) … ( polygon number, descriptor… ) …
//
// A descriptor is a list of its own: number, point.
class OxEdSelection {
public:
    using Points = std::vector<OxGePoint3d>;

    // The marker names the part of the entity that was hit.
    void addPlain(OxDbObjectId entity, std::int64_t marker = 0) { items_.push_back({kPlain, entity, marker, {}}); }
    void addPick(OxDbObjectId entity, std::int64_t marker, const OxGePoint3d& point) {
        items_.push_back({kPick, entity, marker, {point}});
    }
    void addFence(OxDbObjectId entity, std::int64_t marker, const Points& fence) {
        items_.push_back({kFence, entity, marker, fence});
    }
    // Items of equal polygons share one.
    void addWindow(OxDbObjectId entity, std::int64_t marker, const Points& polygon) {
        items_.push_back({kWindow, entity, marker, polygon});
    }
    void addCrossing(OxDbObjectId entity, std::int64_t marker, const Points& polygon) {
        items_.push_back({kCrossing, entity, marker, polygon});
    }

    // All items, then the polygons, numbered from -1 down.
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
