#pragma once

#include <cstdint>
#include <functional>

#include "text/CString.h"

// The product's shared utility object: makes objects for paths on behalf of modules that don't know their classes.
//
// What it makes is the product's. Here nothing is installed, so each request fails until a test installs a maker.
class SharedUtilities {
public:
    using Maker = std::function<std::int32_t(const CString& path, std::int32_t kind, void* argument, void*& object)>;
    using Releaser = std::function<void(void* object)>;

    // Negative for failure; the object is null then.
    std::int32_t makeObject(const CString& path, std::int32_t kind, void* argument, void*& object);
    void releaseObject(void* object);
    // Once at unload. Using the object again starts anew.
    void close();

    bool isOpen() const { return open_; }

    Maker maker;
    Releaser releaser;

private:
    friend SharedUtilities& sharedUtilities(bool use);

    bool open_ = false;
};

// `use` is false for the call at unload, which doesn't open the object.
SharedUtilities& sharedUtilities(bool use);
