#include "runtime/HostModules.h"

// Compiled into each module.
extern "C" const HostModuleVersion oxrxModuleVersion;
const HostModuleVersion oxrxModuleVersion = {VYRE_MODULE_VERSION, VYRE_MODULE_NAME, VYRE_BUILD_TAG};
