#pragma once

#include <iterator>

#include "database/LostEntries.h"
#include "database/OrderedNames.h"
#include "database/OxDbObject.h"

// Makes `owner`, which is open for write, the owner of an object, and adds that to the drawing unless it is there.
// Whatever fails, nothing has changed.
Quarn::ErrorStatus adopt(OxDbObject& owner, OxDbObject* object, OxDbObjectId& id);
// Takes that back when the owner has no room for the object.
void disown(OxDbObject& object, OxDbObjectId formerOwner, bool wasAdded);

// What dictionaries and symbol tables share: an object that owns others by name.
//
// Entries stand in the order of entering. One whose object is erased counts as absent, but keeps its place until the
// object comes back or something else takes the name: then the object can't come back (`eDuplicateKey`), but by undo.
// An object has one name: one that is entered elsewhere leaves its former place. Every change is recorded by itself, so
// that entering the next of 100,000 objects costs as much as the first.
class OxDbNamedEntries : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbNamedEntries);

    using Entry = OrderedNames::Entry;

    // A range over the entries. Safe while entries are added or removed.
    class Entries {
    public:
        class Iterator {
        public:
            Iterator(const OrderedNames& names, bool skipErased) : names_(&names), skipErased_(skipErased) { ++*this; }
            const Entry& operator*() const { return entry_; }
            const Entry* operator->() const { return &entry_; }
            Iterator& operator++();
            bool operator==(std::default_sentinel_t) const { return entry_.id.isNull(); }

        private:
            const OrderedNames* names_;
            bool skipErased_;
            Entry entry_;
        };

        Entries(const OrderedNames& names, bool skipErased) : names_(names), skipErased_(skipErased) {}
        Iterator begin() const { return {names_, skipErased_}; }
        std::default_sentinel_t end() const { return {}; }

    private:
        const OrderedNames& names_;
        const bool skipErased_;
    };

    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override;
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override;
    Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override;
    bool settle(OxDbObject& owned, bool hasReturned) override;

    // Room for so many more entries.
    void reserve(std::size_t count) { names_.reserve(count); }
    // Whether something else has taken the name of an erased object.
    static bool hasNoPlaceFor(const OxDbObject& object);
    // Takes the entry of an object that goes elsewhere out of its former owner, if that has entries.
    static void leave(OxDbObjectId owner, OxDbObjectId id);

protected:
    // Changes of entries that are all made or none: memory may run out between them.
    void together(auto&& changes) { database() ? database()->undoLog().togetherInPiece(changes) : changes(); }

    Entries entriesInOrder(bool skipErased) const;
    // The entry of an object that isn't erased, or null.
    const Entry* liveEntry(std::u16string_view name) const;
    const Entry* liveEntry(OxDbObjectId id) const;

    // Adopts the object and enters it at the end.
    Quarn::ErrorStatus own(const CString& name, OxDbObject* object, OxDbObjectId& id);
    // The entry keeps its place. `eKeyNotFound` without one, `eDuplicateKey` when the new name is taken.
    Quarn::ErrorStatus renameEntry(const CString& from, const CString& to);
    // Recorded for undo. A null id takes the entry out; number 0 is the end. Who had the name loses it.
    void putEntry(const CString& name, OxDbObjectId id, std::uint64_t number = 0);

private:
    void replaceEntry(const Entry* present, const CString& name, OxDbObjectId id, std::uint64_t number);
    template <class Fields>
    Quarn::ErrorStatus fileEntry(Fields& record, Entry& entry) const;

    OrderedNames names_;
    LostEntries<Entry> lost_;
};

// `enter` puts the id into the owner's list.
template <class Enter>
Quarn::ErrorStatus adopt(OxDbObject& owner, OxDbObject* object, OxDbObjectId& id, Enter&& enter) {
    const OxDbObjectId formerOwner = object ? object->ownerId() : OxDbObjectId();
    const bool isNew = object && !object->database();
    const auto status = adopt(owner, object, id);
    if (!status) {
        try {
            if (isNew)
                enter();
            else
                owner.database()->undoLog().together([&] {
                    OxDbNamedEntries::leave(formerOwner, id);
                    enter();
                });
        } catch (...) {
            disown(*object, formerOwner, isNew);
            id.setNull();
            throw;
        }
    }
    return status;
}
