#include "runtime/HostSwitches.h"

static bool modelerRuns = false;
static bool enhancedNotification = false;

bool oxdbIsModelerStarted() {
    return modelerRuns;
}
void oxdbModelerStart() {
    modelerRuns = true;
}
void oxdbModelerEnd() {
    modelerRuns = false;
}

void oxdbUseEnhancedModifiedNotification(bool use) {
    enhancedNotification = use;
}
bool oxdbUsesEnhancedModifiedNotification() {
    return enhancedNotification;
}
