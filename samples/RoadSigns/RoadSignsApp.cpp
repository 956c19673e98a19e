/*
 * Connects the module to the host. While the module is loaded, signs are registered with the
 * display that draws them. A new drawing first gets its precision settings and then three sample
 * signs, which go through the same addTo as other signs and so also create the shared settings and
 * the style.
 */
#include "RoadSignsApp.h"

#include "RoadSignDisplay.h"
#include "VyreDbRoadSign.h"
#include "database/OxDbDatabase.h"
#include "frame/ModuleEntry.h"
#include "framework/KivDisplayRegistry.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/VyreDbSettingsNode.h"

VYRE_DEFINE_MODULE(RoadSignsApp)

Quarn::ErrorStatus RoadSignsApp::initPhase2() {
    kivRegisterDisplay(VyreDbRoadSign::desc(), {RoadSignDisplay::name});
    return VyreModuleApp::initPhase2();
}

Quarn::ErrorStatus RoadSignsApp::unloadPhase2() {
    // Comes before the base class unloads, so that the registry no longer refers to this module's
    // class by then.
    kivUnregisterDisplay(VyreDbRoadSign::desc());
    return VyreModuleApp::unloadPhase2();
}

void RoadSignsApp::onDrawingOpened(OxDbDatabase* drawing, int flag) {
    constexpr int isNew = 1;
    // Without this test, each opening of an existing drawing would add the samples again.
    if (flag != isNew) return;
    // Set the precision only in new drawings. After that, users decide how lengths and areas are shown.
    if (const SmartObject<VyreDbSettingsNode> all(VyreDbSettingsNode::getRootSettingsNode(drawing, true),
                                                  OxDb::kForWrite);
        all) {
        all->setInt(kDistanceSettings | VyreFormatPart::Precision, 2);
        all->setInt(kAreaSettings | VyreFormatPart::Precision, 2);
    }
    const struct {
        const char16_t *name, *text;
        RoadSignKind kind;
        OxGePoint3d position;
    } samples[] = {{u"Entry", u"Welcome to Alder Hill", RoadSignKind::Information, {12.5, 4, 0}},
                   {u"Limit", u"50", RoadSignKind::Prohibition, {80, 4, 0}},
                   {u"School", u"Caution: school", RoadSignKind::Warning, {310, 4, 0}}};
    // The returned ids are ignored, so one failed sign doesn't stop the others.
    for (const auto& [name, text, kind, position] : samples) VyreDbRoadSign::addTo(drawing, name, text, kind, position);
}
