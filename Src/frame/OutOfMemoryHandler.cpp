/*
 * Chains a new-handler in front of the former one, which is kept in `before` until it is restored.
 */
#include "frame/OutOfMemoryHandler.h"

#include <atomic>

#include "utilities/OutOfMemory.h"

static std::atomic<OutOfMemoryHandler> before = nullptr;

static int freeMemory(std::size_t size) {
    if (const int freed = OutOfMemoryChain(size).run()) return freed;
    // Read just once, so a restore on another thread can't clear the pointer between the test and
    // the call.
    const OutOfMemoryHandler next = before;
    return next ? next(size) : 0;
}

void installOutOfMemoryHandler() {
    before = installNewHandler(freeMemory);
}

void restoreOutOfMemoryHandler() {
    installNewHandler(before.exchange(nullptr));
}
