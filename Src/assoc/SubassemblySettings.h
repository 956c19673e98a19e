#pragma once

#include "runtime/OxDbObjectId.h"

// Returns the settings node "VyreSubAssembly" of the working drawing, and creates the node if it is missing. Its units
// and formats are used for script parameters if the caller doesn't specify an object. Returns null if the node can't be
// created.
OxDbObjectId subassemblySettingsId();
