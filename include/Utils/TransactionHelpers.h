#pragma once

#include "runtime/OxDbObjectId.h"

class OxDbEntity;

// New objects join a drawing, and the transaction that runs there, if any. `eNullHandle` for null.
Quarn::ErrorStatus transAddToDatabase(OxDbObjectId& id, OxDbObject* object, OxDbDatabase* drawing);
Quarn::ErrorStatus transAddToDatabase(OxDbObject* object, OxDbDatabase* drawing);
Quarn::ErrorStatus transAddToModelSpace(OxDbObjectId& id, OxDbEntity* entity, OxDbDatabase* drawing);
Quarn::ErrorStatus transAddToModelSpace(OxDbEntity* entity, OxDbDatabase* drawing);
