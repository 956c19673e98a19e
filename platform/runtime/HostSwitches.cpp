#include "runtime/HostSwitches.h"

static bool modelerRuns = false;

bool oxdbIsModelerStarted() {
    return modelerRuns;
}
void oxdbModelerStart() {
    modelerRuns = true;
}
void oxdbModelerEnd() {
    modelerRuns = false;
}

void oxdbUseEnhancedModifiedNotification(bool) {}
