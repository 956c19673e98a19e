/*
 * Times id lists, hash tables and polyline intersection against standard containers and
 * Boost.Geometry. Each function prepares its input outside the measurement and then hands two
 * callables to bench::pair, which runs them in turns and prints one line. Both sides get
 * equivalent input, and bench::keep holds on to results that nothing else uses. The hash table is
 * also compared with itself at two sizes, to show whether removal slows down as a table grows.
 */
#include <boost/geometry.hpp>
#include <boost/geometry/geometries/linestring.hpp>
#include <boost/geometry/geometries/point_xy.hpp>
#include <cmath>
#include <random>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "Pair.h"
#include "Utils/KivULongList.h"
#include "Utils/VyreDbGeUtils.h"
#include "Utils/VyreULHashTableT.h"

namespace {

// The reference for id lists: a vector for the order, and a set for look-ups.
struct PlainList {
    // Both members hold the same ids at all times: `values` in the order of insertion, `held` for
    // the membership test.
    std::vector<std::uint32_t> values;
    std::unordered_set<std::uint32_t> held;

    void add(std::uint32_t value) {
        // insert reports false for an id that is already held, so a duplicate keeps its first
        // position.
        if (held.insert(value).second) values.push_back(value);
    }
    // Keeps the ids whose presence in `other` equals `wanted`: true intersects the lists, false
    // subtracts the other one.
    void keepWhere(const PlainList& other, bool wanted) {
        std::erase_if(values, [&](std::uint32_t value) {
            if (other.held.contains(value) == wanted) return false;
            // The id must leave the set too, or a later add would take it for present and skip it.
            held.erase(value);
            return true;
        });
    }
};

// Combines two lists of 1,000 ids that have 500 ids in common.
void lists() {
    constexpr std::uint32_t count = 1000;
    KivULongList first, second;
    PlainList plainFirst, plainSecond;
    for (std::uint32_t i = 0; i < count; ++i) {
        // 7919 and 1,000 have no common factor, so the remainders 0, 919, 838 and so on run
        // through all 1,000 values once. The ids are distinct but not in ascending order.
        const std::uint32_t id = 0x02000000 + i * 7919 % count;
        first.add_tail(id);
        plainFirst.add(id);
        // The offsets of the second list run from 500 to 1,499, so 500 to 999 occur in both lists.
        second.add_tail(id + count / 2);
        plainSecond.add(id + count / 2);
    }

    bench::pair(
        "add 1,000 ids to a list and iterate / vector and set", 500,
        [&] {
            KivULongList list;
            for (std::uint32_t i = 0; i < count; ++i) list.add_tail(i);
            int atEnd = 0;
            // The end flag is tested before an id is used, so the value returned at the end is
            // never visited.
            for (std::uint32_t id = list.get_first(&atEnd); !atEnd; id = list.get_next(&atEnd)) bench::keep(id);
        },
        [&] {
            PlainList list;
            for (std::uint32_t i = 0; i < count; ++i) list.add(i);
            for (const std::uint32_t id : list.values) bench::keep(id);
        });
    const auto combine = [&](const char* name, auto&& ours, auto&& plain) {
        bench::pair(
            name, 500,
            [&] {
                // The operation changes its list, so each round needs a new copy. Both sides make
                // this copy within the measured time.
                KivULongList list = first;
                ours(list);
                bench::keep(list);
            },
            [&] {
                PlainList list = plainFirst;
                plain(list);
                bench::keep(list);
            });
    };
    combine(
        "subtract 1,000 ids from 1,000 / vector and set", [&](KivULongList& list) { list.subtract(second); },
        [&](PlainList& list) { list.keepWhere(plainSecond, false); });
    combine(
        "intersect 1,000 ids with 1,000 / vector and set", [&](KivULongList& list) { list.intersect(second); },
        [&](PlainList& list) { list.keepWhere(plainSecond, true); });
    combine(
        "merge 1,000 ids with 1,000 / vector and set", [&](KivULongList& list) { list.merge(second); },
        [&](PlainList& list) {
            for (const std::uint32_t id : plainSecond.values) list.add(id);
        });
}

// Compares the module's hash table with std::unordered_map.
void hashTables() {
    constexpr int count = 10000;
    // The fixed seed gives the same keys in each run.
    std::mt19937 random(1);
    VyreULHashTable ours;
    std::unordered_map<std::uint32_t, void*> reference;
    std::vector<std::uint32_t> keys;
    while (reference.size() < count) {
        const auto key = static_cast<std::uint32_t>(random());
        // A random number may repeat. Skipping it here keeps both tables and the list of keys at
        // the same 10,000 entries.
        if (!reference.emplace(key, &ours).second) continue;
        ours.add(key, &ours);
        keys.push_back(key);
    }
    // Keeps the look-ups from following the order of insertion.
    std::ranges::shuffle(keys, random);

    bench::pair(
        "look up 10,000 keys / std::unordered_map", 1000,
        [&] {
            for (const std::uint32_t key : keys) bench::keep(ours.get(key));
        },
        [&] {
            // The result of find needs no check, because each key was inserted above.
            for (const std::uint32_t key : keys) bench::keep(reference.find(key)->second);
        });
}

// Compares one large table with ten tables of a tenth of its size. Removing an entry should take the same time in both.
void emptiedTables() {
    constexpr std::uint32_t many = 200'000;
    const auto fillAndEmpty = [](std::uint32_t count) {
        VyreULHashTable table;
        // The largest key, 199,999 * 7919 = 1,583,792,081, still fits into 32 bits, so no two keys
        // coincide.
        for (std::uint32_t key = 0; key < count; ++key) table.add(key * 7919, &table);
        while (table.get_count()) bench::keep(table.rem_first());
    };
    bench::pair(
        "fill and empty a table of 200,000 / ten of 20,000", 5, [&] { fillAndEmpty(many); },
        [&] {
            // Ten tables of 20,000 hold as many entries in total as the large one, so the ratio is
            // near 1 if the time per entry doesn't depend on the size.
            for (int i = 0; i < 10; ++i) fillAndEmpty(many / 10);
        });
}

// Intersects two polylines of 1,000 segments. The reference is Boost.Geometry, which first sorts segments by location.
void polylines() {
    using Point = boost::geometry::model::d2::point_xy<double>;
    boost::geometry::model::linestring<Point> boostRoad, boostRiver;
    VyreDbGeUtils::Points road, river;
    // 1,001 points give 1,000 segments. Both curves start at (0, 0) and then cross repeatedly,
    // because their waves differ in length.
    for (int i = 0; i <= 1000; ++i) {
        const double wave = 20 * std::sin(i * 0.05), ripple = 25 * std::sin(i * 0.13);
        road.append({i * 1.0, wave, 0});
        river.append({i * 1.0, ripple, 0});
        boostRoad.emplace_back(i * 1.0, wave);
        boostRiver.emplace_back(i * 1.0, ripple);
    }
    bench::pair(
        "intersect two polylines of 1,000 segments / Boost.Geometry", 20,
        [&] {
            VyreDbGeUtils::Points found;
            VyreDbGeUtils::intersectPolylines(road, river, OxDb::kAsTheyAre, nullptr, found);
            bench::keep(found.length());
        },
        [&] {
            std::vector<Point> found;
            boost::geometry::intersection(boostRoad, boostRiver, found);
            bench::keep(found.size());
        });
}

}  // namespace

int main() {
    lists();
    hashTables();
    emptiedTables();
    polylines();
}
