#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "database/OxDbObjectId.h"

// The objects of one drawing, by id and by handle.
//
// An id's value is a page number and a place in the page, so the way from an id to its object is two look-ups without
// hashing. Pages belong to one drawing and are never given twice; a page whose drawing is gone answers null. Places are
// given out in order and handles only rise, so ids, handles and the order of making agree within a drawing.
class ObjectStore {
public:
    struct Slot {
        OxDbObject* object = nullptr;  // null: its creation was undone, or it hasn't been read yet
        std::uint64_t handle = 0;
    };

    explicit ObjectStore(OxDbDatabase* database);
    ~ObjectStore();  // the objects must be gone by then

    // The slot that an id names, or null. Works for ids of any drawing.
    static Slot* slotOf(OxDbObjectId id);
    static OxDbDatabase* databaseOf(OxDbObjectId id);

    // A fresh id with the next free handle.
    OxDbObjectId add(OxDbObject* object);
    // A fresh id for an object of a file that is read later. The handle must be above all handles so far.
    OxDbObjectId reserve(OxDbHandle handle);
    // Null when there is none.
    OxDbObjectId find(OxDbHandle handle) const;

    std::uint64_t nextHandle() const { return nextHandle_; }
    void raiseNextHandle(std::uint64_t handle) { nextHandle_ = std::max(nextHandle_, handle); }

    // All ids in the order of making, also those without an object. Safe while objects are added.
    std::size_t size() const { return size_; }
    OxDbObjectId idAt(std::size_t index) const;

private:
    struct Page;

    OxDbDatabase* const database_;
    std::vector<Page*> pages_;
    std::size_t size_ = 0;
    std::uint64_t nextHandle_ = 1;
};
