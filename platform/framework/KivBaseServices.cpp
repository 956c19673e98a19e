#include "framework/KivBaseServices.h"

#include "framework/KivDrawingState.h"
#include "framework/KivPropertySets.h"
#include "runtime/HostRuntime.h"

OXRX_DEFINE_MEMBERS(KivBaseServices)
OXRX_DEFINE_MEMBERS(KivDrawingState)

bool kivPrintsDiagnostics = false;

namespace {

const HostClasses classes{
    {u"KivBaseServices", u"OxRxService"},
    {u"KivDrawingState", u"KivDatabaseData", oxrxCreate<KivDrawingState>},
};

constexpr const char16_t* frameworkName = u"KivBase80";

KivDataManager* drawingStates = nullptr;

}  // namespace

KivDrawingState* KivDrawingState::of(OxDbDatabase* drawing) {
    return drawingStates ? static_cast<KivDrawingState*>(drawingStates->data(drawing)) : nullptr;
}

void kivStartFramework() {
    oxrxDynamicLinker()->registerService(oxrxTypeKey(u"KivBaseServices"), new KivBaseServices);
    kivRegisterDataClass(frameworkName, KivDrawingState::desc());
    drawingStates = kivDataManager(frameworkName);
    kivStartNotifyingFollowers();
    kivAdaptCopiedPropertySets();
}

void kivEndFramework() {
    drawingStates = nullptr;
    kivUnregisterDataClass(frameworkName);
    delete oxrxServiceDictionary()->remove(oxrxTypeKey(u"KivBaseServices"));
}
