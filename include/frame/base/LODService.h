#pragma once

#include "graphics/VyreLODService.h"

// Returns the service that chooses the level of detail for large objects, or null if it isn't installed. Usually, it
// isn't.
VyreLODService* getLODService();
