#pragma once

#include <cstdint>

// Id of the attribute that contains the suggested name for a new style. All styles have this attribute in addition to
// the general attributes (attributes/GeneralAttributes.h).
inline constexpr std::uint32_t kGeneralNewDefaultName = 0x04001060;
