#pragma once

#include <unordered_map>

#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"

// Entries that a dictionary or a settings node has removed because another object took the name of an erased object.
// Undo may restore the erased object, but not its entry, because objects that are created on demand aren't recorded for
// undo. The owner then uses the data kept here to add the entry again.
//
// An object either has an entry or is listed here, never both. For this, `replace` must be called for every change of
// an entry.
template <class Entry>
class LostEntries {
public:
    bool contains(OxDbObjectId id) const { return entries_.contains(id); }

    // Replaces an entry, or removes it if `next` is null. `present` is the existing entry with the name, or null;
    // `next` is the object that gets the name. `change` makes the change, or throws. Only undo and redo take a name
    // from an object that isn't erased. `OxDbObject::settle` resolves that conflict at the end of the replay.
    void replace(const Entry* present, OxDbObjectId next, auto&& change) {
        const OxDbObjectId former = present ? present->id : OxDbObjectId();
        const bool isLost = former != next && (!next.isNull() || former.isErased());
        if (isLost && former.isValid()) {  // false if the object's drawing has been closed
            former.database()->undoLog().settle(former);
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

    // Returns true if undo must leave the present entry unchanged. `entered` is the object that the undone change had
    // added, and `next` the one that undo would restore. If another object has the name now, it was created on demand,
    // and is replaced only by an object that is restored.
    static bool stays(const Entry* present, OxDbObjectId entered, OxDbObjectId next) {
        return present && present->id != entered && next.isNull();
    }

    // Does the work of `OxDbObject::settle`. `find` returns the entry that has the same name now, or null. `put` adds
    // the entry again.
    bool settle(OxDbObjectId owned, bool hasReturned, auto&& find, auto&& put) {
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
