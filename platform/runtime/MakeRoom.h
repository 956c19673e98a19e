#pragma once

#include <algorithm>
#include <vector>

// So many more elements can be added without an allocation. The room grows as it does by adding, so that asking before
// each element costs no more.
template <class T>
void makeRoomFor(std::vector<T>& list, std::size_t more = 1) {
    const std::size_t needed = list.size() + more;
    if (needed > list.capacity()) list.reserve(std::max(needed, 2 * list.capacity()));
}
