/*
 * Names and registers the runtime classes of attribute tables, and picks the table type for an
 * attribute and a key. The type of the key and the kind of the attribute's values together
 * determine the table.
 */
#include "Utils/ModuleText.h"
#include "attributes/AttributeTableBody.h"

VYRE_DEFINE_CLASS(VyreAttributeTableBase, VyreSerializableRxObject)

AttributeTableNames::AttributeTableNames(const char16_t* keyName, const char16_t* valueName) {
    // With the names `int` and `double`, `name` becomes "class VyreAttributeTable<int,double>" and
    // `dxfName` becomes "CLASS VYREATTRIBUTETABLE__INT,DOUBLE___INT_DOUBLE".
    name.Format(u"class VyreAttributeTable<%s,%s>", keyName, valueName);
    dxfName.Format(u"%s_%s_%s", name, keyName, valueName);
    dxfName.Replace(u"<", u"__");
    dxfName.Replace(u">", u"__");
    dxfName.MakeUpper();
}

// The names are in a base class because members would be initialized only after
// `VyreRuntimeClass`, which already needs them here. `AttributeTableNames` must therefore stay the
// first base.
AttributeTableClass::AttributeTableClass(const char16_t* keyName, const char16_t* valueName, std::type_index type,
                                         OxRxClass* (*rxInit)(), OxRxClass* (*desc)(), OxRxCreator creator)
    : AttributeTableNames(keyName, valueName),
      VyreRuntimeClass(name, u"VyreAttributeTableBase", type, typeid(VyreAttributeTableBase), rxInit, desc,
                       {.creator = creator, .dxfName = dxfName, .application = vyreResourceModule},
                       &moduleInstanceHandle) {}

// These functions are instantiated in TablesByInt.cpp, TablesByDouble.cpp, TablesByText.cpp and TablesByAtom.cpp.
extern template std::unique_ptr<VyreAttributeTableBase> makeAttributeTable<std::int32_t>(VyreAttribute::Kind);
extern template std::unique_ptr<VyreAttributeTableBase> makeAttributeTable<double>(VyreAttribute::Kind);
extern template std::unique_ptr<VyreAttributeTableBase> makeAttributeTable<std::u16string>(VyreAttribute::Kind);
extern template std::unique_ptr<VyreAttributeTableBase> makeAttributeTable<VyreAtom>(VyreAttribute::Kind);

// The value kind comes from the id alone, while the key contributes only its type, not its value.
// Returns null for a key of another kind, so callers must check the result.
std::unique_ptr<VyreAttributeTableBase> VyreAttributeTableBase::create(std::uint32_t attributeId, const Key& key) {
    const VyreAttribute::Kind valueKind = VyreAttribute::kindOf(attributeId);
    switch (key.kind()) {
        case Key::kInt:
            return makeAttributeTable<std::int32_t>(valueKind);
        case Key::kDouble:
            return makeAttributeTable<double>(valueKind);
        case Key::kText:
            return makeAttributeTable<std::u16string>(valueKind);
        case Key::kAtom:
            return makeAttributeTable<VyreAtom>(valueKind);
        default:
            return nullptr;
    }
}
