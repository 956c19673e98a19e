#pragma once

// Every module of the product calls it when it starts, with the name of its resource module: the module's attributes
// get their names and types. The first call also registers the built-in atoms.
void initAttributesForModule(const char16_t* module);
