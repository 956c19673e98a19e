#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <vector>

#include "runtime/OxDbObjectId.h"

// Reads single objects while a drawing file is being read, because other objects may need them before their turn.
class ObjectLoader {
public:
    virtual ~ObjectLoader() = default;
    // Reads the object and stores it under its id. After a failure, the id still has no object.
    virtual void load(OxDbObjectId id) = 0;
    virtual OxRxClass* classOf(OxDbObjectId id) const = 0;
};

// The objects of one drawing, by id and by handle.
//
// The value of an id consists of a page number and an index in that page, so that an object is found by two array
// accesses without hashing. Each page belongs to one drawing, and its number is never used again: the ids of a closed
// drawing lead to null. New ids and handles are always higher than the existing ones, so within a drawing both are in
// order of creation.
class ObjectStore {
public:
    struct Slot {
        OxDbObject* object = nullptr;  // null if its creation was undone or it hasn't been read yet
        std::uint64_t handle = 0;
    };

    explicit ObjectStore(OxDbDatabase* database) : database_(database) {}
    ~ObjectStore();
    ObjectStore(const ObjectStore&) = delete;
    ObjectStore& operator=(const ObjectStore&) = delete;

    // Returns the slot of an id of any drawing, or null.
    static Slot* slotOf(OxDbObjectId id) {
        Page* page = pageOf(id);
        return page ? &page->slots[id.value() % placesInPage] : nullptr;
    }
    static OxDbDatabase* databaseOf(OxDbObjectId id) {
        const Page* page = pageOf(id);
        return page ? page->database : nullptr;
    }
    // Returns the object with the id, or null. Reads the object first if its file is being read and it hasn't been read
    // yet.
    static OxDbObject* objectOf(OxDbObjectId id) {
        const Slot* slot = slotOf(id);
        return slot && !slot->object ? loaded(id) : slot ? slot->object : nullptr;
    }

    // Adds an object with a new id and the next free handle.
    OxDbObjectId add(OxDbObject* object);
    // Replaces the object that the id leads to; null removes it. Also sets the id that the object itself returns. Never
    // fails.
    void put(OxDbObjectId id, OxDbObject* object);
    // Returns null if there is no object with the handle.
    OxDbObjectId find(OxDbHandle handle) const;

    // --- for code that remembers objects by their ids ---
    // A position in the list of changed ids. An id has changed if its object was replaced, removed or restored.
    struct Moment {
        std::uint64_t list = 0;
        std::size_t place = 0;
    };
    // Calls `call` for each id that has changed since the moment, and then sets `moment` to the present. Returns false
    // if older changes are no longer known. The caller must then examine all objects again.
    template <class Call>
    bool changedSince(Moment& moment, Call&& call) {
        isWatched_ = true;
        for (; moment.list == list_ && moment.place < changed_.size(); ++moment.place)
            call(OxDbObjectId(changed_[moment.place]));
        const bool isKnown = moment.list == list_;
        moment = {list_, changed_.size()};
        return isKnown;
    }
    // Adds an id to the list of changed ids. Never fails: if memory runs out or the list gets longer than the drawing,
    // a new list begins.
    void noteChange(OxDbObjectId id);

    // --- reading a file ---
    // While a loader is set, objects that haven't been read yet are read on demand.
    void setLoader(ObjectLoader* loader) { loader_ = loader; }
    ObjectLoader* loader() const { return loader_; }
    // Returns a new id for an object that will be read later, or null unless the handle is higher than all existing
    // handles.
    OxDbObjectId reserve(OxDbHandle handle);
    // Stores an object that is about to be read under its id. Until `endReading`, it can be read and written as if it
    // were open for write, and nothing is recorded for undo. If the id already has an object, the caller must delete
    // it.
    void beginReading(OxDbObjectId id, OxDbObject* object);
    void endReading(OxDbObjectId id);

    std::uint64_t nextHandle() const { return nextHandle_; }
    void raiseNextHandle(std::uint64_t handle) { nextHandle_ = std::max(nextHandle_, handle); }

    // All ids in order of creation, which is also the order of their handles. Includes ids without an object. Objects
    // may be added during a loop over the indexes.
    std::size_t size() const { return size_; }
    OxDbObjectId idAt(std::size_t index) const;
    // Returns the index of an id. The id may belong to any open drawing.
    static std::size_t placeOf(OxDbObjectId id) { return pageOf(id)->first + id.value() % placesInPage; }

    // Destroys all objects, the newest first.
    void destroyObjects();

private:
    static constexpr std::uint64_t placesInPage = 256;

    struct Page {
        OxDbDatabase* database;
        std::uint64_t number;
        std::size_t first;  // index of the page's first id in the drawing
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

    // The pages of all drawings by number. Null for number 0 and for closed drawings.
    static Page** allPages;
    static std::uint64_t pageCount;

    OxDbDatabase* const database_;
    ObjectLoader* loader_ = nullptr;
    std::vector<Page*> pages_;
    std::vector<std::uint64_t> firstHandles_;  // first handle of each page; a separate array makes searches faster
    std::size_t size_ = 0;
    std::uint64_t nextHandle_ = 1;
    std::vector<OxDbObjectId> changed_;
    std::uint64_t list_ = 1;
    bool isWatched_ = false;
};
