#include "runtime/HostModules.h"

// Compiled into each module.
extern "C" const HostModuleVersion* oxrxGetModuleVersion() {
    static constexpr HostModuleVersion version = {VYRE_MODULE_VERSION, VYRE_MODULE_NAME, VYRE_BUILD_TAG};
    return &version;
}
