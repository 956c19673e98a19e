#pragma once

#include <cstdint>

namespace OxDb {

// What may be done with an object whose class isn't loaded, as its class was registered. Everything else gives
// `eNotAllowedForThisProxy`; copies come without what may not be cloned. Higher bits are only kept.
enum ProxyFlags : std::uint32_t {
    kEraseAllowed = 0x1,
    kTransformAllowed = 0x2,
    kColorChangeAllowed = 0x4,
    kLayerChangeAllowed = 0x8,
    kLinetypeChangeAllowed = 0x10,
    kLinetypeScaleChangeAllowed = 0x20,
    kVisibilityChangeAllowed = 0x40,
    kCloningAllowed = 0x80,
    kLineWeightChangeAllowed = 0x100,
    kPlotStyleNameChangeAllowed = 0x200
};

}  // namespace OxDb
