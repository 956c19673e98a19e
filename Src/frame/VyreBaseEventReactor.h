#pragma once

#include "frame/base/ClassRegistration.h"
#include "runtime/OxRxEvent.h"

// Receives the events of all drawings.
class VyreBaseEventReactor final : public OxRxEventReactor {
    VYRE_DECLARE_CLASS(VyreBaseEventReactor);

    VyreBaseEventReactor();
    ~VyreBaseEventReactor() override;
    VyreBaseEventReactor(const VyreBaseEventReactor&) = delete;
    VyreBaseEventReactor& operator=(const VyreBaseEventReactor&) = delete;

    // Updates the drawing's geographic scale from its settings.
    void initialDwgFileOpenComplete(OxDbDatabase* drawing) override;
};

// Create and delete the only instance. The first function always returns true, and the second one always returns 1.
bool addBaseEventReactor();
int removeBaseEventReactor();
