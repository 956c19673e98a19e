#pragma once

#include "Utils/VyreIntegerListT.h"
#include "runtime/ErrorStatus.h"

class OxDbDwgFiler;

// A list of 32-bit numbers, such as attribute ids or atoms. It is filed as a count followed by the values.
class KivULongList : public VyreIntegerListT<std::uint32_t> {
public:
    using VyreIntegerListT::operator=;
    using VyreIntegerListT::operator==;

    KivULongList() = default;
    KivULongList(std::initializer_list<std::uint32_t> values) { assign(values); }
    KivULongList(const KivULongList&) = default;

    virtual KivULongList& operator=(const KivULongList& other);
    virtual int operator==(const KivULongList& other) const { return VyreIntegerListT::operator==(other); }
    bool operator!=(const KivULongList& other) const { return !(*this == other); }
    // Adds the values without calling `add_tail`. So even if a subclass rejects some values, all values from the file
    // are added.
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;
};

// A list of object ids or other numbers as wide as a pointer.
class KivULongPtrList : public VyreIntegerListT<std::uint64_t> {
public:
    using VyreIntegerListT::operator=;
    using VyreIntegerListT::operator==;

    KivULongPtrList() = default;
    KivULongPtrList(const KivULongPtrList&) = default;

    virtual KivULongPtrList& operator=(const KivULongPtrList& other);
    virtual int operator==(const KivULongPtrList& other) const { return VyreIntegerListT::operator==(other); }
    bool operator!=(const KivULongPtrList& other) const { return !(*this == other); }
};

// Creates an empty list, which the caller owns.
void newKivULongList(KivULongList*& list);
