#pragma once

#include <unordered_set>

// The standard hash set with a virtual destructor, so that classes can be derived from it.
template <class T, class Hash = std::hash<T>, class Equal = std::equal_to<T>, class Allocator = std::allocator<T>>
class VyreOpenHashTable : public std::unordered_set<T, Hash, Equal, Allocator> {
public:
    using std::unordered_set<T, Hash, Equal, Allocator>::unordered_set;
    virtual ~VyreOpenHashTable() = default;
};
