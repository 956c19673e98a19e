/*
 * Keeps the process-wide callback slots and empties those whose function lies in a module that is
 * being unloaded, so that later null tests fail instead of leading into unmapped code.
 */
#include "docmanagement/base/StovraSlots.h"

#include "runtime/UnloadingModule.h"

StovraSlots stovraSlots;
StovraSlot<std::int32_t(OxDbObject*)> stovraDeleteHook;

static const OnModuleUnload forget([](const UnloadingModule& module) {
    const auto empty = [&](auto& slot) {
        if (module.has(slot.function)) slot = nullptr;
    };
    empty(stovraDeleteHook);
    empty(stovraSlots.connectSlot);
#define slot(number, name, ...) empty(stovraSlots.name);
#include "docmanagement/base/StovraSlots.def"
});

static bool suppressesDrawingUpkeep = false;

void setSuppressDrawingUpkeep(bool suppress) {
    suppressesDrawingUpkeep = suppress;
}

bool isDrawingUpkeepSuppressed() {
    // The request has no effect while `connectSlot` is empty.
    return suppressesDrawingUpkeep && stovraSlots.connectSlot;
}
