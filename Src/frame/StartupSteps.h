#pragma once

#include "runtime/ErrorStatus.h"

// The first phase of the module's start. What ran is undone in reverse order: at unload, and at once where a step
// refuses.
Quarn::ErrorStatus runStartupSteps();
void undoStartupSteps();
