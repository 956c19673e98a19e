#pragma once

#include "runtime/OxDbObjectId.h"

// Locks an object while its parts are being edited. The destructor unlocks the object. If the object is already locked
// in this mode, this class does nothing.
class VyreSubEntEditLock {
public:
    // `mode` is a set of bits (VyreSubEntServices.h).
    VyreSubEntEditLock(OxDbObjectId object, std::uint32_t mode);
    ~VyreSubEntEditLock();
    VyreSubEntEditLock(const VyreSubEntEditLock&) = delete;
    VyreSubEntEditLock& operator=(const VyreSubEntEditLock&) = delete;

    // Returns `eNoDocument` if the service for editing parts isn't available.
    Quarn::ErrorStatus status() const { return status_; }
    bool isLocked() const { return locked_; }

private:
    const OxDbObjectId object_;
    std::uint64_t token_ = 0;
    bool endsEditing_ = false;
    bool locked_ = false;
    Quarn::ErrorStatus status_ = Quarn::eOk;
};
