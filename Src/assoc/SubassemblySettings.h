#pragma once

#include "runtime/OxDbObjectId.h"

// The settings node by which script parameters are shown and typed when nobody names an object: "VyreSubAssembly" in
// the working drawing. Null where there is none; `create` makes it.
OxDbObjectId subassemblySettingsId(bool create);
