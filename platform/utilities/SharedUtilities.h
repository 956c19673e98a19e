#pragma once

#include <cstdint>
#include <functional>

#include "text/CString.h"

// The product's shared utility object. It creates objects for paths, so that modules don't need to know the classes of
// these objects.
//
// The product installs the function that creates them. There is none here, so all requests fail until a test sets
// `maker`.
class SharedUtilities {
public:
    using Maker = std::function<std::int32_t(const CString& path, std::int32_t kind, void* argument, void*& object)>;
    using Releaser = std::function<void(void* object)>;

    // Returns a negative number on failure, and sets `object` to null.
    std::int32_t makeObject(const CString& path, std::int32_t kind, void* argument, void*& object);
    void releaseObject(void* object);
    // Called once when the module is unloaded. If the object is used after that, it is opened again.
    void close();

    bool isOpen() const { return open_; }

    Maker maker;
    Releaser releaser;

private:
    friend SharedUtilities& sharedUtilities(bool use);

    bool open_ = false;
};

// Returns the shared object and opens it if `use` is true. `use` must be false when the module is being unloaded.
SharedUtilities& sharedUtilities(bool use);
