#pragma once

#include "Utils/VyreULHashTableT.h"

// Settings are shown under categories, each named by an atom, in one fixed order. The property palette has another one:
// PropertyCategories.cpp.

// The ranks of all categories, 1 for the first: made at first use, and open to other modules for categories of their
// own.
VyreULHashTable& getCategoryOrderTable();

// 0 for an id that has no rank, and is never shown as a category.
std::uint32_t getCategoryRank(std::uint32_t category);

// 0 values and units, 1 commands and tools, 2 defaults; 3 for every other id.
std::uint32_t getCategoryGroup(std::uint32_t category);
