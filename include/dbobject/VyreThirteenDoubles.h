#pragma once

#include <array>

// Thirteen numbers and a string that modules of the product pass to each other.
struct VyreThirteenDoubles {
    static constexpr double unset = 1.111111111;

    std::array<double, 13> values{unset, unset, unset, 0,     unset, unset, unset,
                                  unset, unset, unset, unset, unset, unset};
    char16_t text[511] = {};
};
