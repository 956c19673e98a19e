#pragma once

#include "runtime/OxDbObjectId.h"

class OxDbEntity;

// Add a new object to the drawing, and to the active transaction of the drawing if there is one. Fail with
// `eNullHandle` if an argument is null.
Quarn::ErrorStatus transAddToDatabase(OxDbObjectId& id, OxDbObject* object, OxDbDatabase* drawing);
Quarn::ErrorStatus transAddToDatabase(OxDbObject* object, OxDbDatabase* drawing);
Quarn::ErrorStatus transAddToModelSpace(OxDbObjectId& id, OxDbEntity* entity, OxDbDatabase* drawing);
Quarn::ErrorStatus transAddToModelSpace(OxDbEntity* entity, OxDbDatabase* drawing);
