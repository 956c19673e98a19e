#pragma once

#include "utilities/VyreSubEntServices.h"

// The service that edits parts of entities, or null: the product module that brings it may be missing.
VyreSubEntServices* getSubEntServices();
// Its yes or no for an object; yes without the service.
bool isSubEntityServiceTrue(OxDbObjectId object);
