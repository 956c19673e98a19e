#pragma once

#include "runtime/OxRxClass.h"

// An extension of classes. The host uses it to ask whether an object keeps its size on paper at every scale.
class OxDbAnnotativeObjectPE : public OxRxObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbAnnotativeObjectPE);
};
