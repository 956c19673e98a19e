#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <vector>

#include "runtime/OxDbObjectId.h"

// Gives an object of a file that is being read when somebody asks for it before its turn.
class ObjectLoader {
public:
    virtual ~ObjectLoader() = default;
    // Reads the object and puts it behind its id; leaves the id without one on failure.
    virtual void load(OxDbObjectId id) = 0;
    virtual OxRxClass* classOf(OxDbObjectId id) const = 0;
};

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

    explicit ObjectStore(OxDbDatabase* database) : database_(database) {}
    ~ObjectStore();
    ObjectStore(const ObjectStore&) = delete;
    ObjectStore& operator=(const ObjectStore&) = delete;

    // The slot that an id names, or null. Works for ids of any drawing.
    static Slot* slotOf(OxDbObjectId id) {
        Page* page = pageOf(id);
        return page ? &page->slots[id.value() % placesInPage] : nullptr;
    }
    static OxDbDatabase* databaseOf(OxDbObjectId id) {
        const Page* page = pageOf(id);
        return page ? page->database : nullptr;
    }
    // The object behind an id, read from the file first where that hasn't happened yet.
    static OxDbObject* objectOf(OxDbObjectId id) {
        const Slot* slot = slotOf(id);
        return slot && !slot->object ? loaded(id) : slot ? slot->object : nullptr;
    }

    // A fresh id with the next free handle.
    OxDbObjectId add(OxDbObject* object);
    // The object now stands behind the id, which has none; null takes it away. The object knows its id from then on.
    // Never fails.
    void put(OxDbObjectId id, OxDbObject* object);
    // Null when there is none.
    OxDbObjectId find(OxDbHandle handle) const;

    // --- for whoever remembers objects by their ids ---
    // The list of ids behind which there has been another object since: in another's place, gone, or back by undo.
    struct Moment {
        std::uint64_t list = 0;
        std::size_t place = 0;
    };
    // Calls for each id to look at again since the moment, which becomes the present one. False: nobody knows that any
    // more, so all are to be looked at.
    template <class Call>
    bool changedSince(Moment& moment, Call&& call) {
        isWatched_ = true;
        for (; moment.list == list_ && moment.place < changed_.size(); ++moment.place)
            call(OxDbObjectId(changed_[moment.place]));
        const bool isKnown = moment.list == list_;
        moment = {list_, changed_.size()};
        return isKnown;
    }
    // Never fails: when memory is short, or the list longer than the drawing, a new one begins.
    void noteChange(OxDbObjectId id);

    // --- reading a file ---
    // While a loader is set, ids without an object are read on demand.
    void setLoader(ObjectLoader* loader) { loader_ = loader; }
    ObjectLoader* loader() const { return loader_; }
    // A fresh id for an object that is read later; null unless the handle is above all handles so far.
    OxDbObjectId reserve(OxDbHandle handle);
    // Puts the object behind its id as one that is being read: it counts as open for write, its assertions pass and
    // nothing is recorded. It takes the place of an object that was there, which the caller deletes.
    void beginReading(OxDbObjectId id, OxDbObject* object);
    void endReading(OxDbObjectId id);

    std::uint64_t nextHandle() const { return nextHandle_; }
    void raiseNextHandle(std::uint64_t handle) { nextHandle_ = std::max(nextHandle_, handle); }

    // All ids in the order of making, which is also that of their handles; those without an object too. Safe while
    // objects are added.
    std::size_t size() const { return size_; }
    OxDbObjectId idAt(std::size_t index) const;
    // The other way round, for an id of any drawing that is open.
    static std::size_t placeOf(OxDbObjectId id) { return pageOf(id)->first + id.value() % placesInPage; }

    // Destroys all objects, the newest first.
    void destroyObjects();

private:
    static constexpr std::uint64_t placesInPage = 256;

    struct Page {
        OxDbDatabase* database;
        std::uint64_t number;
        std::size_t first;  // its place among the drawing's objects
        std::uint64_t used = 0;
        std::array<Slot, placesInPage> slots{};
    };

    static Page* pageOf(OxDbObjectId id) {
        const std::uint64_t number = id.value() / placesInPage;
        Page* page = number < pageCount ? allPages[number] : nullptr;
        return page && id.value() % placesInPage < page->used ? page : nullptr;
    }
    static OxDbObject* loaded(OxDbObjectId id);
    static void enter(OxDbObjectId id, OxDbObject* object);
    static Page* newPage(OxDbDatabase* database, std::size_t first);

    // Of all drawings, by number; null for number 0 and where the drawing is gone.
    static Page** allPages;
    static std::uint64_t pageCount;

    OxDbDatabase* const database_;
    ObjectLoader* loader_ = nullptr;
    std::vector<Page*> pages_;
    std::vector<std::uint64_t> firstHandles_;  // of each page, side by side for searching
    std::size_t size_ = 0;
    std::uint64_t nextHandle_ = 1;
    std::vector<OxDbObjectId> changed_;
    std::uint64_t list_ = 1;
    bool isWatched_ = false;
};
