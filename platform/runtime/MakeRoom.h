#pragma once

#include <algorithm>
#include <vector>

// Makes sure that `more` elements can be added without allocating memory. The capacity at least doubles when it grows,
// so calling this before each single element is as fast as adding elements without it.
template <class T>
void makeRoomFor(std::vector<T>& list, std::size_t more = 1) {
    const std::size_t needed = list.size() + more;
    if (needed > list.capacity()) list.reserve(std::max(needed, 2 * list.capacity()));
}
