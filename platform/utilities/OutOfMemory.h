#pragma once

#include <cstddef>

// Answers not 0 when it freed memory, so that the allocation is tried again. A size of 0 means that it isn't known.
using OutOfMemoryHandler = int (*)(std::size_t size);

// The product's handlers, asked in the order of their adding until one has freed memory.
class OutOfMemoryChain {
public:
    explicit OutOfMemoryChain(std::size_t size) : size_(size) {}

    // 0 when no handler could help.
    int run() const;

    static void add(OutOfMemoryHandler handler);
    static void remove(OutOfMemoryHandler handler);

private:
    std::size_t size_;
};

// Makes the handler the process's new-handler and answers the one before, null for none. Whoever installs a handler
// puts that one back before its code is unloaded.
//
// A new-handler of C++ gets no size and must not just return: this one is handed 0, and its answer 0 ends in
// std::bad_alloc.
OutOfMemoryHandler installNewHandler(OutOfMemoryHandler handler);
