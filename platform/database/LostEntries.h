#pragma once

#include <unordered_map>

#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"

// Remembers the entries that erased objects had in a dictionary or a settings node, after other objects have taken
// their names.
//
// An object that is created on demand isn't recorded for undo, even if it takes the name of an erased object. So undo
// can restore the erased object, but not its entry. The owner then uses the data kept here to add the entry again.
//
// An object either has an entry or is listed here, never both. To ensure this, an owner must make every change of an
// entry through `replace`.
template <class Entry>
class LostEntries {
public:
    bool contains(OxDbObjectId id) const { return entries_.contains(id); }

    // Calls `change`, which gives a name to the object `next`, or removes the name's entry if `next` is null. `present`
    // is the name's entry before the change, or null. If `change` throws, it must leave that entry unchanged.
    //
    // Undo and redo may take a name from an object that isn't erased. Then two objects claim the same name, until
    // `OxDbObject::restoreEntryOf` decides between them at the end of the replay.
    void replace(const Entry* present, OxDbObjectId next, auto&& change) {
        const OxDbObjectId former = present ? present->id : OxDbObjectId();
        const bool isLost = former != next && (!next.isNull() || former.isErased());
        if (isLost && former.isValid()) {  // false if the object's drawing has been closed
            former.database()->undoLog().noteLostEntry(former);
            entries_[former] = *present;
        }
        try {
            change();
        } catch (...) {
            entries_.erase(former);  // the object still has its entry
            throw;
        }
        entries_.erase(next);
    }

    // Returns true if undo must leave the present entry of a name unchanged. `entered` is the object that got the name
    // in the undone change, and `next` is the object that had the name before, or null. If the name now belongs to an
    // object other than `entered`, that object was created on demand. It loses the name only if `next` needs it.
    static bool mustBeKept(const Entry* present, OxDbObjectId entered, OxDbObjectId next) {
        return present && present->id != entered && next.isNull();
    }

    // Implements `OxDbObject::restoreEntryOf` for an owner. `find` returns the present entry with the same name as the
    // lost entry, or null. `put` adds the lost entry again.
    bool restore(OxDbObjectId owned, bool hasReturned, auto&& find, auto&& put) {
        const auto lost = entries_.find(owned);
        if (lost == entries_.end()) return true;
        const Entry entry = lost->second;
        const Entry* const present = find(entry);
        if (!hasReturned && present && !present->id.isErased()) return false;
        put(entry);
        return true;
    }

private:
    std::unordered_map<OxDbObjectId, Entry> entries_;
};
