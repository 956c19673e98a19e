#include <memory>
#include <optional>
#include <stdexcept>

#include "framework/KivAppMox.h"
#include "framework/KivClassRecord.h"
#include "framework/KivDatabaseData.h"
#include "framework/KivEntryPoint.h"
#include "modules/Probe/ProbeOrders.h"
#include "runtime/OxRxService.h"

// A module whose behaviour is determined by `ProbeOrders`. It registers a derived class before its base class.

namespace {

void* library = nullptr;

ProbeOrders& orders() {
    return static_cast<ProbeOrders&>(*oxrxSysRegistry()->at(u"ProbeOrders"));
}

struct ProbeBase : KivDatabaseData {
    OXRX_DECLARE_MEMBERS(ProbeBase);
    static void rxInit() { newOxRxClass(u"ProbeBase", u"KivDatabaseData", 1214, oxrxCreate<ProbeBase>); }
};
struct ProbeLeaf : ProbeBase {
    OXRX_DECLARE_MEMBERS(ProbeLeaf);
    static OxRxClass* rxInit() { return newOxRxClass(u"ProbeLeaf", u"ProbeBase", 1214, oxrxCreate<ProbeLeaf>); }
};
OXRX_DEFINE_MEMBERS(ProbeLeaf)
OXRX_DEFINE_MEMBERS(ProbeBase)

KivClassRecord leafRecord(typeid(ProbeLeaf), typeid(ProbeBase), ProbeLeaf::rxInit, ProbeLeaf::desc, &library);
KivClassRecord baseRecord(typeid(ProbeBase), typeid(KivDatabaseData), ProbeBase::rxInit, ProbeBase::desc, &library);

struct Extra : OxRxService {
    ~Extra() override { orders().note(u"deleted"); }
};
struct Extras {
    Extras() {
        oxrxDynamicLinker()->registerService(u"ProbeExtra", new Extra);
        OxRxService::desc()->addX(OxRxService::desc(), new Extra);
    }
    ~Extras() {
        delete oxrxServiceDictionary()->remove(u"ProbeExtra");
        delete OxRxService::desc()->delX(OxRxService::desc());
    }
};
std::optional<Extras> staticExtras;

class ProbeApp : public KivAppMox {
public:
    ProbeApp() : KivAppMox(u"Probe130", library, nullptr, u"Probe") {}

    Quarn::ErrorStatus init() override {
        orders().note(ProbeLeaf::desc()->myParent() == ProbeBase::desc() ? u"init" : u"init-without-classes");
        oxrxDynamicLinker()->registerApplication(identifier());
        if (orders().cleaner == ProbeOrders::Cleaner::Application) extras_.emplace();
        if (orders().cleaner == ProbeOrders::Cleaner::StaticObject) staticExtras.emplace();
        throwIf(orders().throwsInInit);
        return orders().init;
    }
    Quarn::ErrorStatus unload() override {
        orders().note(u"unload");
        return Quarn::eOk;
    }
    // Doesn't unregister its data class later, so the framework has to do this.
    Quarn::ErrorStatus initPhase2() override {
        orders().note(u"initPhase2");
        kivRegisterDataClass(name(), ProbeLeaf::desc());
        throwIf(orders().throwsInPhase2);
        return orders().initPhase2;
    }
    Quarn::ErrorStatus unloadPhase2() override {
        orders().note(u"unloadPhase2");
        return Quarn::eOk;
    }
    void addResourceModules(std::vector<CString>& names) override { names = {u"KivBase80", u"Missing90"}; }
    void registerDisplayRepresentations() override { orders().note(u"displays"); }
    void unregisterDisplayRepresentations() override { orders().note(u"noDisplays"); }
    void onDrawingOpened(OxDbDatabase*, int flag) override { orders().note(flag ? u"drawing" : u"drawingRead"); }

private:
    // Also leaves a registered service behind.
    static void throwIf(bool ordered) {
        if (!ordered) return;
        oxrxRegisterService(u"ProbeService");
        throw std::runtime_error("The probe can't begin.");
    }

    std::optional<Extras> extras_;
};

std::unique_ptr<ProbeApp> application;

}  // namespace

extern "C" int oxrxLibraryEntry(void* handle, std::uint32_t reason, void*) {
    library = reason == 1 ? handle : nullptr;
    orders().note(reason == 1 ? u"attach" : u"detach");
    if (reason == 1 && !orders().attachAnswer) return 0;
    application = reason == 1 ? std::make_unique<ProbeApp>() : nullptr;
    return 1;
}

extern "C" std::uint32_t oxrxGetApiVersion() {
    return 0x180000;
}

extern "C" int oxrxEntryPoint(std::uint32_t message, void* packet) {
    return kivEntryPoint(*application, message, packet);
}
