/*
 * Runs the attribute initializers of a module, after registering the built-in atoms if no earlier
 * call has done so.
 */
#include "frame/ModuleAttributes.h"

#include <utility>

#include "atoms/VyreAtom.h"
#include "attributes/VyreAttributeInitializer.h"
#include "frame/base/ResourceClassInfoRegistry.h"

void initAttributesForModule(const char16_t* module) {
    // The flag is set before the registration starts, so a nested call would skip it.
    if (!std::exchange(getResourceClassInfoRegistry().builtInAtomsRegistered, true)) VyreAtom::registerBuiltInAtoms();
    VyreAttributeInitializer::runAll(module);
}
