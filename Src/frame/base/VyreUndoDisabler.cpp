#include "frame/base/VyreUndoDisabler.h"

#include "database/OxDbDatabase.h"
#include "host/OxDbHostApplicationServices.h"

static OxDbDatabase* workingDrawing() {
    const auto* host = oxdbHostApplicationServices();
    return host ? host->workingDatabase() : nullptr;
}

VyreUndoDisabler::VyreUndoDisabler(OxDbDatabase* drawing)
    : drawing_(drawing ? drawing : workingDrawing()), wasRecording_(drawing_ && !drawing_->isUndoRecordingDisabled()) {
    if (wasRecording_) drawing_->disableUndoRecording(true);
}

VyreUndoDisabler::~VyreUndoDisabler() {
    if (wasRecording_) drawing_->disableUndoRecording(false);
}
