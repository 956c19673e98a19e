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

// Adds an attribute, as a user can do. Its GUID identifies it as the same attribute in all drawings.
static void addFrameLength(VyreDbClassNode& signs) {
    constexpr GUID guid{0xba0d442a, 0x438a, 0x481d, {0x82, 0xa7, 0xf4, 0x5f, 0x9a, 0xd5, 0x0a, 0xaa}};
    const VyreAttributeTypeInfoExpression length(std::make_unique<VyreAttributeTypeInfoDistance>());
    const VyreAtom kind(VyreAttribute::kEXPRESSION);
    const std::uint32_t frame = signs.createUserDefinedAttribute(kind, u"Frame Length", guid, nullptr);  // only the id
    if (!signs.findDefinition(frame).isNull()) return;  // it came with a copied sign, and users may have changed it
    signs.setAttribute(VyreAttributeExpr::makeAttribute(frame, u"2 * (RoadSignBoardWidth + RoadSignBoardHeight)"));
    signs.createUserDefinedAttribute(kind, u"Frame Length", guid, &length);
}

void makeRoadSignSettings(OxDbDatabase& drawing) {
    const VyreUndoDisabler undisturbed(&drawing);
    const SmartObject<VyreDbClassNode> signs(VyreDbClassNode::getClassNode(&drawing, VyreDbRoadSign::desc(), true),
                                             OxDb::kForWrite);
    if (signs) addRoadSignFormula(*signs);  // an older release may have left a node without it

    // Users can remove the frame length, so it is only added together with the other settings. One of these may exist
    // without the frame length: the palette creates its own settings, and a purge leaves the object that draws signs.
    KivDict displays = KivDbDispRep::records(&drawing);
    const bool hasDisplay = displays.has(RoadSignDisplay::name);
    const bool isComplete =
        hasDisplay && !VyreDbSettingsNode::findSettingsNodeByPath(&drawing, paletteSettings).isNull();
    if (isComplete) return;
    if (signs) addFrameLength(*signs);
    VyreDbSettingsNode::findSettingsNodeByPath(&drawing, paletteSettings, VyreDbSettingsNode::PathMode::Create);
    if (hasDisplay) return;
    NewObject made(std::make_unique<RoadSignDisplay>());
    if (!displays.add(RoadSignDisplay::name, made.get())) made.keep();
}

void addRoadSignFormula(IVyreAttributeBin& signs) {
    if (!signs.hasAttribute(kBoardArea))
        signs.setAttribute(VyreAttributeExpr::makeAttribute(kBoardArea, u"RoadSignBoardWidth * RoadSignBoardHeight"));
}

namespace {

// Tells the property palette to show the attributes of signs.
struct SignProperties : VyreDynamicPropertiesManager {
    SignProperties() : VyreDynamicPropertiesManager(roadSignsModule) {}
    void addProperties() override { VyreAttrPropertySource::registerForClass(VyreDbRoadSign::desc(), paletteSettings); }
    void removeProperties() override { VyreAttrPropertySource::unregisterForClass(VyreDbRoadSign::desc()); }
} properties;

}  // namespace
