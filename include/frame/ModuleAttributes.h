#pragma once

// Registers the names and types of the module's attributes (see attributes/VyreAttributeInitializer.h). `VyreModuleApp`
// calls this when the module starts; the argument is the name of the module's resource module. The first call also
// registers the built-in atoms.
void initAttributesForModule(const char16_t* module);
