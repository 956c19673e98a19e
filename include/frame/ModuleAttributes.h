#pragma once

// Gives the attributes of a module their names and types (attributes/VyreAttributeInitializer.h). VyreModuleApp calls
// it when the module starts, with the name of its resource module. The first call also registers the built-in atoms.
void initAttributesForModule(const char16_t* module);
