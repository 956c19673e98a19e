#pragma once

#include "runtime/ErrorStatus.h"

// The first phase of the module's start. `undoStartupSteps` undoes the completed steps in reverse order. It is called
// when the module is unloaded. If a step fails, `runStartupSteps` calls it too.
Quarn::ErrorStatus runStartupSteps();
void undoStartupSteps();
