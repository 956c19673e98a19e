#pragma once

#include <cstdint>

// An attribute that all styles have in addition to the general ones (attributes/GeneralAttributes.h).
inline constexpr std::uint32_t kGeneralNewDefaultName = 0x04001060;
