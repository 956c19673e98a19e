#include "RoadSignSettings.h"

#include "RoadSignDisplay.h"
#include "RoadSignsApp.h"
#include "VyreDbRoadSign.h"
#include "expressions/ExpressionAttribute.h"
#include "expressions/ExpressionTypeInfo.h"
#include "frame/base/VyreUndoDisabler.h"
#include "properties/VyreAttrPropertySource.h"
#include "properties/VyreDynamicPropertiesManager.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "typeinfo/DistanceTypeInfos.h"

// The settings node whose units and precision the property palette uses for signs. The palette would create this node
// on its own, but then merely selecting a sign would change the drawing.
static constexpr char16_t paletteSettings[] = u"RoadSigns";

void makeRoadSignSettings(OxDbDatabase& drawing) {
    const VyreUndoDisabler undisturbed(&drawing);
    if (KivDict displays = KivDbDispRep::records(&drawing); !displays.has(RoadSignDisplay::name)) {
        NewObject made(std::make_unique<RoadSignDisplay>());
        if (!displays.add(RoadSignDisplay::name, made.get())) made.keep();
    }
    VyreDbSettingsNode::findSettingsNodeByPath(&drawing, paletteSettings, VyreDbSettingsNode::PathMode::Create);

    const SmartObject<VyreDbClassNode> signs(VyreDbClassNode::getClassNode(&drawing, VyreDbRoadSign::desc(), true),
                                             OxDb::kForWrite);
    VyreAttribute area(kBoardArea);
    if (!signs || signs->getAttribute(area, VyreDbClassNode::classValueKey)) return;
    // Add an attribute, as a user can do. Its GUID identifies it as the same attribute in all drawings.
    constexpr GUID frameLength{0xba0d442a, 0x438a, 0x481d, {0x82, 0xa7, 0xf4, 0x5f, 0x9a, 0xd5, 0x0a, 0xaa}};
    const VyreAttributeTypeInfoExpression length(std::make_unique<VyreAttributeTypeInfoDistance>());
    const std::uint32_t frame =
        signs->createUserDefinedAttribute(VyreAtom(VyreAttribute::kEXPRESSION), u"Frame Length", frameLength, &length);
    signs->setAttribute(VyreAttributeExpr::makeAttribute(frame, u"2 * (RoadSignBoardWidth + RoadSignBoardHeight)"));
    // This has to be the last step, because the attribute's presence shows that the class node is complete.
    signs->setAttribute(VyreAttributeExpr::makeAttribute(kBoardArea, u"RoadSignBoardWidth * RoadSignBoardHeight"));
}

namespace {

// Tells the property palette to show the attributes of signs.
struct SignProperties : VyreDynamicPropertiesManager {
    SignProperties() : VyreDynamicPropertiesManager(roadSignsModule) {}
    void addProperties() override { VyreAttrPropertySource::registerForClass(VyreDbRoadSign::desc(), paletteSettings); }
    void removeProperties() override { VyreAttrPropertySource::unregisterForClass(VyreDbRoadSign::desc()); }
} properties;

}  // namespace
