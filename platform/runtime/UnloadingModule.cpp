#include "runtime/UnloadingModule.h"

#include <dlfcn.h>
#include <link.h>

#include <algorithm>
#include <ranges>
#include <vector>

// All objects of this class, in the order in which their libraries were loaded.
static std::vector<const OnModuleUnload*>& keepers() {
    static auto& all = *new std::vector<const OnModuleUnload*>;
    return all;
}

UnloadingModule::UnloadingModule(void* handle) : handle_(handle) {
    const link_map* library = nullptr;
    dl_find_object place;
    if (!handle || dlinfo(handle, RTLD_DI_LINKMAP, &library) || _dl_find_object(library->l_ld, &place)) return;
    begin_ = place.dlfo_map_start;
    end_ = place.dlfo_map_end;
}

OnModuleUnload::OnModuleUnload(Forget forget, Moment moment) : forget_(std::move(forget)), moment_(moment) {
    keepers().push_back(this);
}

OnModuleUnload::~OnModuleUnload() {
    std::erase(keepers(), this);
}

void OnModuleUnload::callAll(const UnloadingModule& module, Moment moment) {
    for (const OnModuleUnload* const keeper : std::views::reverse(std::vector(keepers()))) {
        if (!std::ranges::count(keepers(), keeper)) continue;  // destroyed by a function that was called before
        try {
            if (keeper->moment_ == moment) keeper->forget_(module);
        } catch (...) {
            continue;
        }
    }
}
