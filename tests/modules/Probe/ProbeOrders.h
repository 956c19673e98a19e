#pragma once

#include "runtime/OxRxClass.h"

// Determines the behaviour of the module "Probe", and records what happens to it. A test adds an object of this class
// to the system registry under the name "ProbeOrders".
struct ProbeOrders : OxRxObject {
    int attachAnswer = 1;
    Quarn::ErrorStatus init = Quarn::eOk, initPhase2 = Quarn::eOk;
    bool throwsInInit = false, throwsInPhase2 = false;
    // Determines who unregisters and deletes a service and an extension of the module. With `Nobody`, the module
    // doesn't have them.
    enum class Cleaner { Nobody, Application, StaticObject } cleaner = Cleaner::Nobody;
    CString calls;

    void note(const char16_t* call) {
        if (!calls.IsEmpty()) calls += u' ';
        calls += call;
    }
};
