#pragma once

#include <cstdint>

// The attributes that all styles have beside the general ones.
inline constexpr std::uint32_t kGeneralNewDefaultName = 0x04001060;
