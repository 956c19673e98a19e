#include "frame/base/VyreUndoDisabler.h"

#include "database/OxDbDatabase.h"
#include "host/OxDbHostApplicationServices.h"

VyreUndoDisabler::VyreUndoDisabler(OxDbDatabase* drawing)
    : drawing_(drawing ? drawing : oxdbWorkingDatabase()),
      wasRecording_(drawing_ && !drawing_->isUndoRecordingDisabled()) {
    if (wasRecording_) drawing_->disableUndoRecording(true);
}

VyreUndoDisabler::~VyreUndoDisabler() {
    if (wasRecording_) drawing_->disableUndoRecording(false);
}
