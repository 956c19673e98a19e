/*
 * Turns the selected items into one flat chain, entity lists first and polygon lists after them.
 * Window and crossing items carry only a polygon number, while the others have their points
 * inline.
 */
#include "editor/OxEdSelection.h"

#include <algorithm>

namespace {

enum { kPoint = 5009, kInt16 = 5003, kInt32 = 5010, kEntityName = 5006, kListBegin = 5016, kListEnd = 5017 };

void addDescriptors(ResbufChain& chain, const OxEdSelection::Points& points) {
    for (const OxGePoint3d& point : points) {
        chain.add(kListBegin, 0).add(kInt16, 0);
        chain.append(resbufNewPoint(kPoint, {point.x, point.y, point.z})).add(kListEnd, 0);
    }
}

}  // namespace

ResbufChain OxEdSelection::toResbuf() const {
    ResbufChain chain;
    std::vector<Points> polygons;
    for (const Item& item : items_) {
        // A marker gets the short type only if the cast keeps its value: 32767 does, 40000
        // doesn't.
        const bool isShort = item.marker == static_cast<std::int16_t>(item.marker);
        chain.add(kListBegin, 0).add(kInt16, int{item.method}).append(resbufNewName(kEntityName, item.entity));
        chain.add(isShort ? kInt16 : kInt32, item.marker);
        if (item.method == kWindow || item.method == kCrossing) {
            const auto found = std::ranges::find(polygons, item.points);
            // A new polygon is found at the end, which gives it the next number: polygons A, A, B
            // become -1, -1, -2. Compute this before `push_back`, which can invalidate `found`.
            chain.add(kInt16, -1 - static_cast<int>(found - polygons.begin()));
            if (found == polygons.end()) polygons.push_back(item.points);
        } else {
            addDescriptors(chain, item.points);
        }
        chain.add(kListEnd, 0);
    }
    for (std::size_t i = 0; i < polygons.size(); ++i) {
        chain.add(kListBegin, 0).add(kInt16, -1 - static_cast<int>(i));
        addDescriptors(chain, polygons[i]);
        chain.add(kListEnd, 0);
    }
    return chain;
}
