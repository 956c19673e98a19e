#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

// Returns all objects of the class and of derived classes, in the order in which they were created. Callers rely on
// this order when they use the first match. Proxies are left out, and so are objects that are erased or have an erased
// owner. Doesn't open any object.
std::vector<OxDbObjectId> kivObjectsOfClass(const OxDbDatabase* drawing, const OxRxClass* oxClass);

// Returns the name of a symbol table record, or the key of any other object in the dictionary that owns it. Returns an
// empty string if there is no name.
CString kivObjectName(OxDbObjectId id);

// Returns the objects that `kivObjectsOfClass` finds, and their names in the same order. If `drawing` is null, the
// working drawing is used. `flag` has no effect.
Quarn::ErrorStatus kivNamedObjects(const OxRxClass* oxClass, std::vector<CString>& names,
                                   std::vector<OxDbObjectId>& ids, bool flag = false,
                                   const OxDbDatabase* drawing = nullptr);

// A list of names and their objects, from which users choose. Keeps the order, repeated names and leading spaces,
// because lists of styles are indented with spaces.
class KivStrObjIdList {
public:
    explicit KivStrObjIdList(int = 0) {}
    virtual ~KivStrObjIdList() = default;
    KivStrObjIdList(const KivStrObjIdList&) = default;
    KivStrObjIdList& operator=(const KivStrObjIdList&) = default;

    void add(const CString& name, const OxDbObjectId* id) { entries_.push_back({name, id ? *id : OxDbObjectId()}); }
    int count() const { return static_cast<int>(entries_.size()); }
    // Returns false if the index is out of range.
    bool get(int index, CString& name, OxDbObjectId& id) const {
        if (index < 0 || index >= count()) return false;
        name = entries_[index].name;
        id = entries_[index].id;
        return true;
    }

private:
    struct Entry {
        CString name;
        OxDbObjectId id;
    };
    std::vector<Entry> entries_;
};
