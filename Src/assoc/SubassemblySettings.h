#pragma once

#include "runtime/OxDbObjectId.h"

// The settings node by which script parameters are shown and typed when nobody names an object: "VyreSubAssembly" in
// the working drawing, made when it is missing. Null where it can't be made.
OxDbObjectId subassemblySettingsId();
