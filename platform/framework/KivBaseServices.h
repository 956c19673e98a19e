#pragma once

#include "runtime/OxRxService.h"

// The framework as a service of the host, from host start to host exit. Applications find it in "ServiceDictionary".
class KivBaseServices : public OxRxService {
public:
    OXRX_DECLARE_MEMBERS(KivBaseServices);
};

void kivStartFramework();
void kivEndFramework();
