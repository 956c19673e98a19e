#pragma once

#include "runtime/OxDbObjectId.h"

// Locks an object for the editing of its parts while it lives, and gives back what it took: an object that is locked
// far enough already is left alone.
class VyreSubEntEditLock {
public:
    // A set of bits.
    VyreSubEntEditLock(OxDbObjectId object, std::uint32_t mode);
    ~VyreSubEntEditLock();
    VyreSubEntEditLock(const VyreSubEntEditLock&) = delete;
    VyreSubEntEditLock& operator=(const VyreSubEntEditLock&) = delete;

    // `eNoDocument` where nothing edits parts.
    Quarn::ErrorStatus status() const { return status_; }
    bool isLocked() const { return locked_; }

private:
    const OxDbObjectId object_;
    std::uint64_t token_ = 0;
    bool endsEditing_ = false;
    bool locked_ = false;
    Quarn::ErrorStatus status_ = Quarn::eOk;
};
