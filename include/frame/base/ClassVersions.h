#pragma once

#include <array>
#include <cstdint>

// The class version of all objects that this module saves. Objects are always written in this version.
//
// To add a field to a record:
//
//     1. increase the number here
//     2. append the new number to `vyreReleaseObjectVersions` below
//     3. in the class's function that files the record, add the field at the end, after `if (version >= …)` with the
//        new number, so that older records are read without it
//
// Earlier releases of the product can't read objects with a higher version, and keep them unchanged as proxies. Other
// modules have class versions of their own, see VyreOwnFields.h.
constexpr std::int16_t vyreCurrentObjectVersion() {
    return 1214;
}

// The oldest version that can be read.
constexpr std::int16_t vyreOldestObjectVersion() {
    return 127;
}

// The versions of all releases, with the current one at the end. Upgrades compare the version of an object with these.
inline constexpr std::array<std::int16_t, 10> vyreReleaseObjectVersions = {142, 156, 244, 360, 483,
                                                                           583, 678, 755, 850, 1214};
static_assert(vyreReleaseObjectVersions.back() == vyreCurrentObjectVersion(), "a new version ends the list");
