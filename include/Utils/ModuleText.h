#pragma once

#include "resources/KivResMgr.h"

// Functions that load the module's strings by id: unit names, messages and words that users can type.

inline constexpr char16_t vyreResourceModule[] = u"VyrevBase130";

inline CString vyreText(std::uint32_t id) {
    return KivResMgr::load(vyreResourceModule, id);
}
template <class... T>
CString vyreFormattedText(std::uint32_t id, const T&... arguments) {
    return KivResMgr::format(vyreResourceModule, id, arguments...);
}
