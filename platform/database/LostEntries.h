#pragma once

#include <unordered_map>

#include "database/OxDbDatabase.h"
#include "database/OxDbObject.h"

// Where the erased objects of a dictionary or a node stood when something else took their names. Undo may bring back an
// object without its entry, since what is made on demand is never recorded.
//
// An object has an entry or is listed here, never both: every change of an entry is told.
template <class Entry>
class LostEntries {
public:
    bool contains(OxDbObjectId id) const { return entries_.contains(id); }

    // `next` takes the name of the present entry, if there is one. Null: that one just goes. `change` does it, or
    // throws. Only undo and redo take a name from a living object, which is settled when they are done.
    void replace(const Entry* present, OxDbObjectId next, auto&& change) {
        const OxDbObjectId former = present ? present->id : OxDbObjectId();
        const bool isLost = former != next && (!next.isNull() || former.isErased());
        if (isLost && former.isValid()) {  // its drawing may be closed by now
            former.database()->undoLog().settle(former);
            entries_[former] = *present;
        }
        try {
            change();
        } catch (...) {
            entries_.erase(former);  // it still has its entry
            throw;
        }
        entries_.erase(next);
    }

    // Whether the present entry outlasts the undo of a change that had put `entered` there: it was made on demand, and
    // only gives way to an object that comes back.
    static bool stays(const Entry* present, OxDbObjectId entered, OxDbObjectId next) {
        return present && present->id != entered && next.isNull();
    }

    // See OxDbObject::settle. `find`: what stands under an entry's name now. `put` enters it again.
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
