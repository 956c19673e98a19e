#include "attributes/VyreAttributeInitializer.h"

#include <list>
#include <map>

#include "runtime/LeavingModule.h"

namespace {

struct Filed {
    VyreAttributeInitializer* initializer;
    bool hasRun = false;
};

// By module. Made by the first initializer, so that it outlives them all.
std::map<std::u16string, std::list<Filed>>& filed() {
    static std::map<std::u16string, std::list<Filed>> initializers;
    return initializers;
}

// Those of a module that the program is linked to are still there when it comes again.
const WhenModuleLeaves forget([&all = filed()](const LeavingModule& module) {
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
