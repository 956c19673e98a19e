#pragma once

#include "database/OpenMode.h"
#include "framework/KivSetupVars.h"

// Opens a drawing's set-up variables (KivSetupVars.h) and closes them at the end of the scope.
//
// If the drawing has none, they are created, provided that the module's services allow it. This changes nothing else in
// the drawing and doesn't add an undo step.
class KivVarsScope : public SmartObject<KivSetupVars> {
public:
    KivVarsScope(OxDbDatabase* drawing, OxDb::OpenMode mode);

    // Returns `eNullObjectPointer` if the drawing has no variables and none could be created.
    Quarn::ErrorStatus status() const { return get() ? Quarn::eOk : Quarn::eNullObjectPointer; }
};
