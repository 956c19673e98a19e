/*
 * Registers the name and type info of the attribute that holds the default name for new styles, by
 * way of a static initializer object at the end.
 */
#include "settings/styles/StyleAttributes.h"

#include "Utils/ModuleText.h"
#include "atoms/VyreAtom.h"
#include "attributes/VyreAttributeInitializer.h"
#include "typeinfo/TextTypeInfos.h"
#include "typeinfo/TypeInfoRegistry.h"

class VyreDbStyle;

template <>
void VyreAttributeInitializerT<VyreDbStyle>::initialize() {
    // Users see this attribute as "New default name".
    VyreAtom(kGeneralNewDefaultName).registerName(u"GeneralNewDefaultName", vyreText(20268), true);

    auto info = std::make_unique<VyreAttributeTypeInfoString>();
    info->setLengthRange(1, 255);
    info->setDescriptionId(20515);
    info->setResourceModule(vyreResourceModule);
    info->setReadOnly(true);
    info->setHidden(true);
    // Ownership of `info` passes on here, so all of its properties must be set before this line.
    registerAttributeTypeInfo(kGeneralNewDefaultName, std::move(info));
}

static VyreAttributeInitializerT<VyreDbStyle> styleAttributes(vyreResourceModule);
