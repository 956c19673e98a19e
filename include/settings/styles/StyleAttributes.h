#pragma once

#include <cstdint>

// The attributes that all styles have beside the general ones.
inline constexpr std::uint32_t kGeneralNewDefaultName = 0x04001060;
// A style that lists leave out.
inline constexpr std::uint32_t kStyleIsHidden = 0x0300102A;
