#include "attributes/GeneralAttributes.h"

#include "Utils/KivULongList.h"
#include "Utils/ModuleText.h"
#include "attributes/VyreAttributeInitializer.h"
#include "dbobject/DefaultMText.h"
#include "dbobject/VyreDbEntity.h"

// The words and the meaning of the attributes that all entities share.

template <>
void VyreAttributeInitializerT<VyreDbEntity>::initialize() {
    VyreDbEntity::initAttributeAtoms();
    VyreDbEntity::initAttributeTypeInfos();
}
static VyreAttributeInitializerT<VyreDbEntity> initializer(vyreResourceModule);

// --- atoms ---

namespace {

struct Name {
    std::uint32_t id;
    const char16_t* text;
};
constexpr Name names[] = {
#define VYRE_NAME(id, name) {id, u"" #name},
    VYRE_GENERAL_ATTRIBUTES(VYRE_NAME)
#undef VYRE_NAME
};
// Users see the attributes by texts of the module: one for each, in their order.
constexpr std::uint32_t firstText = 30001;

// Those with another text, or a name that never changes. Mostly others have the same words, so they aren't found by
// them.
constexpr struct Exception {
    std::uint32_t id;
    const char16_t* name = nullptr;
    std::uint32_t text = 0;
    bool isFoundByName = false;
} exceptions[] = {
    {kGeneralDistance, nullptr, 21097},
    {kGeneralDateCreated, nullptr, 20247, true},
    {kGeneralDateCreatedDeprecated, nullptr, 20247},
    {kGeneralDateModified, nullptr, 20248, true},
    {kGeneralDateModifiedDeprecated, nullptr, 20248},
    {kGeneralProjectVersion, u"kAttrIdGeneralProjectVersion"},
    {kGeneralProjectGUID, u"kAttrIdGeneralProjectGUID"},
    {kGeneralObjectGUID, u"kAttrIdGeneralObjectGUID"},
    {kGeneralProjectObjectEditCount, u"kAttrIdGeneralProjectObjectEditCount"},
    {kGeneralDrvStnFcn, u"Derived Station Function"},
    {kSpecialRelease, u"Landvista Special Release"},
    {kCWSEntityType, u"CWS Entity Type"},
    {kGeneralObjectSoftPointerId, u"GeneralObjectSoftPointerId"},
    {kGeneralObjectHardPointerId, u"GeneralObjectHardPointerId"},
    {kGeneralAlignmentId, u"GeneralAlignmentId"},
    {kGeneralSubEntGsMarker, u"GeneralSubEntGsMarker"},
    {kGeneralCanModifyLabelMarker, u"GeneralCanModifyLabelMarker"},
    {kGeneralComponentSpecificGsMarkers, u"GeneralComponentSpecificGsMarkers"},
    {kGeneralForceToEntityLayerId, u"GeneralForceToEntityLayerId"},
    {kGeneralShortcutRelativeSourceDrawing, u"GeneralShortcutRelativeSourceDrawing"},
    {kUnclassifiedPropertyFields},
    {kUnclassifiedSupportedAttributes},
    {kUnclassifiedSupportedCollectionAttributes},
    {kUnclassifiedSupportedNameTemplateAttributes},
    {kUnclassifiedUserDefinedAttrClassificationList},
    {kUnclassifiedUserDefinedAttrClassification},
    {kAmbientObjectId},
    {kMaterialRenderMaterialId},
    {kGeneralColor},
    {kGeneralLineType},
    {kGeneralLineWeight},
    {kGeneralObjectType},
};

}  // namespace

void VyreDbEntity::initAttributeAtoms() {
    std::uint32_t text = firstText;
    for (const Name& name : names) {
        Exception rule{name.id, nullptr, 0, true};
        for (const Exception& exception : exceptions)
            if (exception.id == name.id) rule = exception;
        const CString localized = rule.name ? CString(rule.name) : vyreText(rule.text ? rule.text : text);
        VyreAtom(name.id).registerName(name.text, localized, rule.isFoundByName);
        ++text;
    }
    // Their texts may show other attributes.
    for (const std::uint32_t id : {kUnclassifiedParcelNameTemplatePulldown, kGeneralAnnotationInfinity,
                                   kGeneralAnnotationLeft, kGeneralAnnotationRight, kGeneralSide})
        VyreAttribute::getPropertyTextAttrList()->add_tail(id);
}

// --- what a class node starts with ---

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
