#pragma once

#include "database/OxDbNamedEntries.h"

// Objects by name. Names are case-sensitive. Entries are in the order in which they were added, and the dictionary owns
// their objects by hard ownership.
class OxDbDictionary : public OxDbNamedEntries {
public:
    OXRX_DECLARE_MEMBERS(OxDbDictionary);

    std::size_t numEntries() const;
    // Fails with `eKeyNotFound` if there is no such entry.
    Quarn::ErrorStatus getAt(const char16_t* name, OxDbObjectId& id) const;
    // Returns the object to use if a name isn't found: the one of the first entry.
    OxDbObjectId defaultId() const;
    // If the object has no entry, sets `name` to an empty string and returns `eKeyNotFound`.
    Quarn::ErrorStatus nameAt(OxDbObjectId id, CString& name) const;

    // Makes the dictionary the owner of the object, which remains open. If another object has the name, that object is
    // erased. If the object already had an entry, in this or another dictionary, that entry is removed. After a
    // failure, a new object still belongs to the caller.
    [[nodiscard]] Quarn::ErrorStatus setAt(const char16_t* name, OxDbObject* object, OxDbObjectId& id);
    // Remove the entry and clear the object's owner. The object isn't erased.
    Quarn::ErrorStatus remove(const char16_t* name);
    Quarn::ErrorStatus remove(const char16_t* name, OxDbObjectId& removed);
    Quarn::ErrorStatus remove(OxDbObjectId id);
    // Fails with `eDuplicateKey` if the new name is already in use.
    Quarn::ErrorStatus rename(const char16_t* oldName, const char16_t* newName) {
        return renameEntry(oldName, newName);
    }

    // Returns the entries for loops such as `for (const auto& [name, id, number] : dictionary->entries())`. Entries may
    // be added and removed during the loop.
    Entries entries() const { return entriesInOrder(true); }
};

// Returns the object that the dictionary contains under the name. Fails with `eKeyNotFound` if there is no such entry.
Quarn::ErrorStatus findEntry(OxDbObjectId dictionary, const char16_t* name, OxDbObjectId& id);

// Does the same, but creates a missing object. The dictionary is opened for write only in that case. `finish` is called
// with the new object, which is open and already in the dictionary. If `finish` throws, the object is removed again.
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
