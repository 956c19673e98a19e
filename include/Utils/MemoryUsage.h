#pragma once

#include <cstdint>
#include <map>
#include <type_traits>
#include <utility>
#include <vector>

#include "Utils/KivULongList.h"
#include "Utils/VyreULHashTableT.h"
#include "text/CString.h"

// Return how many bytes of heap memory a value owns. With `includeSelf`, its own size is added. The product uses these
// functions to report its memory usage. The results are estimates: for containers, a fixed size per entry is assumed.

template <class T>
requires(std::is_trivially_copyable_v<T> && !std::is_pointer_v<T>) std::uint64_t
    memoryUsage(const T&, bool includeSelf) {
    return includeSelf ? sizeof(T) : 0;
}
std::uint64_t memoryUsage(const CString& text, bool includeSelf);
std::uint64_t memoryUsage(const KivULongList& list, bool includeSelf);
std::uint64_t memoryUsage(const VyreULHashTable& table, bool includeSelf);

// The value must own the object that the pointer refers to, because all of the object's memory is included.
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
