/*
 * Maps class pointers to lists of display names; a lookup climbs from a class to its parents.
 */
#include "framework/KivDisplayRegistry.h"

#include <unordered_map>

namespace {

std::unordered_map<const OxRxClass*, std::vector<CString>>& displays() {
    // Never deleted, so that it outlives all static objects that might still unregister.
    static auto& all = *new std::unordered_map<const OxRxClass*, std::vector<CString>>;
    return all;
}

}  // namespace

void kivRegisterDisplay(const OxRxClass* oxClass, const std::vector<CString>& names) {
    displays()[oxClass] = names;
}

void kivUnregisterDisplay(const OxRxClass* oxClass) {
    displays().erase(oxClass);
}

std::vector<CString> kivDisplayNames(const OxRxClass* oxClass) {
    // A class registered with an empty list also ends the search.
    for (; oxClass; oxClass = oxClass->myParent())
        if (const auto known = displays().find(oxClass); known != displays().end()) return known->second;
    return {};
}
