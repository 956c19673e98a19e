/*
 * Times three kinds of work against plain C++ counterparts: creating a drawing, adding and finding
 * dictionary entries, and intersecting lines with a polyline. The entries use one list of names,
 * which `fill` puts into a drawing's dictionary and `fillPlain` into a hash map. Adding starts
 * with a new drawing and a new map in each round, whereas finding shares one filled drawing and
 * one filled map.
 */
#include <unordered_map>

#include "Pair.h"
#include "database/OxDbArc.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLine.h"
#include "database/OxDbPolyline.h"
#include "database/OxDbXrecord.h"

namespace {

constexpr int count = 100'000;

std::vector<CString> makeNames() {
    std::vector<CString> names(count);
    for (int i = 0; i < count; ++i) names[i].Format(u"Entry %d", i);
    return names;
}

// The reference for a dictionary: objects on the heap, a map to find them by name, and a list for their order.
struct PlainDictionary {
    // These pointers don't own the records. They stay valid while `inOrder` grows, because only
    // its unique_ptrs move, not the objects.
    std::unordered_map<CString, OxDbXrecord*> byName;
    std::vector<std::unique_ptr<OxDbXrecord>> inOrder;
};

}  // namespace

int main() {
    bench::pair(
        "create a drawing / 40 plain objects", 200, [] { bench::keep(OxDbDatabase()); },
        [] {
            std::vector<std::unique_ptr<OxDbXrecord>> objects;
            for (int i = 0; i < 40; ++i) objects.push_back(std::make_unique<OxDbXrecord>());
            bench::keep(objects);
        });

    const std::vector<CString> names = makeNames();
    const auto fill = [&](OxDbDatabase& drawing) {
        for (const CString& name : names) {
            // Opened anew for each entry, so opening the dictionary is part of the measured time.
            const OpenedObject<OxDbDictionary> dictionary(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
            auto* record = new OxDbXrecord;
            OxDbObjectId id;
            // The status is zero on success, and only then is the record closed here.
            if (!dictionary->setAt(name, record, id)) record->close();
        }
    };
    const auto fillPlain = [&](PlainDictionary& plain) {
        for (const CString& name : names) {
            plain.inOrder.push_back(std::make_unique<OxDbXrecord>());
            plain.byName[name] = plain.inOrder.back().get();
        }
    };
    bench::pair(
        "add 100,000 dictionary entries / hash map", 5,
        [&] {
            OxDbDatabase drawing;
            fill(drawing);
        },
        [&] {
            PlainDictionary plain;
            fillPlain(plain);
        });

    OxDbDatabase drawing;
    fill(drawing);
    PlainDictionary plain;
    fillPlain(plain);
    // Stays open for all look-ups, so unlike in `fill` no opening is measured.
    const OpenedObject<OxDbDictionary> dictionary(drawing.namedObjectsDictionaryId());
    bench::pair(
        "find 100,000 dictionary entries / hash map", 10,
        [&] {
            OxDbObjectId id;
            for (const CString& name : names) bench::keep(dictionary->getAt(name, id));
        },
        [&] {
            for (const CString& name : names) bench::keep(plain.byName.find(name)->second);
        });

    // Intersect every line with every segment of a zigzag. The reference uses the bare formula instead of entities.
    constexpr int segments = 1000;
    OxDbPolyline zigzag;
    for (int i = 0; i <= segments; ++i) zigzag.addVertexAt(i, {double(i), double(i % 2)});
    bench::pair(
        "intersect 1,000 lines with 1,000 segments / bare formula", 5,
        [&] {
            OxArray<OxGePoint3d> points;
            OxDbLine line;
            for (int i = 0; i < segments; ++i) {
                // Line i lies between x = i + 0.5 and i + 0.7 and rises from y = -1 to 2, so it
                // crosses only segment i.
                line.setStartPoint({i + 0.5, -1, 0});
                line.setEndPoint({i + 0.7, 2, 0});
                line.intersectWith(&zigzag, OxDb::kAsTheyAre, points);
            }
            bench::keep(points);
        },
        [&] {
            std::vector<OxGePoint3d> points;
            for (int i = 0; i < segments; ++i) {
                const double px = i + 0.5, py = -1, dx = 0.2, dy = 3;
                for (int j = 0; j < segments; ++j) {
                    const double qx = j, qy = j % 2, ex = 1, ey = 1 - 2 * (j % 2);
                    // The cross product of both directions, zero for parallel lines. With i = j =
                    // 0 it's 0.2 * 1 - 3 * 1 = -2.8, which gives s = 0.536 and t = 0.607, so the
                    // point is (0.607, 0.607).
                    const double d = dx * ey - dy * ex;
                    const double s = ((qx - px) * ey - (qy - py) * ex) / d, t = ((qx - px) * dy - (qy - py) * dx) / d;
                    // Checking `d` after the division is enough: doubles divided by zero give
                    // infinity or NaN, and such results are dropped here.
                    if (d != 0 && s >= 0 && s <= 1 && t >= 0 && t <= 1) points.push_back({px + s * dx, py + s * dy, 0});
                }
            }
            bench::keep(points);
        });
}
