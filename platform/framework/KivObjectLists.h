#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"

// The objects of the class and of classes derived from it, in the whole drawing, without proxies and what is erased or
// below an erased owner. Always in the order of making: callers take the first match. No object is opened.
std::vector<OxDbObjectId> kivObjectsOfClass(const OxDbDatabase* drawing, const OxRxClass* oxClass);

// A named object's name: a symbol record's own, else its key in the dictionary that owns it, else empty.
CString kivObjectName(OxDbObjectId id);

// Names and ids of `kivObjectsOfClass`, side by side; no drawing means the working one. The flag changes nothing.
Quarn::ErrorStatus kivNamedObjects(const OxRxClass* oxClass, std::vector<CString>& names,
                                   std::vector<OxDbObjectId>& ids, bool flag = false,
                                   const OxDbDatabase* drawing = nullptr);

// Names with their objects, for choice lists. Order, repeated names and leading blanks are kept: lists of styles show
// their levels by blanks.
class KivStrObjIdList {
public:
    explicit KivStrObjIdList(int = 0) {}
    virtual ~KivStrObjIdList() = default;
    KivStrObjIdList(const KivStrObjIdList&) = default;
    KivStrObjIdList& operator=(const KivStrObjIdList&) = default;

    void add(const CString& name, const OxDbObjectId* id) { entries_.push_back({name, id ? *id : OxDbObjectId()}); }
    int count() const { return static_cast<int>(entries_.size()); }
    // False for a bad index.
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
