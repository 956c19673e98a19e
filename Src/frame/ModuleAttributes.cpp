#include "frame/ModuleAttributes.h"

#include <utility>

#include "atoms/VyreAtom.h"
#include "frame/base/ResourceClassInfoRegistry.h"

void initAttributesForModule(const char16_t*) {
    if (!std::exchange(getResourceClassInfoRegistry().builtInAtomsRegistered, true)) VyreAtom::registerBuiltInAtoms();
}
