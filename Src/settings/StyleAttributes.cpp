// The attributes that all styles have.

#include "Utils/ModuleText.h"
#include "atoms/VyreAtom.h"
#include "attributes/VyreAttributeInitializer.h"
#include "typeinfo/TextTypeInfos.h"
#include "typeinfo/TypeInfoRegistry.h"

class VyreDbStyle;

template <>
void VyreAttributeInitializerT<VyreDbStyle>::initialize() {
    constexpr std::uint32_t newDefaultName = VyreAttribute::kSTRING | 0x1060;
    VyreAtom(newDefaultName).registerName(u"GeneralNewDefaultName", vyreText(20268), true);

    auto info = std::make_unique<VyreAttributeTypeInfoString>();
    info->setLengthRange(1, 255);
    info->setDescriptionId(20515);
    info->setResourceModule(vyreResourceModule);
    info->setReadOnly(true);
    info->setHidden(true);
    registerAttributeTypeInfo(newDefaultName, std::move(info));
}

static VyreAttributeInitializerT<VyreDbStyle> styleAttributes(vyreResourceModule);
