#include "attributes/GeneralAttributes.h"

#include "Utils/KivULongList.h"
#include "Utils/ModuleText.h"
#include "attributes/VyreAttributeInitializer.h"
#include "dbobject/DefaultMText.h"
#include "dbobject/VyreDbEntity.h"

// Names of the attributes that all entities share, and the default settings of entity classes.

template <>
void VyreAttributeInitializerT<VyreDbEntity>::initialize() {
    VyreDbEntity::initAttributeAtoms();
    VyreDbEntity::initAttributeTypeInfos();
}
static VyreAttributeInitializerT<VyreDbEntity> initializer(vyreResourceModule);

// --- names of attributes ---

void VyreDbEntity::initAttributeAtoms() {
    constexpr auto noText = VyreAtomDefinition::noText;
    constexpr bool idOnly = false;
    static constexpr VyreAtomDefinition definitions[] = {
#define VYRE_DEFINITION(id, name, ...) {id, u"" #name, __VA_ARGS__},
        VYRE_GENERAL_ATTRIBUTES(VYRE_DEFINITION)
#undef VYRE_DEFINITION
    };
    VyreAtom::registerAtomDefinitions(vyreResourceModule, definitions, std::size(definitions));
    // The values of these attributes are text that may contain field codes, which show the values of other attributes.
    for (const std::uint32_t id : {kUnclassifiedParcelNameTemplatePulldown, kGeneralAnnotationInfinity,
                                   kGeneralAnnotationLeft, kGeneralAnnotationRight, kGeneralSide})
        VyreAttribute::getPropertyTextAttrList()->add_tail(id);
}

// --- default settings of an entity class ---

static void set(IVyreAttributeBin& node, std::uint32_t id, const CString& text) {
    VyreAttribute attribute(id);
    attribute.setString(text);
    node.setAttribute(attribute);
}

void VyreDbEntity::initGeneralAttributes(IVyreAttributeBin& node, OxRxClass* oxClass, int version) {
    if (version >= 100) return;
    set(node, kGeneralDisplayName, classNameText(oxClass));
    set(node, kFeatureLayerNameDefault, u"0");
    node.setAttribute(VyreAttribute(kFeatureLayerDefaultModifier));
    set(node, kFeatureLayerDefaultModifierValue, {});
    node.setAttribute(VyreAttribute(kFeatureLayerDefaultLocked));
}

void VyreDbEntity::initGeneralAttributeDisplayNames(IVyreAttributeBin& node, std::int16_t) {
    if (isA() != VyreDbEntity::desc()) return;
    constexpr std::pair<std::uint32_t, std::uint32_t> texts[] = {
        {kGeneralAnnotationInfinity, 20492}, {kGeneralAnnotationLeft, 20493}, {kGeneralAnnotationRight, 20494}};
    for (const auto& [id, text] : texts)
        if (!node.hasAttribute(id)) set(node, id, formatDefaultMText(vyreText(text)));
}
