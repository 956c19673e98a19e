/*
 * Implements tables that are accessed through generic keys and attributes but store one C++ type
 * of key and one of value. A lookup first converts the key with `keyOf`, then moves the value with
 * `put` or `take`. Filing sends keys and values through `file`, which serves both directions so
 * that reading matches writing. The list of value types drives the names, the kinds, the factory
 * and the instantiations, so a new row reaches them all.
 */
#pragma once

// Implements the 64 classes of attribute tables. The classes for each type of key are instantiated in a separate source
// file, so that they are compiled in parallel.

#include <algorithm>
#include <compare>

#include "attributes/AttributeExpr.h"
#include "attributes/VyreAttributeTable.h"
#include "filers/FieldFiler.h"

// The types of values that a table with keys of type K can have. Each row contains the C++ type, its name in drawings,
// and the kind of attribute that has such values.
// clang-format off
#define TABLE_VALUES(entry, K)                                              \
    entry(K, std::int32_t, u"int", kINT)                                    \
    entry(K, double, u"double", kDOUBLE)                                    \
    entry(K, bool, u"bool", kBOOL)                                          \
    entry(K, std::int64_t, u"__int64", kINT64)                              \
    entry(K, VyreAtom, u"class VyreAtom", kATOM)                            \
    entry(K, CString, u"class KivRmCString", kSTRING)                       \
    entry(K, OxDbObjectId, u"class OxDbObjectId", kTRANSIENTID)             \
    entry(K, OxDbSoftPointerId, u"class OxDbSoftPointerId", kSOFTPOINTER)   \
    entry(K, OxDbHardPointerId, u"class OxDbHardPointerId", kHARDPOINTER)   \
    entry(K, OxDbSoftOwnershipId, u"class OxDbSoftOwnershipId", kSOFTOWNER) \
    entry(K, OxDbHardOwnershipId, u"class OxDbHardOwnershipId", kHARDOWNER) \
    entry(K, OxGePoint2d, u"class OxGePoint2d", k2DPOINT)                   \
    entry(K, OxGeVector2d, u"class OxGeVector2d", k2DVECTOR)                \
    entry(K, OxGePoint3d, u"class OxGePoint3d", k3DPOINT)                   \
    entry(K, OxGeVector3d, u"class OxGeVector3d", k3DVECTOR)                \
    entry(K, VyreAttribute, u"class VyreAttribute", kNONE)
// clang-format on

namespace TableTypes {

template <class T>
inline constexpr const char16_t* name = nullptr;
// Stays `kNONE` for types outside the list, which is also the kind listed for `VyreAttribute`.
template <class V>
inline constexpr VyreAttribute::Kind kindFor = VyreAttribute::kNONE;

#define DESCRIBE_VALUE(K, V, filedName, kind)             \
    template <>                                           \
    inline constexpr const char16_t* name<V> = filedName; \
    template <>                                           \
    inline constexpr VyreAttribute::Kind kindFor<V> = VyreAttribute::kind;
// The key argument is empty because names and kinds depend on the value type alone. The integer,
// double and atom rows also name the key types; only the string key needs its own entry below.
TABLE_VALUES(DESCRIBE_VALUE, )
#undef DESCRIBE_VALUE
template <>
inline constexpr const char16_t* name<std::u16string> =
    u"class std::basic_string<wchar_t,struct std::char_traits<wchar_t>,class std::allocator<wchar_t> >";

// --- keys: `keyOf` returns false if the key has another type ---

inline bool keyOf(const VyreAttributeTableKey& key, std::int32_t& number) {
    // The number is set even if the result is false, so callers must check the result before using
    // it.
    number = key.asInt();
    return key.kind() == key.kInt || key.kind() == key.kInt64;
}
inline bool keyOf(const VyreAttributeTableKey& key, double& number) {
    number = key.asDouble();
    return key.kind() == key.kDouble;
}
inline bool keyOf(const VyreAttributeTableKey& key, VyreAtom& atom) {
    return key.getAtom(atom);
}
inline bool keyOf(const VyreAttributeTableKey& key, std::u16string& text) {
    // A null text must be refused here, because a `std::u16string` can't be assigned from a null
    // pointer.
    if (key.kind() != key.kText || !key.asText()) return false;
    text = key.asText();
    return true;
}

// The order in which entries are written to drawings.
template <class K>
bool isBefore(const K& a, const K& b) {
    return a < b;
}
inline bool isBefore(double a, double b) {
    // Sorting requires a consistent order, which a NaN key would break with plain `<`.
    return std::is_lt(std::strong_order(a, b));  // also sorts NaN, for which `<` is always false
}
inline bool isBefore(VyreAtom a, VyreAtom b) {
    return a.id() < b.id();
}

// --- values: `put` copies a value from the table into an attribute, `take` copies it from an attribute ---

template <class V>
bool fits(const VyreAttribute& attribute) {
    return attribute.kind() == kindFor<V>;
}
template <>
inline bool fits<OxDbObjectId>(const VyreAttribute& attribute) {
    // A table of plain object ids works with whatever attribute `isObjectId` accepts, while the
    // tables of typed pointers and owners require their exact kind.
    return attribute.isObjectId();
}
template <>
inline bool fits<std::int32_t>(const VyreAttribute& attribute) {
    // Goes by the attribute's id instead of its kind, so integer tables aren't limited to `kINT`.
    // `makeAttributeTable` relies on such a table for `kENUM` too.
    return VyreAttribute::startsWithInt(attribute.id());
}

template <class V>
void put(const V& value, VyreAttribute& attribute) {
    // If the kind doesn't fit, the attribute keeps its old value.
    if (fits<V>(attribute)) attribute.setValue<V>(value);
}
inline void put(bool value, VyreAttribute& attribute) {
    if (fits<bool>(attribute))
        attribute.setValue<VyreAttribute::Truth>(value ? VyreAttribute::kTrue : VyreAttribute::kFalse);
}
inline void put(const CString& value, VyreAttribute& attribute) {
    attribute.setString(value);  // does nothing if the attribute holds no text
}
inline void put(const VyreAttribute& value, VyreAttribute& attribute) {
    // Needs no check of the kind, since a table of attributes may hold a different kind under each
    // key.
    attribute = value;
}

template <class V>
void take(const VyreAttribute& attribute, V& value) {
    // Unlike `put`, a mismatch overwrites the target with a default value. Storing a string
    // attribute over the 7 in a table of `std::int64_t` leaves 0 there.
    value = fits<V>(attribute) ? attribute.value<V>() : V();
}
inline void take(const VyreAttribute& attribute, bool& value) {
    value = fits<bool>(attribute) && attribute.value<VyreAttribute::Truth>();
}
inline void take(const VyreAttribute& attribute, double& value) {
    // The zero remains for other kinds and for a null expression. An expression is stored as its
    // result, so the table doesn't keep the formula.
    value = 0;
    if (attribute.kind() == VyreAttribute::kDOUBLE) value = attribute.value<double>();
    if (attribute.kind() != VyreAttribute::kEXPRESSION) return;
    const auto* const expression = attribute.value<VyreAttribute::Expr*>();
    if (expression) expression->getResult(value);
}
inline void take(const VyreAttribute& attribute, CString& value) {
    // Emptied first so that the previous text can't survive if `getString` writes nothing.
    value.Empty();
    attribute.getString(value);  // for an atom, this is its name
}
inline void take(const VyreAttribute& attribute, VyreAttribute& value) {
    value = attribute;
}

// --- filing: `file` reads or writes a key or a value, depending on `Fields` ---

template <class Fields, class T>
void file(Fields record, T& field, int version) {
    using Type = std::remove_const_t<T>;
    // The early return below applies to both directions, so other records contain just the key,
    // and `dwgIn` leaves the value at its default.
    if constexpr (std::is_same_v<Type, OxDbObjectId>) {
        // An `OxDbObjectId` is only valid in the current session, so only undo records contain it.
        if (record.filer->filerType() != OxDbDwgFiler::kUndoFiler) return;
        OxDbSoftPointerId pointer = field;
        record.value(pointer);
        // Must be `if constexpr`: when writing, `T` is const and the assignment wouldn't compile.
        if constexpr (Fields::reading) field = pointer;
    } else if constexpr (std::is_same_v<Type, std::int64_t>) {
        record.bytes(field);
    } else if constexpr (std::is_same_v<Type, VyreAtom> || std::is_same_v<Type, VyreAttribute>) {
        if constexpr (Fields::reading)
            field.dwgIn(record.filer, version);
        else
            field.dwgOut(record.filer, version);
    } else if constexpr (std::is_same_v<Type, std::u16string>) {
        // Text keys are filed through a `CString`, so they have the same form in a record as
        // `CString` values.
        CString text = field;
        record.value(text);
        if constexpr (Fields::reading) field = text.View();
    } else {
        record.value(field);
    }
}

}  // namespace TableTypes

// --- classes ---

// The names of a table's class in drawings. They are spelled as another compiler once wrote them, because existing
// drawings contain this spelling.
struct AttributeTableNames {
    AttributeTableNames(const char16_t* keyName, const char16_t* valueName);
    CString name, dxfName;
};

// `AttributeTableNames` must stay the first base: bases are constructed in this order, so the
// names exist before the constructor of `VyreRuntimeClass` runs.
class AttributeTableClass : private AttributeTableNames, public VyreRuntimeClass {
public:
    // The tag argument lets the compiler deduce `K` and `V`, which can't be given explicitly to a
    // constructor.
    template <class K, class V>
    AttributeTableClass(std::type_identity<VyreAttributeTable<K, V>>)
        : AttributeTableClass(TableTypes::name<K>, TableTypes::name<V>, typeid(VyreAttributeTable<K, V>),
                              VyreAttributeTable<K, V>::rxInit, VyreAttributeTable<K, V>::desc,
                              oxrxCreate<VyreAttributeTable<K, V>>) {}

private:
    AttributeTableClass(const char16_t* keyName, const char16_t* valueName, std::type_index type,
                        OxRxClass* (*rxInit)(), OxRxClass* (*desc)(), OxRxCreator creator);
};
// One object per table type, shared by `rxInit`, which makes the class, and `desc`, which looks it
// up.
template <class Table>
AttributeTableClass tableClass{std::type_identity<Table>()};

template <class K, class V>
OxRxClass* VyreAttributeTable<K, V>::rxInit() {
    return tableClass<VyreAttributeTable>.make();
}
template <class K, class V>
OxRxClass* VyreAttributeTable<K, V>::desc() {
    return tableClass<VyreAttributeTable>.find();
}
template <class K, class V>
OxRxClass* VyreAttributeTable<K, V>::isA() const {
    return desc();
}

template <class K, class V>
bool VyreAttributeTable<K, V>::getAttribute(VyreAttribute& attribute, const Key& key) const {
    K k{};
    if (!TableTypes::keyOf(key, k)) return false;
    const auto found = this->find(k);
    if (found == this->end()) return false;
    // The result tells whether the key was found, even if `put` leaves the attribute alone because
    // its kind doesn't fit.
    TableTypes::put(found->second, attribute);
    return true;
}

template <class K, class V>
bool VyreAttributeTable<K, V>::setAttribute(const VyreAttribute& attribute, const Key& key) {
    K k{};
    if (!TableTypes::keyOf(key, k)) return false;
    // Adds a default entry for a new key or finds the existing one, then overwrites it in place,
    // so a repeated key replaces its value.
    TableTypes::take(attribute, this->try_emplace(std::move(k)).first->second);
    return true;
}

template <class K, class V>
Quarn::ErrorStatus VyreAttributeTable<K, V>::dwgOut(OxDbDwgFiler* filer, const int& version) const {
    // `dwgIn` relies on this layout: the count, then each key directly followed by its value.
    filer->writeUInt32(numEntries());
    // Sorting pointers avoids copying keys and values and leaves the table unchanged.
    std::vector<const std::pair<const K, V>*> sorted;
    for (const auto& entry : *this) sorted.push_back(&entry);
    std::ranges::sort(sorted, [](auto* a, auto* b) { return TableTypes::isBefore(a->first, b->first); });
    for (const auto* const entry : sorted) {
        TableTypes::file(FieldWriter(filer), entry->first, version);
        TableTypes::file(FieldWriter(filer), entry->second, version);
    }
    return filer->filerStatus();
}

template <class K, class V>
Quarn::ErrorStatus VyreAttributeTable<K, V>::dwgIn(OxDbDwgFiler* filer, const int& version) {
    // The old entries are gone even if reading fails later.
    this->clear();
    std::uint32_t count = 0;
    filer->readUInt32(count);
    for (; count; --count) {
        K key{};
        V value{};
        TableTypes::file(FieldReader(filer), key, version);
        TableTypes::file(FieldReader(filer), value, version);
        // Checked before the insertion so that a partly read entry is dropped. If the second of
        // three entries fails, the table keeps the first and the error is returned.
        if (filer->filerStatus()) break;
        // The first of two equal keys wins: after 5 with value 1, an entry 5 with value 2 is read
        // but ignored.
        if (const auto [entry, isNew] = this->try_emplace(std::move(key)); isNew) entry->second = std::move(value);
    }
    return filer->filerStatus();
}

// Creates an empty table for attributes of the given kind.
template <class K>
std::unique_ptr<VyreAttributeTableBase> makeAttributeTable(VyreAttribute::Kind valueKind) {
    // Kinds outside the list fall back to `kNONE`, whose row creates a table of whole attributes.
    // That row is in the list, so the recursion ends after one step.
    switch (valueKind) {
#define MAKE_TABLE(K, V, name, kind) \
    case VyreAttribute::kind:        \
        return std::make_unique<VyreAttributeTable<K, V>>();
        TABLE_VALUES(MAKE_TABLE, K)
#undef MAKE_TABLE
        case VyreAttribute::kENUM:
            return makeAttributeTable<K>(VyreAttribute::kINT);
        default:
            return makeAttributeTable<K>(VyreAttribute::kNONE);
    }
}

#define TABLE_CLASS(K, V, name, kind) template class VyreAttributeTable<K, V>;
// Expand this once per key type in the whole program, because a second explicit instantiation of
// the same template would break the one-definition rule. The semicolon after the last line comes
// from the place of use.
#define MAKE_TABLES_WITH_KEYS(K) \
    TABLE_VALUES(TABLE_CLASS, K) \
    template std::unique_ptr<VyreAttributeTableBase> makeAttributeTable<K>(VyreAttribute::Kind)
