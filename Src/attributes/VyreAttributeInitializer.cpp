#include "attributes/VyreAttributeInitializer.h"

#include <list>
#include <map>

#include "runtime/UnloadingModule.h"

namespace {

struct Filed {
    VyreAttributeInitializer* initializer;
    bool hasRun = false;
};

// The initializers of each module. The map is created by the constructor of the first initializer, so it is destroyed
// after all of them.
std::map<std::u16string, std::list<Filed>>& filed() {
    static std::map<std::u16string, std::list<Filed>> initializers;
    return initializers;
}

// If the program itself is linked to a module, the module's initializers still exist after it has been unloaded. Let
// them run again when the module is started again.
const OnModuleUnload forget([&all = filed()](const UnloadingModule& module) {
    for (auto& [name, initializers] : all)
        for (Filed& each : initializers)
            if (module.has(each.initializer)) each.hasRun = false;
});

}  // namespace

VyreAttributeInitializer::VyreAttributeInitializer(const char16_t* module) : module_(module) {
    filed()[module_].push_back({this});
}

VyreAttributeInitializer::~VyreAttributeInitializer() {
    filed()[module_].remove_if([this](const Filed& each) { return each.initializer == this; });
}

void VyreAttributeInitializer::runAll(const char16_t* module) {
    for (Filed& each : filed()[module])
        if (!std::exchange(each.hasRun, true)) each.initializer->initialize();
}
