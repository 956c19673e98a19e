#pragma once

#include "graphics/VyreLODService.h"

// The service that chooses how much of heavy drawables is shown, or null: most installations have none.
VyreLODService* getLODService();
