/*
 * Starts the parts of the module in a fixed order and ends them in reverse. The order is given by
 * the table `steps`, and `stepsDone` records how far the start has come. Both functions at the end
 * work on this counter, so a start that stopped early is undone only as far as it got. Small
 * functions adapt the parts to the table and remember what they started themselves. The
 * application object must exist before the first step and until the last one is undone.
 */
#include "frame/StartupSteps.h"

#include <iterator>
#include <memory>
#include <utility>

#include "associative/OxDbAssoc.h"
#include "dbobject/VyreDbGeo.h"
#include "frame/KivCvBaseApp.h"
#include "frame/ModuleAttributes.h"
#include "frame/ObjectFollower.h"
#include "frame/OutOfMemoryHandler.h"
#include "frame/VyreBaseEventReactor.h"
#include "frame/VyreCommandEndedCallbackMgrMOX.h"
#include "frame/VyreDrawableReactor.h"
#include "frame/VyreWblockCleanup.h"
#include "grips/CreatePoints.h"
#include "palette/ComBase.h"
#include "projects/DataShortcutCheckers.h"
#include "projects/VyreProjectStoreCol.h"
#include "references/GlobalCaches.h"
#include "runtime/HostSwitches.h"
#include "settings/base/DrawingSettings.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "typeinfo/HostCallbacks.h"
#include "typeinfo/TypeInfoRegistry.h"
#include "utilities/SharedUtilities.h"

namespace {

// Each function may be missing. A step without `run` only has something to clean up, and a step
// without `undo` leaves its effect in place.
struct StartupStep {
    void (*run)() = nullptr;
    void (*undo)() = nullptr;
    bool (*require)() = nullptr;  // returns false if the module can't be used
};

// Owned here and released by the step's undo function, so it doesn't live on until the static
// objects are destroyed.
std::unique_ptr<VyreDrawableReactor> drawableReactor;
void startFollowingDrawables() {
    drawableReactor = std::make_unique<VyreDrawableReactor>();
}
void stopFollowingDrawables() {
    drawableReactor.reset();
}

bool startedCom = false;
void startCom() {
    startedCom = CoInitialize() == S_OK;
}
void endCom() {
    if (startedCom) CoUninitialize();
}

void registerWithLinker() {
    // The identifier comes from the application object, which therefore must still exist when the
    // step is undone.
    oxrxDynamicLinker()->registerApplication(getKivCvBaseApp()->identifier());
}
void unregisterFromLinker() {
    oxrxDynamicLinker()->unregisterApplication(getKivCvBaseApp()->identifier());
}

void closeUtilities() {
    sharedUtilities(false).close();
}

void initAttributes() {
    initAttributesForModule(getKivCvBaseAppName());
}

// If the modeler was already running when the module started, it isn't ended with the module.
bool startedModeler = false;
void startModeler() {
    if (oxdbIsModelerStarted()) return;
    oxdbModelerStart();
    // Asks again instead of assuming success, so a modeler that failed to start isn't ended later.
    startedModeler = oxdbIsModelerStarted();
}
void endModeler() {
    // The flag is cleared in any case, so a second call does nothing. The modeler is also left
    // alone if something else has ended it in the meantime.
    if (std::exchange(startedModeler, false) && oxdbIsModelerStarted()) oxdbModelerEnd();
}

// Before this step, drawings have no settings.
void connectSettings() {
    // Code that looks for settings goes through these function pointers. `disconnectSettings`
    // resets them all at once.
    settingsFinders().rootNode = VyreDbSettingsNode::getRootSettingsNode;
    settingsFinders().classNode = VyreDbClassNode::getClassNode;
    settingsFinders().styleNode = [](OxDbDatabase* drawing, VyreAtom key) {
        return findChildByKey(VyreDbTreeNode::getStyleRootNode(drawing, false), key);
    };
}
void disconnectSettings() {
    settingsFinders() = {};
}

void registerEntityClasses() {
    // The codes identify the classes in the framework, so each class needs its own.
    kivRegisterClassCode(VyreDbEntity::desc(), 50000);
    kivRegisterClassCode(VyreDbGeo::desc(), 50001);
}
void unregisterEntityClasses() {
    kivUnregisterClassCode(VyreDbGeo::desc());
    kivUnregisterClassCode(VyreDbEntity::desc());
}

// Undone before the projects, the settings and the modeler end, because this step stands below
// them in the table.
void releaseSourceDrawings() {
    releaseCheckedDrawings();
    VyreDwgCacheReader::getInstance().cache().clear();
}

void startProjects() {
    VyreProjectStoreExtension::RegisterExtensionClass(&VyreBaseProjectStoreExtension::runtimeClass);
    VyreProjectStoreCol::Create();
}
void endProjects() {
    VyreProjectStoreExtension::UnregisterExtensionClass(&VyreBaseProjectStoreExtension::runtimeClass);
    VyreProjectStoreCol::Destroy();
}

void enableFullNotifications() {
    oxdbUseEnhancedModifiedNotification(true);
}

// Each step may depend on the steps above it.
constexpr StartupStep steps[] = {
    {.run = startFollowingDrawables, .undo = stopFollowingDrawables},
    {.run = startCom, .undo = endCom},
    {.run = installOutOfMemoryHandler, .undo = restoreOutOfMemoryHandler},
    {.run = registerWithLinker, .undo = unregisterFromLinker},
    {.require = kivServicesAvailable},
    {.undo = closeUtilities},
    {.run = registerCommandEndedCallbackMgr, .undo = unregisterCommandEndedCallbackMgr},
    {.run = installHostCallbacks},
    {.run = registerDataTypeInfos},
    {.run = initAttributes},
    {.run = startModeler, .undo = endModeler},
    {.run = registerEntityClasses, .undo = unregisterEntityClasses},
    {.run = registerCreatePointsExtensions, .undo = unregisterCreatePointsExtensions},
    {.run = connectSettings, .undo = disconnectSettings},
    {.run = startFollowingObjects, .undo = stopFollowingObjects},
    {.run = startProjects, .undo = endProjects},
    {.undo = releaseSourceDrawings},
    {.run = [] { addBaseEventReactor(); }, .undo = [] { removeBaseEventReactor(); }},
    {.run = [] { createWblockCleanup(); }, .undo = destroyWblockCleanup},
    {.run = enableFullNotifications},
    {.run = [] { OxDbAssocManager::initialize(); }},
};
// The number of finished steps, and so also the index of the next one to run.
std::size_t stepsDone = 0;

}  // namespace

Quarn::ErrorStatus runStartupSteps() {
    // The counter goes up only after a step has finished, so a step that throws isn't undone
    // itself. Once all steps are done, another call does nothing.
    for (; stepsDone < std::size(steps); ++stepsDone) {
        const StartupStep& step = steps[stepsDone];
        if (step.require && !step.require()) {
            // The failed step isn't counted. If `kivServicesAvailable` at index 4 returns `false`,
            // the steps 3, 2, 1 and 0 are undone, from the linker registration back to the
            // drawable reactor. `closeUtilities` at index 5 isn't called.
            undoStartupSteps();
            return Quarn::eInvalidInput;
        }
        if (step.run) step.run();
    }
    return Quarn::eOk;
}

void undoStartupSteps() {
    // The counter goes down before the function is called, so no step is undone twice. At 0 there
    // is nothing left to do, which makes a repeated call harmless and lets the steps be run again.
    while (stepsDone)
        if (const auto undo = steps[--stepsDone].undo) undo();
}
