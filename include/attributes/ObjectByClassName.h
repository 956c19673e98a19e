#pragma once

#include <memory>

#include "dbobject/base/VyreSerializableRxObject.h"

// Writes the name of the object's class and then the object, so that a reader can create an object of the same class.
// If `object` is null, only an empty name is written.
Quarn::ErrorStatus writeObjectByClassName(const VyreSerializableRxObject* object, OxDbDwgFiler* filer, int version);
// Fails with `eMakeMeProxy` if the class isn't loaded or isn't derived from `VyreSerializableRxObject`. The filer then
// gets this status too, because the object's fields can't be read, and all following fields would be misread.
Quarn::ErrorStatus readObjectByClassName(std::unique_ptr<VyreSerializableRxObject>& object, OxDbDwgFiler* filer,
                                         int version);
