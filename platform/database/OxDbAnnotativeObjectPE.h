#pragma once

#include "runtime/OxRxClass.h"

// The extension through which the host asks objects whether they keep their size on paper in every scale.
class OxDbAnnotativeObjectPE : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAnnotativeObjectPE);
};
