#pragma once

#include <array>
#include <cstdint>

// The version that every persisted class of the product writes, and the only one that it writes.
//
// A record gets a new field in three steps: raise the number here; end the list below with it; and file the field at
// the end of the class's description with `if (version >= …)`, so that older records are read without it. Programs of
// an older version keep newer objects as proxies. Classes of other modules count their own versions: VyreOwnFields.h.
constexpr std::int16_t vyreCurrentObjectVersion() {
    return 1214;
}

// Older ones are read down to this.
constexpr std::int16_t vyreOldestObjectVersion() {
    return 127;
}

// The versions of the product's releases, the current one last. Upgrades compare what they have read with these.
inline constexpr std::array<std::int16_t, 10> vyreReleaseObjectVersions = {142, 156, 244, 360, 483,
                                                                           583, 678, 755, 850, 1214};
static_assert(vyreReleaseObjectVersions.back() == vyreCurrentObjectVersion(), "a new version ends the list");
