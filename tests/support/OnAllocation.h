#pragma once

#include <cstddef>

// Hears of whatever the program asks of the heap, where one of its source files includes Allocations.h.
inline void (*onAllocation)(std::size_t size) = nullptr;  // may throw std::bad_alloc
