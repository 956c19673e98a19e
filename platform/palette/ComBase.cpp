#include "palette/ComBase.h"

#include <utility>

static thread_local bool initialized = false;

HRESULT CoInitialize() {
    return std::exchange(initialized, true) ? S_FALSE : S_OK;
}

void CoUninitialize() {
    initialized = false;
}

void CoFreeUnusedLibraries() {}

bool isCoInitialized() {
    return initialized;
}
