#pragma once

#include "resources/KivResMgr.h"

// The texts that the module shows, by id: unit names, messages, words that users type.

inline constexpr char16_t vyreResourceModule[] = u"VyrevBase130";

inline CString vyreText(std::uint32_t id) {
    return KivResMgr::load(vyreResourceModule, id);
}
template <class... T>
CString vyreFormattedText(std::uint32_t id, const T&... arguments) {
    return KivResMgr::format(vyreResourceModule, id, arguments...);
}
