#include "utilities/FreeList.h"

#include <algorithm>
#include <map>

namespace VyreDetails {

constinit std::recursive_mutex FreeList::FreeListLocker::m_section;

FreeList::Pool& FreeList::poolOf(std::size_t blockSize, std::size_t refillCount) {
    // Never destroyed, because blocks are released until the process ends.
    static auto& pools = *new std::map<std::size_t, Pool>;
    const std::lock_guard lock(FreeListLocker::m_section);
    return pools.try_emplace(blockSize, Pool{nullptr, blockSize, std::max<std::size_t>(refillCount, 1)}).first->second;
}

void FreeList::refill(Pool& pool) {
    constexpr std::size_t alignment = __STDCPP_DEFAULT_NEW_ALIGNMENT__;
    static_assert(alignment >= 16);
    const std::size_t stride = (std::max(pool.blockSize, sizeof(Block)) + alignment - 1) / alignment * alignment;

    char* const chunk = static_cast<char*>(::operator new(stride* pool.refillCount));
    for (std::size_t i = pool.refillCount; i-- > 0;) returnToCaller(chunk + i * stride, pool);
    pool.blocks += pool.refillCount;
}

}  // namespace VyreDetails
