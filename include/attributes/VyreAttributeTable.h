#pragma once

#include <string>
#include <unordered_map>

#include "attributes/VyreAttributeTableBase.h"

// The values of one attribute, as the map that they are and as a bin.
//
// K is std::int32_t, double, std::u16string or VyreAtom. V is the type of the attribute's values: a number, bool,
// VyreAtom, CString, an object id of any kind, a point or a vector; VyreAttribute for all others. The class's name in
// drawings stands for both.
//
// A bin that reads an attribute of another kind than V's leaves it as it is; one that stores it stores a zero.
template <class K, class V>
class VyreAttributeTable final : public std::unordered_map<K, V>, public VyreAttributeTableBase {
    VYRE_DECLARE_CLASS(VyreAttributeTable);

    // Whether there is an entry. With values of type VyreAttribute: whether the key is of type K.
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    // False for a key that is no K.
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    std::uint32_t numEntries() const override { return static_cast<std::uint32_t>(this->size()); }

    // Of two equal keys the first stays. After a failure the entries read so far stay.
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int& version) override;
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int& version) const override;
};

// A table of integers; null for the kinds of keys that make none.
inline std::unique_ptr<VyreAttributeTableBase> createIntAttributeTable(const VyreAttributeTableKey& key) {
    return VyreAttributeTableBase::create(VyreAttribute::kINT, key);
}
