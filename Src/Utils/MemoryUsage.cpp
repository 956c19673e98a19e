#include "Utils/MemoryUsage.h"

std::uint64_t memoryUsage(const CString& text, bool includeSelf) {
    return text.GetAllocLength() * sizeof(char16_t) + (includeSelf ? sizeof text : 0);
}

std::uint64_t memoryUsage(const KivULongList& list, bool includeSelf) {
    return 24 * list.get_count() + (includeSelf ? sizeof list : 0);
}

std::uint64_t memoryUsage(const VyreULHashTable& table, bool includeSelf) {
    return 24 * table.get_count() + (includeSelf ? 72 : 0);
}
