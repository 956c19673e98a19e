#include "runtime/OxHeap.h"

#include <cstdlib>

namespace {

int callsUntilFailure = 0;
long blocksInUse = 0;

void* allocate(std::size_t size) noexcept {
    if (callsUntilFailure && --callsUntilFailure == 0) return nullptr;
    void* block = std::malloc(size);
    if (block) ++blocksInUse;
    return block;
}

void release(void* block) noexcept {
    if (block) --blocksInUse;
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
