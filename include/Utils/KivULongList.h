#pragma once

#include "Utils/VyreIntegerListT.h"
#include "runtime/ErrorStatus.h"

class OxDbDwgFiler;

// 32-bit codes: attribute ids, atom ids. Files itself as a count and the values.
class KivULongList : public VyreIntegerListT<std::uint32_t> {
public:
    using VyreIntegerListT::operator=;
    using VyreIntegerListT::operator==;

    KivULongList() = default;
    KivULongList(std::initializer_list<std::uint32_t> values) { assign(values); }
    KivULongList(const KivULongList&) = default;

    virtual KivULongList& operator=(const KivULongList& other);
    virtual int operator==(const KivULongList& other) const { return VyreIntegerListT::operator==(other); }
    // Appends directly, so a subclass's admission test doesn't apply to what was filed.
    virtual Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer);
    virtual Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;
};

// Object ids and other pointer-sized values.
class KivULongPtrList : public VyreIntegerListT<std::uint64_t> {
public:
    using VyreIntegerListT::operator=;
    using VyreIntegerListT::operator==;

    KivULongPtrList() = default;
    KivULongPtrList(const KivULongPtrList&) = default;

    virtual KivULongPtrList& operator=(const KivULongPtrList& other);
    virtual int operator==(const KivULongPtrList& other) const { return VyreIntegerListT::operator==(other); }
};

// The factory of list payloads: an empty list that the caller owns.
void newKivULongList(KivULongList*& list);
