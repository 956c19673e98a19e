#include "runtime/LeavingModule.h"

#include <dlfcn.h>
#include <link.h>

#include <algorithm>
#include <ranges>
#include <vector>

// All objects of this class, in the order in which their libraries were loaded.
static std::vector<const WhenModuleLeaves*>& keepers() {
    static auto& all = *new std::vector<const WhenModuleLeaves*>;
    return all;
}

LeavingModule::LeavingModule(void* handle) : handle_(handle) {
    const link_map* library = nullptr;
    dl_find_object place;
    if (!handle || dlinfo(handle, RTLD_DI_LINKMAP, &library) || _dl_find_object(library->l_ld, &place)) return;
    begin_ = place.dlfo_map_start;
    end_ = place.dlfo_map_end;
}

WhenModuleLeaves::WhenModuleLeaves(Forget forget, Moment moment) : forget_(std::move(forget)), moment_(moment) {
    keepers().push_back(this);
}

WhenModuleLeaves::~WhenModuleLeaves() {
    std::erase(keepers(), this);
}

void WhenModuleLeaves::callAll(const LeavingModule& module, Moment moment) {
    for (const WhenModuleLeaves* const keeper : std::views::reverse(std::vector(keepers()))) {
        if (!std::ranges::count(keepers(), keeper)) continue;  // destroyed by a function that was called before
        try {
            if (keeper->moment_ == moment) keeper->forget_(module);
        } catch (...) {
            continue;
        }
    }
}
