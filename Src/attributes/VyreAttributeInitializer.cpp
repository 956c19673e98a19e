#include "attributes/VyreAttributeInitializer.h"

#include <list>
#include <map>

using Initializers = std::list<VyreAttributeInitializer*>;

// By module. Made by the first initializer, so that it outlives them all.
static std::map<std::u16string, Initializers>& filed() {
    static std::map<std::u16string, Initializers> initializers;
    return initializers;
}

VyreAttributeInitializer::VyreAttributeInitializer(const char16_t* module) : module_(module) {
    filed()[module_].push_back(this);
}

VyreAttributeInitializer::~VyreAttributeInitializer() {
    const auto entry = filed().find(module_);
    if (entry == filed().end()) return;
    entry->second.remove(this);
    if (entry->second.empty()) filed().erase(entry);
}

void VyreAttributeInitializer::runAll(const char16_t* module) {
    const auto entry = filed().find(module);
    if (entry == filed().end()) return;
    for (VyreAttributeInitializer* initializer : entry->second) initializer->initialize();
    filed().erase(entry);
}
