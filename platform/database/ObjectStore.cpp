/*
 * Gives each object of a drawing a slot and finds slots by id, handle or index. Slots lie in
 * pages, and an id is the page's number times `placesInPage` plus the place in the page. Page
 * numbers index one table shared by all drawings. `reserve` fills pages one after the other with
 * rising handles; `find` and `idAt` depend on this.
 */
#include "database/ObjectStore.h"

#include "database/ObjectAccess.h"
#include "database/OxDbDatabase.h"
#include "runtime/MakeRoom.h"

ObjectStore::Page** ObjectStore::allPages = nullptr;
std::uint64_t ObjectStore::pageCount = 0;

ObjectStore::~ObjectStore() {
    // Objects go first, while their ids still lead to slots, because destructors may access other
    // objects.
    destroyObjects();
    for (Page* page : pages_) {
        allPages[page->number] = nullptr;
        delete page;
    }
}

ObjectStore::Page* ObjectStore::newPage(OxDbDatabase* database, std::size_t first) {
    // Never deleted, because ids may be used until the process ends.
    static std::vector<Page*>& pages = *new std::vector<Page*>{nullptr};
    pages.emplace_back();
    // Adding an entry may have moved the array, so the shared pointer is renewed at once, before
    // the allocation below can throw.
    allPages = pages.data();
    Page* page = nullptr;
    try {
        // The table starts with a null entry, so the first page gets number 1.
        page = pages.back() = new Page{database, pages.size() - 1, first};
    } catch (...) {
        pages.pop_back();
        throw;
    }
    pageCount = pages.size();
    return page;
}

OxDbObject* ObjectStore::loaded(OxDbObjectId id) {
    if (ObjectLoader* loader = databaseOf(id)->objects().loader_) loader->load(id);
    return slotOf(id)->object;
}

OxDbObjectId ObjectStore::add(OxDbObject* object) {
    const OxDbObjectId id = reserve(OxDbHandle(nextHandle_));
    enter(id, object);
    return id;
}

void ObjectStore::put(OxDbObjectId id, OxDbObject* object) {
    enter(id, object);
    noteChange(id);
}

void ObjectStore::noteChange(OxDbObjectId id) {
    if (!isWatched_) return;
    try {
        // The list may hold one id more than the store has places. With three places, four changes
        // are noted; the fifth clears the list and raises `list_`, as does a lack of memory.
        if (changed_.size() <= size_) return changed_.push_back(id);
    } catch (const std::bad_alloc&) {
    }
    changed_.clear();
    ++list_;
}

void ObjectStore::enter(OxDbObjectId id, OxDbObject* object) {
    slotOf(id)->object = object;
    if (object) ObjectAccess::id(*object) = id;
}

OxDbObjectId ObjectStore::reserve(OxDbHandle handle) {
    // Handles must rise strictly, because `find` searches them in order. A refused handle gives a
    // null id.
    if (handle.value() < nextHandle_) return {};
    if (pages_.empty() || pages_.back()->used == placesInPage) {
        // Done before `pages_` grows, so that `pages_` and `firstHandles_` keep the same length if
        // memory runs out.
        makeRoomFor(firstHandles_);
        pages_.emplace_back();
        try {
            pages_.back() = newPage(database_, size_);
        } catch (...) {
            pages_.pop_back();
            throw;
        }
        firstHandles_.push_back(handle.value());
    }
    Page& page = *pages_.back();
    page.slots[page.used].handle = handle.value();
    nextHandle_ = handle.value() + 1;
    ++size_;
    return OxDbObjectId(page.number * placesInPage + page.used++);
}

OxDbObjectId ObjectStore::find(OxDbHandle handle) const {
    if (pages_.empty() || handle.value() < firstHandles_[0]) return {};
    // Handles usually have no gaps, so first try the page and the index that a handle would have then.
    std::size_t index = (handle.value() - firstHandles_[0]) / placesInPage;
    // Gaps can only make the guessed page too high, so comparing with its first handle is enough
    // to detect a wrong guess.
    if (index >= pages_.size() || firstHandles_[index] > handle.value())
        index = std::ranges::upper_bound(firstHandles_, handle.value()) - firstHandles_.begin() - 1;
    const Page& page = *pages_[index];
    std::uint64_t place = handle.value() - firstHandles_[index];
    // With handles 10, 11 and 15 in a page, 15 is first looked for at place 5, which is unused,
    // and then found at place 2 by the search. For 12 the search also ends at 15, so the result is
    // null.
    if (place >= page.used || page.slots[place].handle != handle.value()) {
        const auto end = page.slots.begin() + page.used;
        const auto at = std::ranges::lower_bound(page.slots.begin(), end, handle.value(), {}, &Slot::handle);
        if (at == end || at->handle != handle.value()) return {};
        place = at - page.slots.begin();
    }
    return OxDbObjectId(page.number * placesInPage + place);
}

void ObjectStore::beginReading(OxDbObjectId id, OxDbObject* object) {
    enter(id, object);
    noteChange(id);
    ObjectAccess::state(*object).beingRead = true;
}

void ObjectStore::endReading(OxDbObjectId id) {
    // The slot may have been emptied since `beginReading`.
    if (OxDbObject* object = slotOf(id)->object) ObjectAccess::state(*object).beingRead = false;
}

OxDbObjectId ObjectStore::idAt(std::size_t index) const {
    return OxDbObjectId(pages_[index / placesInPage]->number * placesInPage + index % placesInPage);
}

void ObjectStore::destroyObjects() {
    // A destructor may still access other objects, or even add new ones.
    for (std::size_t done = 0; done < size_;) {
        const std::size_t end = size_;
        // The slot is emptied before the destructor runs, so the dying object can't be reached
        // through it. If five objects are destroyed and their destructors add two, the next round
        // deletes those two.
        for (std::size_t index = end; index-- > done;) delete std::exchange(slotOf(idAt(index))->object, nullptr);
        done = end;
    }
}
