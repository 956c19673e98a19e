#include "Utils/KivULongList.h"

#include "filers/OxDbDwgFiler.h"

KivULongList& KivULongList::operator=(const KivULongList& other) {
    VyreIntegerListT::operator=(other);
    return *this;
}

Quarn::ErrorStatus KivULongList::dwgInFields(OxDbDwgFiler* filer) {
    rem_all();
    std::uint32_t count = 0;
    filer->readUInt32(count);
    // Don't reserve memory for the count: in a damaged file, it may be far too large.
    for (std::uint32_t value = 0; count && filer->readUInt32(value) == Quarn::eOk; --count) push_back(value);
    return filer->filerStatus();
}

Quarn::ErrorStatus KivULongList::dwgOutFields(OxDbDwgFiler* filer) const {
    filer->writeUInt32(get_count());
    for (const std::uint32_t value : *this) filer->writeUInt32(value);
    return filer->filerStatus();
}

KivULongPtrList& KivULongPtrList::operator=(const KivULongPtrList& other) {
    VyreIntegerListT::operator=(other);
    return *this;
}

void newKivULongList(KivULongList*& list) {
    list = new KivULongList;
}
