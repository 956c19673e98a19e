#pragma once

#include "utilities/VyreSubEntServices.h"

// Returns the service for editing parts of entities, or null if the product module that provides it isn't loaded.
VyreSubEntServices* getSubEntServices();
// Asks the service whether it handles the object. Returns true if there is no service.
bool isSubEntityServiceTrue(OxDbObjectId object);
