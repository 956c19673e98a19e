#pragma once

#include "database/OpenMode.h"
#include "framework/KivSetupVars.h"

// A drawing's set-up variables (KivSetupVars.h), open while the scope lives.
//
// A drawing without any gets them, if the module's services allow it. That changes nothing else in the drawing, and is
// no step that the user could undo.
class KivVarsScope : public SmartObject<KivSetupVars> {
public:
    KivVarsScope(OxDbDatabase* drawing, OxDb::OpenMode mode);

    // `eNullObjectPointer` when there are none to be had.
    Quarn::ErrorStatus status() const { return get() ? Quarn::eOk : Quarn::eNullObjectPointer; }
};
