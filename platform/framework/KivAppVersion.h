#pragma once

#include <compare>
#include <cstdint>

#include "text/CString.h"

// The version of an application: four numbers, the most significant first.
class KivAppVersion {
public:
    KivAppVersion() = default;
    KivAppVersion(std::int16_t major, std::int16_t minor, std::int16_t build, std::int16_t revision)
        : major(major), minor(minor), build(build), revision(revision) {}

    // Returns text such as "13.0.0.0".
    CString text() const;

    std::int16_t major = 0, minor = 0, build = 0, revision = 0;

    friend auto operator<=>(const KivAppVersion&, const KivAppVersion&) = default;
};
