#pragma once

#include <cstdint>

#include "geometry/OxArray.h"
#include "geometry/OxGePoint2d.h"
#include "geometry/OxGePoint3d.h"

class CString;

// Computes a fingerprint: a hash of the values that a property of an object depends on. Fingerprints are stored in
// drawings and compared later, so the same values in the same order result in the same hash in every session.
//
//     VyreFingerprintBuilder sum;
//     sum.add(text);
//     sum.add(height);
//     fingerprint = sum.hash();
class VyreFingerprintBuilder {
public:
    // If `precision` is above 0, numbers are rounded to multiples of 1 / `precision`.
    explicit VyreFingerprintBuilder(double precision = 0) : precision_(precision) {}

    void add(std::uint64_t value);
    void add(std::int32_t value) { add(static_cast<std::uint64_t>(std::int64_t{value}) ^ mask); }
    void add(std::uint32_t value) { add(std::uint64_t{value} ^ mask); }
    void add(double value) { add(term(value)); }
    void add(const CString& text);
    void add(const OxGePoint2d& point) { add(term(point.x) * 4 ^ term(point.y) * 2); }
    void add(const OxGePoint3d& point) { add(term(point.x) * 8 ^ term(point.y) * 4 ^ term(point.z) * 2); }
    void add(const OxArray<OxGePoint3d>& points) {
        for (const OxGePoint3d& point : points) add(point);
    }

    std::uint64_t hash() const { return hash_; }

private:
    static constexpr std::uint64_t mask = 0xDEADBEEF;
    std::uint64_t term(double number) const;

    std::uint64_t hash_ = 0;
    std::uint32_t count_ = 0;
    double precision_;
};
