#pragma once

#include <cstddef>

// Returns a value other than 0 if it has freed memory, so that the allocation is tried again. `size` is 0 if it isn't
// known.
using OutOfMemoryHandler = int (*)(std::size_t size);

// The product's handlers. They are called in the order in which they were added, until one of them has freed memory.
class OutOfMemoryChain {
public:
    explicit OutOfMemoryChain(std::size_t size) : size_(size) {}

    // Returns the result of the handler that has freed memory, or 0 if none has.
    int run() const;

    static void add(OutOfMemoryHandler handler);
    static void remove(OutOfMemoryHandler handler);

private:
    std::size_t size_;
};

// Installs the process's new-handler and returns the previous one, or null if there was none. The caller must install
// the previous handler again before its own code is unloaded.
//
// C++ doesn't tell a new-handler the size, so this handler is always called with size 0. If it returns 0,
// `std::bad_alloc` is thrown.
OutOfMemoryHandler installNewHandler(OutOfMemoryHandler handler);
