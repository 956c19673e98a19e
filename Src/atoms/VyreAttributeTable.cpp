/*
 * Implements tables that map keys of four types to values of sixteen types, with a runtime class
 * for each pair. `create` takes the key type from the key and the value type from the attribute
 * id. `getAttribute` and `setAttribute` convert the key with `keyOf` and move the value with `put`
 * and `take`, while `dwgOut` and `dwgIn` send keys and values through `file`. `TABLE_VALUES` feeds
 * the type names, the kinds, `makeTable` and the instantiations at the end, so they can't drift
 * apart.
 */
#include "atoms/VyreAttributeTable.h"

#include "Utils/ModuleText.h"
#include "attributes/AttributeExpr.h"
#include "filers/FieldFiler.h"

VYRE_DEFINE_CLASS(VyreAttributeTableBase, VyreSerializableRxObject)

namespace {

// The types of values under keys of type K: the name that each has in drawings, and the kind of attribute it is for.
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

template <class T>
constexpr const char16_t* typeName = nullptr;
template <class V>
constexpr VyreAttribute::Kind kindFor = VyreAttribute::kNONE;

#define DESCRIBE_VALUE(K, V, name, kind)          \
    template <>                                   \
    constexpr const char16_t* typeName<V> = name; \
    template <>                                   \
    constexpr VyreAttribute::Kind kindFor<V> = VyreAttribute::kind;
// The key argument is empty because only the value types are described here. The key types int,
// double and atom are among them, so just the text key needs a specialization of its own.
TABLE_VALUES(DESCRIBE_VALUE, )
template <>
constexpr const char16_t* typeName<std::u16string> =
    u"class std::basic_string<wchar_t,struct std::char_traits<wchar_t>,class std::allocator<wchar_t> >";

// --- keys: false for one of another type ---

bool keyOf(const VyreAttributeTableKey& key, std::int32_t& number) {
    // The number is set before the kind is checked, so it means nothing if the result is false.
    number = key.asInt();
    return key.kind() == key.kInt || key.kind() == key.kInt64;
}
bool keyOf(const VyreAttributeTableKey& key, double& number) {
    number = key.asDouble();
    return key.kind() == key.kDouble;
}
bool keyOf(const VyreAttributeTableKey& key, VyreAtom& atom) {
    return key.getAtom(atom);
}
bool keyOf(const VyreAttributeTableKey& key, std::u16string& text) {
    // A null text is refused because a string can't be assigned from a null pointer. An empty text
    // is a valid key.
    if (key.kind() != key.kText || !key.asText()) return false;
    text = key.asText();
    return true;
}

// --- values: `put` into an attribute, `take` out of one ---

template <class V>
bool fits(const VyreAttribute& attribute) {
    return attribute.kind() == kindFor<V>;
}
// Accepts every kind of object id, not just kTRANSIENTID, which is the only one that `kindFor`
// would give.
template <>
bool fits<OxDbObjectId>(const VyreAttribute& attribute) {
    return attribute.isObjectId();
}
// Enums need this in particular, because `makeTable` keeps them in an int table.
template <>
bool fits<std::int32_t>(const VyreAttribute& attribute) {
    switch (attribute.kind()) {
        case VyreAttribute::kINT:
        case VyreAttribute::kENUM:
        case VyreAttribute::kBOOL:
        case VyreAttribute::kATOM:
            return true;
        default:
            return attribute.isObjectId();
    }
}

template <class V>
void put(const V& value, VyreAttribute& attribute) {
    // An attribute of another kind stays as it is, and the caller isn't told.
    if (fits<V>(attribute)) attribute.setValue<V>(value);
}
// Attributes hold a `Truth` rather than a bool, so the value is converted. As an ordinary
// function, this is preferred to the template above for the same argument type.
void put(bool value, VyreAttribute& attribute) {
    if (fits<bool>(attribute))
        attribute.setValue<VyreAttribute::Truth>(value ? VyreAttribute::kTrue : VyreAttribute::kFalse);
}
void put(const CString& value, VyreAttribute& attribute) {
    attribute.setString(value);  // refuses other kinds
}
void put(const VyreAttribute& value, VyreAttribute& attribute) {
    attribute = value;
}

template <class V>
void take(const VyreAttribute& attribute, V& value) {
    // A value that doesn't fit is stored as the default of the table's type, such as 0 in an int
    // table that is given a double.
    value = fits<V>(attribute) ? attribute.value<V>() : V();
}
void take(const VyreAttribute& attribute, bool& value) {
    value = fits<bool>(attribute) && attribute.value<VyreAttribute::Truth>();
}
// An expression is evaluated now and only its result is stored, so the table doesn't follow later
// changes of the expression. A failed evaluation gives 0, whatever it may have left in `value`.
void take(const VyreAttribute& attribute, double& value) {
    value = 0;
    if (attribute.kind() == VyreAttribute::kDOUBLE) value = attribute.value<double>();
    if (attribute.kind() != VyreAttribute::kEXPRESSION) return;
    const auto* const expression = attribute.value<VyreAttribute::Expr*>();
    if (expression && !expression->getValue(value)) value = 0;
}
void take(const VyreAttribute& attribute, CString& value) {
    value.Empty();
    attribute.getString(value);  // also the name of an atom
}
void take(const VyreAttribute& attribute, VyreAttribute& value) {
    value = attribute;
}

// --- filing: one description of keys and values for both directions ---

template <class Fields, class T>
void file(Fields record, T& field, int version) {
    using Type = std::remove_const_t<T>;
    // Nothing is written or read for these, so after reading, the keys are back but their values
    // are default ids.
    if constexpr (std::is_same_v<Type, OxDbObjectId>) {
        // Holds only for this session.
    } else if constexpr (std::is_same_v<Type, std::int64_t>) {
        if constexpr (Fields::reading)
            record.filer->readBytes(&field, sizeof field);
        else
            record.filer->writeBytes(&field, sizeof field);
    } else if constexpr (std::is_same_v<Type, VyreAtom> || std::is_same_v<Type, VyreAttribute>) {
        // Keys and values are const when writing. The branch that isn't chosen is discarded at
        // compile time, so `dwgIn` needn't compile for a const field.
        if constexpr (Fields::reading)
            field.dwgIn(record.filer, version);
        else
            field.dwgOut(record.filer, version);
    } else if constexpr (std::is_same_v<Type, std::u16string>) {
        // The filer gets a CString copy of the text. When writing, the copy is dropped; when
        // reading, it must be assigned back.
        CString text = field;
        record.value(text);
        if constexpr (Fields::reading) field = text.View();
    } else {
        record.value(field);
    }
}

// --- classes ---

// Drawings know a table by the name that another compiler once gave its class.
struct TableNames {
    // For the key name int and the value name double, `dxfName` becomes CLASS
    // VYREATTRIBUTETABLE__INT,DOUBLE___INT_DOUBLE. Each angle bracket turns into two underscores,
    // while the space and the comma stay.
    TableNames(const char16_t* keyName, const char16_t* valueName) {
        name.Format(u"class VyreAttributeTable<%s,%s>", keyName, valueName);
        dxfName.Format(u"%s_%s_%s", name, keyName, valueName);
        dxfName.Replace(u"<", u"__");
        dxfName.Replace(u">", u"__");
        dxfName.MakeUpper();
    }
    CString name, dxfName;
};

template <class K, class V>
struct TableClass : private TableNames, public VyreRuntimeClass {
    using Table = VyreAttributeTable<K, V>;

    // `TableNames` must stay the first base: its strings have to exist before they are passed to
    // `VyreRuntimeClass`, and members would be constructed too late for that.
    TableClass()
        : TableNames(typeName<K>, typeName<V>),
          VyreRuntimeClass(name, u"VyreAttributeTableBase", typeid(Table), typeid(VyreAttributeTableBase),
                           Table::rxInit, Table::desc,
                           {.creator = oxrxCreate<Table>, .dxfName = dxfName, .application = vyreResourceModule},
                           &moduleInstanceHandle) {}
};
template <class K, class V>
TableClass<K, V> tableClass;

template <class K>
std::unique_ptr<VyreAttributeTableBase> makeTable(VyreAttribute::Kind valueKind) {
    // The calls to itself end after one step, because kINT and kNONE both have cases in the macro.
    // Kinds without a value type, such as kEXPRESSION, get a table that keeps whole attributes.
    switch (valueKind) {
#define MAKE_TABLE(K, V, name, kind) \
    case VyreAttribute::kind:        \
        return std::make_unique<VyreAttributeTable<K, V>>();
        TABLE_VALUES(MAKE_TABLE, K)
        case VyreAttribute::kENUM:
            return makeTable<K>(VyreAttribute::kINT);
        default:
            return makeTable<K>(VyreAttribute::kNONE);
    }
}

}  // namespace

// Returns null for the remaining kinds of keys, among them kInt64, although `keyOf` accepts such a
// key for an existing int table.
std::unique_ptr<VyreAttributeTableBase> VyreAttributeTableBase::create(std::uint32_t attributeId, const Key& key) {
    const VyreAttribute::Kind valueKind = VyreAttribute::kindOf(attributeId);
    switch (key.kind()) {
        case Key::kInt:
            return makeTable<std::int32_t>(valueKind);
        case Key::kDouble:
            return makeTable<double>(valueKind);
        case Key::kText:
            return makeTable<std::u16string>(valueKind);
        case Key::kAtom:
            return makeTable<VyreAtom>(valueKind);
        default:
            return nullptr;
    }
}

template <class K, class V>
OxRxClass* VyreAttributeTable<K, V>::rxInit() {
    return tableClass<K, V>.make();
}
template <class K, class V>
OxRxClass* VyreAttributeTable<K, V>::desc() {
    return tableClass<K, V>.find();
}
template <class K, class V>
OxRxClass* VyreAttributeTable<K, V>::isA() const {
    return desc();
}

template <class K, class V>
bool VyreAttributeTable<K, V>::getAttribute(VyreAttribute& attribute, const Key& key) const {
    K k{};
    if (!keyOf(key, k)) return false;
    const auto found = this->find(k);
    // For tables of whole attributes, a missing key counts as success and leaves `attribute`
    // unchanged. In other tables it is a failure.
    if (found == this->end()) return std::is_same_v<V, VyreAttribute>;
    put(found->second, attribute);
    return true;
}

template <class K, class V>
bool VyreAttributeTable<K, V>::setAttribute(const VyreAttribute& attribute, const Key& key) {
    K k{};
    if (!keyOf(key, k)) return false;
    // The index operator adds the key if it is missing, so an entry appears even if the attribute
    // doesn't fit and only a default value is stored.
    take(attribute, (*this)[k]);
    return true;
}

template <class K, class V>
Quarn::ErrorStatus VyreAttributeTable<K, V>::dwgOut(OxDbDwgFiler* filer, const int& version) const {
    // `dwgIn` relies on this layout: the number of entries, then each key directly followed by its
    // value.
    filer->writeUInt32(numEntries());
    for (const auto& [key, value] : *this) {
        file(FieldWriter(filer), key, version);
        file(FieldWriter(filer), value, version);
    }
    return filer->filerStatus();
}

template <class K, class V>
Quarn::ErrorStatus VyreAttributeTable<K, V>::dwgIn(OxDbDwgFiler* filer, const int& version) {
    this->clear();
    // Stays 0 if the number can't be read, so the loop is skipped and the table remains empty.
    std::uint32_t count = 0;
    filer->readUInt32(count);
    for (; count; --count) {
        K key{};
        V value{};
        file(FieldReader(filer), key, version);
        file(FieldReader(filer), value, version);
        // Checked before the entry is added, so that a partly read one is dropped. Entries read
        // earlier stay in the table, and a count that is too high ends here at the first failed
        // read.
        if (filer->filerStatus()) break;
        // If a key occurs twice, the first value is kept.
        this->try_emplace(std::move(key), std::move(value));
    }
    return filer->filerStatus();
}

// The member templates are defined only in this file, so other files can link to them only for the
// pairs instantiated here. This also instantiates the `tableClass` object of each pair.
#define INSTANCE(K, V, name, kind) template class VyreAttributeTable<K, V>;
TABLE_VALUES(INSTANCE, std::int32_t)
TABLE_VALUES(INSTANCE, double)
TABLE_VALUES(INSTANCE, std::u16string)
TABLE_VALUES(INSTANCE, VyreAtom)
