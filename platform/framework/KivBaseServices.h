#pragma once

#include "runtime/OxRxService.h"

// The framework as a service of the host. It is registered from the host's start to its exit, and applications look it
// up in "ServiceDictionary".
class KivBaseServices : public OxRxService {
public:
    OXRX_DECLARE_MEMBERS(KivBaseServices);
};

void kivStartFramework();
void kivEndFramework();
