#pragma once

#include <algorithm>
#include <vector>

#include "attributes/AttributeTypeInfos.h"
#include "attributes/VyreAttribute.h"

// Sorts ids by the order in which their type infos were registered, because users see attributes in this order. An id
// without a type info is placed after the id that stands before it in the list. User-defined attributes only have a
// type info in a drawing, so without a drawing they are treated in the same way.
inline void sortByRegistration(std::vector<std::uint32_t>& ids, OxDbDatabase* drawing) {
    std::vector<std::pair<std::uint32_t, std::uint32_t>> ranks;
    ranks.reserve(ids.size());
    std::uint32_t rank = 0;
    for (const std::uint32_t id : ids) {
        const auto* const info =
            VyreAttribute::isUserDefined(id) && !drawing ? nullptr : VyreAttribute::getTypeInfo(id, drawing);
        rank = info ? AttributeTypeInfos::registrationNumber(*info) : rank + 1;
        ranks.emplace_back(rank, id);
    }
    std::ranges::stable_sort(ranks, {}, &std::pair<std::uint32_t, std::uint32_t>::first);
    std::ranges::transform(ranks, ids.begin(), &std::pair<std::uint32_t, std::uint32_t>::second);
}
