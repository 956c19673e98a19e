#pragma once

#include "Utils/VyreULHashTableT.h"

// The order in which the categories of settings are shown. Categories are identified by atoms. The property palette has
// an order of its own, see PropertyCategories.cpp.

// Returns the table that maps each category to its rank, starting with 1. It is created at first use. Other modules may
// add categories of their own.
VyreULHashTable& getCategoryOrderTable();

// Returns 0 if the id has no rank. Such an id is never shown as a category.
std::uint32_t getCategoryRank(std::uint32_t category);

// Returns the group of the category: 0 for values and units, 1 for commands and tools, 2 for defaults, and 3 for any
// other id.
std::uint32_t getCategoryGroup(std::uint32_t category);
