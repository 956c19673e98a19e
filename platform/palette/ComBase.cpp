#include "palette/ComBase.h"

#include <utility>

namespace {

thread_local bool initialized = false;
HRESULT nextFailure = S_OK;
int freeRequests = 0;

}  // namespace

HRESULT CoInitialize() {
    if (const HRESULT failure = std::exchange(nextFailure, S_OK)) return failure;
    return std::exchange(initialized, true) ? S_FALSE : S_OK;
}

void CoUninitialize() {
    initialized = false;
}

void CoFreeUnusedLibraries() {
    ++freeRequests;
}

void failNextCoInitialize(HRESULT result) {
    nextFailure = result;
}

bool isCoInitialized() {
    return initialized;
}

int coFreeRequests() {
    return freeRequests;
}
