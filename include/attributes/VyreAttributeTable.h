#pragma once

#include <string>
#include <unordered_map>

#include "attributes/VyreAttributeTableBase.h"

// The values of one attribute, each stored under a key. The table can be used as a standard map and as a bin.
//
// K, the type of the keys, is std::int32_t, double, std::u16string or VyreAtom. V, the type of the values, is a number,
// bool, VyreAtom, CString, an object id, a point or a geometric vector. For all other kinds of attributes, V is
// VyreAttribute. Drawings identify both types by the name of the table's class.
//
// `getAttribute` leaves an attribute unchanged if its kind doesn't match V. `setAttribute` stores 0 or an empty value
// in that case.
template <class K, class V>
class VyreAttributeTable final : public std::unordered_map<K, V>, public VyreAttributeTableBase {
    VYRE_DECLARE_CLASS(VyreAttributeTable);

    // Returns whether there is an entry for the key.
    bool getAttribute(VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) const override;
    // Returns false if the key isn't of type K.
    bool setAttribute(const VyreAttribute& attribute, const Key& key = vyreDefaultAttributeKey) override;
    std::uint32_t numEntries() const override { return static_cast<std::uint32_t>(this->size()); }

    // If two entries have the same key, the first one is kept. After a failure, the entries read so far are kept.
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, const int& version) override;
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, const int& version) const override;
};

// Creates an empty table of integers with keys of the same type as `key`. Returns null if tables can't have such keys.
inline std::unique_ptr<VyreAttributeTableBase> createIntAttributeTable(const VyreAttributeTableKey& key) {
    return VyreAttributeTableBase::create(VyreAttribute::kINT, key);
}
