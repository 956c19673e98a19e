#include "RoadSignSettings.h"

#include "RoadSign.h"
#include "RoadSignsApp.h"
#include "dbobject/VyreBaseProtocolsVyreDbEntity.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "expressions/ExpressionAttribute.h"
#include "properties/VyreAttrPropertySource.h"
#include "properties/VyreDynamicPropertiesManager.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/VyreDbSettingsNode.h"

static constexpr char16_t path[] = u"RoadSigns";

void makeRoadSignSettings(OxDbDatabase& drawing) {
    using Node = VyreDbSettingsNode;
    const SmartObject<Node> signs(Node::findSettingsNodeByPath(&drawing, path, Node::PathMode::Create),
                                  OxDb::kForWrite);
    const SmartObject<Node> all(Node::getRootSettingsNode(&drawing, true), OxDb::kForWrite);
    if (!signs || !all) return;
    signs->setAttribute(VyreAttributeExpr::makeAttribute(kBoardArea, u"RoadSignBoardWidth * RoadSignBoardHeight"));
    all->setInt(kDistanceSettings | VyreFormatPart::Precision, 2);
    all->setInt(kAreaSettings | VyreFormatPart::Precision, 2);
}

namespace {

class RoadSignProtocols : public VyreBaseProtocolsVyreDbEntity {
    // Whoever works out an expression asks here for its formula.
    OxDbObjectId getClassNodeId(OxDbDatabase* drawing, const OxRxClass*) override {
        return VyreDbSettingsNode::findSettingsNodeByPath(drawing, path);
    }
};

VyreProtocolExtensionManagerT<VyreBaseProtocols, RoadSignProtocols, RoadSign> extension(roadSignsModule);

// How the property palette finds a sign's attributes, and the settings that it shows their values with.
struct SignProperties : VyreDynamicPropertiesManager {
    SignProperties() : VyreDynamicPropertiesManager(roadSignsModule) {}
    void addProperties() override { VyreAttrPropertySource::registerForClass(RoadSign::desc(), path); }
    void removeProperties() override { VyreAttrPropertySource::unregisterForClass(RoadSign::desc()); }
} properties;

}  // namespace
