#pragma once

#include "runtime/OxRxClass.h"

// How the module "Probe" behaves, and what happened to it. A test enters one as "ProbeOrders" in the system registry.
struct ProbeOrders : OxRxObject {
    int attachAnswer = 1;
    Quarn::ErrorStatus init = Quarn::eOk, initPhase2 = Quarn::eOk;
    bool throwsInInit = false, throwsInPhase2 = false;
    // Who takes out and deletes a service and an extension of the module; without anybody it has none.
    enum class Cleaner { Nobody, Application, StaticObject } cleaner = Cleaner::Nobody;
    CString calls;

    void note(const char16_t* call) {
        if (!calls.IsEmpty()) calls += u' ';
        calls += call;
    }
};
