#include "properties/QuickSelect.h"

#include "Utils/ModuleText.h"
#include "database/OxDbEntity.h"
#include "dbobject/VyreDbEntity.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"

using Customization = OxDbPropertyFilterCustomizationPEVyre;

VYRE_DEFINE_CLASS(OxDbPropertyFilterCustomizationPEVyre, OxDbPropertyFilterCustomizationPE,
                  .creator = oxrxCreate<Customization>, .module = vyreResourceModule)

bool Customization::makeSampleObject(void* argument, const OxRxClass* objectClass, OxDbObject*& object,
                                     OxDbObjectId& id) {
    std::unique_ptr<OxRxObject> made(objectClass ? objectClass->create() : nullptr);
    auto* const entity = dynamic_cast<OxDbEntity*>(made.get());
    if (!entity) return false;
    if (kivPrepareSampleEntity(*entity, argument)) {
        object = entity;
        made.release();
    } else if (id = entity->objectId(); !id.isNull()) {
        made.release();
        entity->close();
    }
    return true;
}

template <bool withoutKind0, bool withoutKind1>
using Variant = OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<withoutKind0, withoutKind1>;

#define TEMPLATE_NAME u"OxDbPropertyFilterCustomizationPEVyre_EnableCustomization"
static constexpr const char16_t* names[2][2] = {{TEMPLATE_NAME "<false,false>", TEMPLATE_NAME "<false,true>"},
                                                {TEMPLATE_NAME "<true,false>", TEMPLATE_NAME "<true,true>"}};
#undef TEMPLATE_NAME

template <bool a, bool b>
static VyreRuntimeClass runtimeClass(names[a][b], u"OxDbPropertyFilterCustomizationPEVyre", typeid(Variant<a, b>),
                                     typeid(Customization), Variant<a, b>::rxInit, Variant<a, b>::desc,
                                     VyreClassTraits{.creator = oxrxCreate<Variant<a, b>>, .number = 800},
                                     &moduleInstanceHandle);

template <bool a, bool b>
OxRxClass* OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<a, b>::rxInit() {
    return runtimeClass<a, b>.make();
}
template <bool a, bool b>
OxRxClass* OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<a, b>::rxInit(OxRxNameChange nameChange) {
    return runtimeClass<a, b>.make(nameChange);
}
template <bool a, bool b>
OxRxClass* OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<a, b>::desc() {
    return runtimeClass<a, b>.find();
}
template <bool a, bool b>
OxRxClass* OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<a, b>::isA() const {
    return desc();
}

template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<false, false>;
template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<false, true>;
template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, false>;
template class OxDbPropertyFilterCustomizationPEVyre_EnableCustomization<true, true>;

static VyreProtocolExtensionManagerT<OxDbPropertyFilterCustomizationPE, Variant<false, false>, VyreDbEntity> ofEntities(
    vyreResourceModule);
