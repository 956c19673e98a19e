/*
 * Connects type infos with functions of the user interface through two tables. `hooks` contains
 * the functions that the user interface sets, and `callbacks` contains what type infos receive.
 * `installHostCallbacks` fills `callbacks` with small functions that look up their hook at each
 * call, so hooks can be set before or after it.
 */
#include "typeinfo/HostCallbacks.h"

#include <algorithm>
#include <utility>

#include "runtime/UnloadingModule.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

namespace {

VyreHostCallbackTable callbacks{}, hooks{};
// When a module is unloaded, its functions become null in both tables. Otherwise a later call
// would jump into code that is gone.
const OnModuleUnload forget([](const UnloadingModule& module) {
    for (VyreHostCallbackTable* const table : {&callbacks, &hooks})
        std::ranges::replace_if(
            *table, [&](VyreHostCallback hook) { return module.has(hook); }, nullptr);
});

// Calls the hook at position `index`. Type infos store this function instead of the hook, because the user interface
// may set the hook later or never.
template <std::size_t index>
bool callHook(void* edit) {
    try {
        // A missing hook counts as false, and so does an exception, which must not reach the
        // caller.
        return hooks[index] && hooks[index](edit);
    } catch (...) {
        return false;
    }
}

// The other positions, such as 20, 40 and 63, stay null in `callbacks`, so a hook set there isn't
// called through that table.
constexpr bool hasCallback(std::size_t index) {
    return index <= 19 || (index >= 21 && index <= 39) || (index >= 41 && index <= 45) || index == 48 || index == 49 ||
           index == 54 || (index >= 59 && index <= 62);
}

template <std::size_t... index>
constexpr VyreHostCallbackTable makeCallbacks(std::index_sequence<index...>) {
    return {(hasCallback(index) ? callHook<index> : nullptr)...};
}

}  // namespace

void installHostCallbacks() {
    VyreAttributeTypeInfo::setCallbackTable(makeCallbacks(std::make_index_sequence<64>()));
}

const VyreHostCallbackTable& VyreAttributeTypeInfo::callbackTable() {
    return callbacks;
}
void VyreAttributeTypeInfo::setCallbackTable(const VyreHostCallbackTable& table) {
    callbacks = table;
}
const VyreHostCallbackTable& VyreAttributeTypeInfo::secondCallbackTable() {
    return hooks;
}
void VyreAttributeTypeInfo::setSecondCallbackTable(const VyreHostCallbackTable& table) {
    hooks = table;
}
VyreHostCallback VyreAttributeTypeInfo::hostCallback(VyreHostCallbackIndex index) {
    return index < callbacks.size() ? callbacks[index] : nullptr;
}
