#include "RoadSignSettings.h"

#include "RoadSignsApp.h"
#include "VyreDbRoadSign.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionTypeInfo.h"
#include "properties/VyreAttrPropertySource.h"
#include "properties/VyreDynamicPropertiesManager.h"
#include "settings/base/SettingIds.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "typeinfo/DistanceTypeInfos.h"

// The settings that the property palette shows a sign's values with. A listing would make them too, but then a mere
// selection changes the drawing.
static constexpr char16_t paletteSettings[] = u"RoadSigns";

void makeRoadSignSettings(OxDbDatabase& drawing) {
    const SmartObject<VyreDbClassNode> signs(VyreDbClassNode::getClassNode(&drawing, VyreDbRoadSign::desc(), true),
                                             OxDb::kForWrite);
    const SmartObject<VyreDbSettingsNode> all(VyreDbSettingsNode::getRootSettingsNode(&drawing, true), OxDb::kForWrite);
    if (!signs || !all) return;
    signs->setAttribute(VyreAttributeExpr::makeAttribute(kBoardArea, u"RoadSignBoardWidth * RoadSignBoardHeight"));

    // What a user does who wants to know more of the signs.
    const VyreAttributeTypeInfoExpression length(std::make_unique<VyreAttributeTypeInfoDistance>());
    const std::uint32_t frame =
        signs->createUserDefinedAttribute(VyreAtom(VyreAttribute::kEXPRESSION), u"Frame Length", {}, &length);
    signs->setAttribute(VyreAttributeExpr::makeAttribute(frame, u"2 * (RoadSignBoardWidth + RoadSignBoardHeight)"));

    all->setInt(kDistanceSettings | VyreFormatPart::Precision, 2);
    all->setInt(kAreaSettings | VyreFormatPart::Precision, 2);
    VyreDbSettingsNode::findSettingsNodeByPath(&drawing, paletteSettings, VyreDbSettingsNode::PathMode::Create);
}

namespace {

// How the property palette finds a sign's attributes.
struct SignProperties : VyreDynamicPropertiesManager {
    SignProperties() : VyreDynamicPropertiesManager(roadSignsModule) {}
    void addProperties() override { VyreAttrPropertySource::registerForClass(VyreDbRoadSign::desc(), paletteSettings); }
    void removeProperties() override { VyreAttrPropertySource::unregisterForClass(VyreDbRoadSign::desc()); }
} properties;

}  // namespace
