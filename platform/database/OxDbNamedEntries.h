#pragma once

#include <iterator>

#include "database/LostEntries.h"
#include "database/OrderedNames.h"
#include "database/OxDbObject.h"

// Makes `owner`, which must be open for write, the owner of an object. Adds the object to the drawing if it is in none.
// After a failure, nothing has changed.
Quarn::ErrorStatus adopt(OxDbObject& owner, OxDbObject* object, OxDbObjectId& id);
// Reverses `adopt`, if the owner couldn't add the object to its list.
void disown(OxDbObject& object, OxDbObjectId formerOwner, bool wasAdded);

// An object that owns others by name: the common part of dictionaries and symbol tables.
//
// Entries are in the order in which they were added. If an object is erased, its entry counts as missing, but keeps its
// position until the object is restored. If another object takes the name in the meantime, the erased object can only
// be restored by undo; `erase(false)` returns `eDuplicateKey`. An object has only one name: if it is added somewhere
// else, its former entry is removed.
//
// Every change of an entry has a separate undo record. So adding an object takes the same time whether there are 10
// entries or 100,000.
class OxDbNamedEntries : public OxDbObject {
public:
    OXRX_DECLARE_MEMBERS(OxDbNamedEntries);

    using Entry = OrderedNames::Entry;

    // The entries, for range-based loops. Entries may be added and removed during a loop.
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
    bool restoreEntryOf(OxDbObject& owned, bool hasReturned) override;

    // Reserves memory for additional entries.
    void reserve(std::size_t count) { names_.reserve(count); }
    // Returns whether the object is erased and another object has taken its name.
    static bool hasLostItsName(const OxDbObject& object);
    // Removes the entry of an object from its former owner, if that owner is a dictionary or table.
    static void removeFromOwner(OxDbObjectId owner, OxDbObjectId id);

protected:
    // Makes several changes of entries, either all or none: memory may run out between them.
    void together(auto&& changes) { database() ? database()->undoLog().applyTogetherInPiece(changes) : changes(); }

    Entries entriesInOrder(bool skipErased) const;
    // Return an entry whose object isn't erased, or null.
    const Entry* liveEntry(std::u16string_view name) const;
    const Entry* liveEntry(OxDbObjectId id) const;

    // Makes this the owner of the object, and adds an entry at the end.
    Quarn::ErrorStatus addAsOwner(const CString& name, OxDbObject* object, OxDbObjectId& id);
    // Changes the name of an entry, which keeps its position. Fails with `eKeyNotFound` if there is no such entry, and
    // with `eDuplicateKey` if the new name is already in use.
    Quarn::ErrorStatus renameEntry(const CString& from, const CString& to);
    // Adds an entry, and records this for undo. If another object has the name, it loses its entry. A null id removes
    // the entry. Number 0 stands for the end.
    void putEntry(const CString& name, OxDbObjectId id, std::uint64_t number = 0);

private:
    void replaceEntry(const Entry* present, const CString& name, OxDbObjectId id, std::uint64_t number);
    template <class Fields>
    Quarn::ErrorStatus readOrWriteEntry(Fields& record, Entry& entry) const;

    OrderedNames names_;
    LostEntries<Entry> lost_;
};

// Does the same as `adopt` above, and then calls `enter`, which must add the id to the owner's list.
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
                    OxDbNamedEntries::removeFromOwner(formerOwner, id);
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
