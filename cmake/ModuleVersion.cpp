#include "runtime/HostModules.h"

// Returns the module's version data. This file is compiled into each module, with that module's definitions.
extern "C" const HostModuleVersion* oxrxGetModuleVersion() {
    static constexpr HostModuleVersion version = {VYRE_MODULE_VERSION, VYRE_MODULE_NAME, VYRE_BUILD_TAG};
    return &version;
}
