#pragma once

#include "frame/base/ClassRegistration.h"
#include "runtime/OxRxEvent.h"

// Hears of drawings in general, for the whole process.
class VyreBaseEventReactor final : public OxRxEventReactor {
    VYRE_DECLARE_CLASS(VyreBaseEventReactor);

    VyreBaseEventReactor();
    ~VyreBaseEventReactor() override;
    VyreBaseEventReactor(const VyreBaseEventReactor&) = delete;
    VyreBaseEventReactor& operator=(const VyreBaseEventReactor&) = delete;

    // Brings the drawing's geographic scale in line with its settings.
    void initialDwgFileOpenComplete(OxDbDatabase* drawing) override;
};

// There is one at most. True when there is one afterwards.
bool addBaseEventReactor();
int removeBaseEventReactor();
