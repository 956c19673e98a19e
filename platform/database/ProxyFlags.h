#pragma once

#include <cstdint>

namespace OxDb {

// Changes that are allowed for an object whose class isn't loaded. The flags are set when the class is registered.
// Other changes fail with `eNotAllowedForThisProxy`. If cloning isn't allowed, copies leave the object out. Higher bits
// have no effect, but are preserved.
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
