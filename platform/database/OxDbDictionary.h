#pragma once

#include "database/OxDbNamedEntries.h"

// Objects by name. Names keep their case and compare exactly; entries stand in the order of entering and are owned
// hard.
class OxDbDictionary : public OxDbNamedEntries {
public:
    OXRX_DECLARE_MEMBERS(OxDbDictionary);

    std::size_t numEntries() const;
    // 0, or `eKeyNotFound` when there is no such entry.
    Quarn::ErrorStatus getAt(const char16_t* name, OxDbObjectId& id) const;
    // The entry that stands in where a name isn't found: the first one.
    OxDbObjectId defaultId() const;
    // Empty name and `eKeyNotFound` when the object has no entry.
    Quarn::ErrorStatus nameAt(OxDbObjectId id, CString& name) const;

    // The dictionary becomes the owner; the object stays open. An earlier object of that name is erased, and an object
    // that had an entry before, here or in another dictionary, leaves that one. After a failure a new object is still
    // the caller's.
    [[nodiscard]] Quarn::ErrorStatus setAt(const char16_t* name, OxDbObject* object, OxDbObjectId& id);
    // Takes the entry out and clears the object's owner; the object isn't erased.
    Quarn::ErrorStatus remove(const char16_t* name);
    Quarn::ErrorStatus remove(const char16_t* name, OxDbObjectId& removed);
    Quarn::ErrorStatus remove(OxDbObjectId id);
    // `eDuplicateKey` when the new name is taken.
    Quarn::ErrorStatus rename(const char16_t* oldName, const char16_t* newName) {
        return renameEntry(oldName, newName);
    }

    // `for (const auto& [name, id, number] : dictionary->entries())`, safe while entries come and go.
    Entries entries() const { return entriesInOrder(true); }
};

// The object of a dictionary's entry: `eKeyNotFound` without one.
Quarn::ErrorStatus findEntry(OxDbObjectId dictionary, const char16_t* name, OxDbObjectId& id);

// The same, but a missing one is made; only then is the dictionary opened for write. `finish` gets the new object in
// its place and open; what it throws leaves nothing of it behind.
template <class T, class Finish>
Quarn::ErrorStatus findOrMakeEntry(OxDbObjectId dictionary, const char16_t* name, OxDbObjectId& id, Finish&& finish) {
    if (const auto status = findEntry(dictionary, name, id); status != Quarn::eKeyNotFound) return status;
    const SmartObject<OxDbDictionary> entries(dictionary, OxDb::kForWrite);
    if (!entries) return entries.status();
    NewObject made(std::make_unique<T>());
    if (const auto status = entries->setAt(name, made.get(), id)) return status;
    finish(*made);
    return made.keep();
}
template <class T>
Quarn::ErrorStatus findOrMakeEntry(OxDbObjectId dictionary, const char16_t* name, OxDbObjectId& id) {
    return findOrMakeEntry<T>(dictionary, name, id, [](T&) {});
}
