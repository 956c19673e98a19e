#include "docmanagement/base/StovraSlots.h"

StovraSlots stovraSlots;
StovraSlot<std::int32_t(OxDbObject*)> stovraDeleteHook;

static bool suppressesDrawingUpkeep = false;

void setSuppressDrawingUpkeep(bool suppress) {
    suppressesDrawingUpkeep = suppress;
}

bool isDrawingUpkeepSuppressed() {
    return suppressesDrawingUpkeep && stovraSlots.connectSlot;
}
