#pragma once

#include <memory>

#include "dbobject/base/VyreSerializableRxObject.h"

// An object filed behind the name of its class, by which it is made again. Null is an empty name.
Quarn::ErrorStatus writeObjectByClassName(const VyreSerializableRxObject* object, OxDbDwgFiler* filer, int version);
// Stops the filer with `eMakeMeProxy` when the class isn't there or makes no such objects: nobody could read its
// fields, and everything behind them would be read wrongly.
Quarn::ErrorStatus readObjectByClassName(std::unique_ptr<VyreSerializableRxObject>& object, OxDbDwgFiler* filer,
                                         int version);
