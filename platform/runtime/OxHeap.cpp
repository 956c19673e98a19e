#include "runtime/OxHeap.h"

#include <malloc.h>

#include <atomic>
#include <cstdlib>

namespace {

std::atomic<int> callsUntilFailure = 0;
std::atomic<long> blocksInUse = 0;

// Keep freed memory for the next large operation. Getting new memory from the system takes a third of the time of
// copying a drawing.
[[maybe_unused]] const bool keepsFreedMemory =
    mallopt(M_MMAP_THRESHOLD, 32 << 20) && mallopt(M_TRIM_THRESHOLD, 512 << 20);

void* allocate(std::size_t size) noexcept {
    if (callsUntilFailure && --callsUntilFailure == 0) return nullptr;
    void* const block = std::malloc(size);
    if (block) ++blocksInUse;
    return block;
}

void release(void* block) noexcept {
    if (!block) return;
    --blocksInUse;
    std::free(block);
}

}  // namespace

void* oxHeapAlloc(std::size_t size) noexcept {
    return allocate(size);
}

void oxHeapFree(void* block) noexcept {
    release(block);
}

void* oxdbAlloc(std::size_t size) noexcept {
    return allocate(size);
}

void oxdbFree(void* block) noexcept {
    release(block);
}

void oxHeapFailAt(int n) {
    callsUntilFailure = n;
}

long oxHeapBlocksInUse() {
    return blocksInUse;
}
