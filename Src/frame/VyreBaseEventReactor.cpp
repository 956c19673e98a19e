#include "frame/VyreBaseEventReactor.h"

#include <memory>

#include "frame/base/VyreUndoDisabler.h"
#include "settings/tree/RootSettingsSources.h"

VYRE_DEFINE_CLASS(VyreBaseEventReactor, OxRxEventReactor)

static std::unique_ptr<VyreBaseEventReactor> only;

VyreBaseEventReactor::VyreBaseEventReactor() {
    oxrxEvent()->addReactor(this);
}

VyreBaseEventReactor::~VyreBaseEventReactor() {
    oxrxEvent()->removeReactor(this);
}

void VyreBaseEventReactor::initialDwgFileOpenComplete(OxDbDatabase* drawing) {
    const VyreUndoDisabler undoOff(drawing);
    syncGeoDataScaleFromSettings(drawing);
}

bool addBaseEventReactor() {
    if (!only) only = std::make_unique<VyreBaseEventReactor>();
    return true;
}

int removeBaseEventReactor() {
    only.reset();
    return 1;
}
