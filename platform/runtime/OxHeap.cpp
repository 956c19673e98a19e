#include "runtime/OxHeap.h"

#include <malloc.h>
#include <sys/mman.h>
#include <sys/single_threaded.h>

#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <utility>

namespace {

int callsUntilFailure = 0;
long blocksInUse = 0;

#ifdef __SANITIZE_ADDRESS__  // which watches the system's heap
void* take(std::size_t size) noexcept {
    return std::malloc(size);
}
void giveBack(void* block) noexcept {
    std::free(block);
}
#else

// Drawings make and drop objects by the hundred thousand, of a few sizes. So short blocks are cut from long pieces of
// memory, and go to a list of their size when they are freed. The lists are kept for the next drawing.
//
// In front of each block stands the number of its list; 0 for a long one, which is the system's.
using ListNumber = std::uint64_t;
constexpr std::size_t step = 16, longest = 1024;

void* freeBlocks[longest / step + 1];
char* piece = nullptr;
std::size_t left = 0;

// Where the pieces come from: at first, which is all that small drawings need, from the system's heap. Then from
// addresses set aside for large pages, since fresh memory in small ones takes as long as reading the objects that go
// there.
class Pieces {
public:
    // Null when there is no memory.
    char* next(std::size_t& size) noexcept {
        if (!reserved_ && fromHeap_ == 32) setAside();
        if (!reserved_) {
            ++fromHeap_;
            return static_cast<char*>(std::malloc(size = 1 << 18));
        }
        reserved_ -= size = largePage;
        return std::exchange(place_, place_ + largePage);
    }

private:
    static constexpr std::size_t largePage = 2 << 20, reserveSize = 1 << 30;

    // Takes addresses, but no memory yet. Where the system refuses, or has no large pages, it is asked again later.
    void setAside() noexcept {
        fromHeap_ = 0;
        constexpr std::size_t size = reserveSize + largePage;
        void* const start =
            mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
        if (start == MAP_FAILED) return;
        place_ = static_cast<char*>(start) + (largePage - reinterpret_cast<std::uintptr_t>(start) % largePage);
        if (madvise(place_, reserveSize, MADV_HUGEPAGE) == 0)
            reserved_ = reserveSize;
        else
            munmap(start, size);
    }

    int fromHeap_ = 0;
    char* place_ = nullptr;
    std::size_t reserved_ = 0;
};

Pieces pieces;

// `memory` is aligned, and the block behind the number must be so, too.
void* blockIn(void* memory, ListNumber list) noexcept {
    char* const block = static_cast<char*>(memory) + step;
    std::memcpy(block - sizeof list, &list, sizeof list);
    return block;
}

// What a large operation has freed serves the next one: getting fresh memory from the system takes a third of the time
// of copying a drawing. And short blocks join their neighbours at once: to join them all later, whenever somebody needs
// a long one, takes the longer the more there are.
[[maybe_unused]] const bool keepsFreedMemory =
    mallopt(M_MMAP_THRESHOLD, 32 << 20) && mallopt(M_TRIM_THRESHOLD, 512 << 20) && mallopt(M_MXFAST, 0);

void* take(std::size_t size) noexcept {
    if (size > longest - sizeof(ListNumber)) {
        void* const memory = size < SIZE_MAX - step ? std::malloc(size + step) : nullptr;
        return memory ? blockIn(memory, 0) : nullptr;
    }
    const std::size_t list = (size + sizeof(ListNumber) + step - 1) / step;
    if (void* const block = freeBlocks[list]) {
        std::memcpy(&freeBlocks[list], block, sizeof block);
        return block;
    }
    if (left < (list + 1) * step) {
        piece = pieces.next(left);
        if (!piece) {
            left = 0;
            return nullptr;
        }
    }
    void* const block = blockIn(piece, list);
    piece += list * step;
    left -= list * step;
    return block;
}

void giveBack(void* block) noexcept {
    ListNumber list = 0;
    std::memcpy(&list, static_cast<char*>(block) - sizeof list, sizeof list);
    if (!list) return std::free(static_cast<char*>(block) - step);
    std::memcpy(block, &freeBlocks[list], sizeof block);
    freeBlocks[list] = block;
}
#endif

// Most programs never start a second thread, and pay nothing.
struct OneThreadAtATime {
    OneThreadAtATime() : lock(mutex, std::defer_lock) {
        if (!__libc_single_threaded) lock.lock();
    }
    static inline std::mutex mutex;
    std::unique_lock<std::mutex> lock;
};

void* allocate(std::size_t size) noexcept {
    const OneThreadAtATime locked;
    if (callsUntilFailure && --callsUntilFailure == 0) return nullptr;
    void* const block = take(size);
    if (block) ++blocksInUse;
    return block;
}

void release(void* block) noexcept {
    if (!block) return;
    const OneThreadAtATime locked;
    --blocksInUse;
    giveBack(block);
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
