#pragma once

#include <cstdint>
#include <map>
#include <type_traits>
#include <utility>
#include <vector>

#include "Utils/KivULongList.h"
#include "Utils/VyreULHashTableT.h"
#include "text/CString.h"

// How many bytes of the heap a value owns, with `includeSelf` also its own size. The product reports its use of memory
// with these sums. They are estimates: containers count a fixed size for each entry.

template <class T>
requires(std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>) std::uint64_t
    memoryUsage(const T&, bool includeSelf) {
    return includeSelf ? sizeof(T) : 0;
}
std::uint64_t memoryUsage(const CString& text, bool includeSelf);
std::uint64_t memoryUsage(const KivULongList& list, bool includeSelf);
std::uint64_t memoryUsage(const VyreULHashTable& table, bool includeSelf);

// What it points to is owned, and counts as a whole.
template <class T>
std::uint64_t memoryUsage(T* pointer, bool includeSelf) {
    return (includeSelf ? sizeof pointer : 0) + (pointer ? memoryUsage(*pointer, true) : 0);
}
inline std::uint64_t memoryUsage(const std::pair<const CString*, const CString*>& texts, bool includeSelf) {
    return (includeSelf ? sizeof texts : 0) + memoryUsage(texts.first, false) + memoryUsage(texts.second, false);
}
template <class K>
std::uint64_t memoryUsage(const std::map<K, CString>& texts, bool includeSelf) {
    std::uint64_t sum = 40 * texts.size() + (includeSelf ? 16 : 0);
    for (const auto& [key, text] : texts) sum += memoryUsage(text, false);
    return sum;
}
template <class K>
std::uint64_t memoryUsage(const std::pair<K, CString>& entry, bool includeSelf) {
    return (includeSelf ? sizeof entry : 0) + memoryUsage(entry.second, false);
}
template <class T>
std::uint64_t memoryUsage(const std::vector<T>& values, bool includeSelf) {
    std::uint64_t sum = values.capacity() * sizeof(T) + (includeSelf ? sizeof values : 0);
    for (const T& value : values) sum += memoryUsage(value, false);
    return sum;
}
