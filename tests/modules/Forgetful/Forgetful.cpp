#include "Utils/messages/VyreEventLog.h"
#include "associative/VyreRelGraph.h"
#include "database/OxDbObjectOverrule.h"
#include "dbobject/VyreBaseProtocolsVyreDbEntity.h"
#include "dbobject/VyreDbEntity.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "docmanagement/VyreStovraManager.h"
#include "editor/CommandLine.h"
#include "frame/ModuleEntry.h"
#include "frame/VyreWblockCleanup.h"
#include "frame/base/DatabaseHooks.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivDrawingState.h"
#include "graphics/OxGiDrawableEvent.h"
#include "palette/ClassTable.h"
#include "projects/VyreDataReferenceRegistry.h"
#include "projects/VyreProjectStoreCol.h"
#include "properties/ComWrappers.h"
#include "properties/VyreAttrPropertySource.h"
#include "references/GlobalCaches.h"
#include "runtime/OxRxEvent.h"
#include "typeinfo/StationTypeInfos.h"
#include "typeinfo/VyreAttributeTypeInfo.h"
#include "utilities/OutOfMemory.h"

// A module that registers objects and functions wherever other modules can do so, even for classes of other modules,
// but never unregisters them.

namespace {

constexpr char16_t application[] = u"Forgetful130";

struct Answers : VyreBaseProtocolsVyreDbEntity {
    void getPropertyAttrIds(OxRxObject*, KivULongList&, const Key&) override {}
};
VyreProtocolExtensionManagerT<VyreBaseProtocols, Answers, VyreDbEntity> answers(application);

struct Overrule : OxDbObjectOverrule {
    bool isApplicable(const OxRxObject*) const override { return true; }
} overrule;
struct Listener : OxRxEventReactor, OxGiDrawableReactor {
} listener;
struct Factory : VyreRelFactory {
    VyreRelPath path(const OxDbObjectId&) override { return {}; }
    VyreRelPath path(const OxDbObjectId&, std::uint32_t) override { return {}; }
} factory;
// Objects that the module deletes when it is unloaded, without unregistering them.
struct Freed {
    Overrule overrule, extension;
    Listener listener;
    struct : OxRxService {
    } service;
    Factory factory;
};
struct Source : VyreAttrPropertySource {};
constexpr GUID wrapperClass = {1, 2, 3, {4}};
struct Wrapper : PaletteObject {};
struct Follower : VyreRefreshCallback {
    void refresh(VyreRefreshCallbackOriginator&, int) override {}
};
const auto follower = std::make_shared<Follower>();
VyreNameConflictRecord conflicts;

// Can be used for any hook. Returns a default value.
template <class Answer, class... Arguments>
Answer nothing(Arguments...) {
    return Answer();
}

class ForgetfulApp : public VyreAppMox {
public:
    ForgetfulApp(void* moduleHandle, void* extensionState)
        : VyreAppMox(application, moduleHandle, extensionState, u"Forgetful") {}

    Quarn::ErrorStatus initPhase2() override {
        VyreProtocolExtensionManager::addExtensions(name());
        VyreAttrPropertySource::registerForClass(oxrxFindOxRxClass(u"VyreDbRoadSign"), u"Signs");
        VyreAttrPropertySource::registerForClass(VyreDbEntity::desc(), u"Entities", new Source);
        registerWithHost();
        registerWithProduct();
        registerDeletedObjects();
        return VyreAppMox::initPhase2();
    }
    Quarn::ErrorStatus unload() override {
        freed_.reset();
        return VyreAppMox::unload();
    }

private:
    void registerWithHost() {
        OxRxOverrule::addOverrule(OxDbObject::desc(), &overrule);
        oxrxEvent()->addReactor(&listener);
        OxGiDrawableEvent::instance()->addReactor(&listener);
        oxrxDynamicLinker()->registerService(application, this);
        VyreRelFactory::registerFactory(factory);
        OutOfMemoryChain::add(nothing);
        setCommandLineSink(nothing);
        newOxRxClass(u"Forgotten", u"OxRxObject", 0, oxrxCreate<Overrule>);
        kivPrintsDiagnostics = true;
    }
    void registerWithProduct() {
        registerClass(wrapperClass, u"Forgetful.Wrapper.1", [] { return static_cast<IPaletteObjectId*>(new Wrapper); });
        setClassID(VyreDbEntity::desc(), wrapperClass);
        IUnknown* wrapper = nullptr;
        getComWrapper(std::make_unique<VyreDbEntity>().get(), IPaletteObjectId::iid, wrapper, false);
        VyreBaseServices* const services = getVyreBaseServices();
        services->setHook(nothing);
        services->setPlotRunningHook(nothing);
        DatabaseHooks::setWorkingDatabaseHook([this](OxDbDatabase*) { return name().IsEmpty(); });
        DatabaseHooks::setObjectAccessHook(nothing);
        VyreDatabaseDataVyreBase::addFirstUseCallback(nothing);
        VyreEventLog::setEventLogObserver(nothing);
        VyreEventLog::setEventViewerPredicate(nothing);
        setStationCheckHook(nothing);
        struct Choices : VyreEnumMapString {};
        VyreAttribute::getTypeInfo(VyreAttribute::kINT, nullptr)->setEnumMap(std::make_unique<Choices>());
        registerGlobalCache(application, nothing);
        VyreProjectStoreCol::GetInstance()->AddCallback(follower);
        VyreRefreshCallbackOriginator::agents().push_back(follower);
        VyreDataReferenceRegistry::registerObjectWorker(
            0, [](auto&&...) { return true; }, 1);
        stovraSlots.isLoggedInSlot = nothing;
        stovraSlots.connectSlot = nothing;
        VyreStovraManager::setOptionFlagA(true);
        VyreWblockCleanup::setCloneContext(&conflicts);
    }
    void registerDeletedObjects() {
        OxRxOverrule::addOverrule(OxDbObject::desc(), &freed_->overrule);
        OxRxService::desc()->addX(OxRxOverrule::desc(), &freed_->extension);
        oxrxEvent()->addReactor(&freed_->listener);
        OxGiDrawableEvent::instance()->addReactor(&freed_->listener);
        oxrxDynamicLinker()->registerService(u"Freed", &freed_->service);
        oxrxSysRegistry()->atPut(u"Freed", &freed_->service);
        VyreRelFactory::registerFactory(freed_->factory);
    }

    std::unique_ptr<Freed> freed_ = std::make_unique<Freed>();
};

}  // namespace

VYRE_DEFINE_MODULE(ForgetfulApp)
