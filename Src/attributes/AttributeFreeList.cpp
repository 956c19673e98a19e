/*
 * Routes single `new` and `delete` of attributes through one shared pool, constant-initialized
 * before dynamic initialization starts.
 */
#include "Utils/VyreFreeList.h"
#include "attributes/VyreAttribute.h"

static constinit VyreFreeList<VyreAttribute> pool(32);

void* VyreAttribute::operator new(std::size_t size) {
    return pool.allocate(size);
}

void VyreAttribute::operator delete(void* block, std::size_t size) noexcept {
    pool.release(block, size);
}
