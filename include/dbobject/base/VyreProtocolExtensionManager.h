#pragma once

#include <memory>

#include "runtime/OxRxClass.h"

// Attaches a protocol extension to a class of the host while an application runs. One static object for each:
//
//     static VyreProtocolExtensionManagerT<VyreBaseProtocols, SignProtocols, VyreDbRoadSign> signs(u"RoadSigns130");
//
// A class has one of each kind: the newest answers, and the one before comes back when that is detached. They may be
// detached in any order.
class VyreProtocolExtensionManager {
public:
    explicit VyreProtocolExtensionManager(const CString& application);
    virtual ~VyreProtocolExtensionManager();
    VyreProtocolExtensionManager(const VyreProtocolExtensionManager&) = delete;
    VyreProtocolExtensionManager& operator=(const VyreProtocolExtensionManager&) = delete;

    // Each once; a second call does nothing.
    virtual void attach() = 0;
    virtual void detach() = 0;

    // VyreModuleApp calls these at the start and the end of an application.
    static void addExtensions(const CString& application);
    static void removeExtensions(const CString& application);

protected:
    void attachTo(OxRxClass* host, const OxRxClass* extension, std::unique_ptr<OxRxObject> answer);
    void detachFrom(OxRxClass* host, const OxRxClass* extension);

    bool attached_ = false;

private:
    const CString application_;
    OxRxClass* host_ = nullptr;
    const OxRxClass* extension_ = nullptr;
    const OxRxObject* answer_ = nullptr;  // the class's, or that of the manager that has it as `former_`
    std::unique_ptr<OxRxObject> former_;  // another module's, or the class's own
};

template <class Extension, class Implementation, class Host>
class VyreProtocolExtensionManagerT final : public VyreProtocolExtensionManager {
public:
    using VyreProtocolExtensionManager::VyreProtocolExtensionManager;

    void attach() override {
        if (!attached_) attachTo(Host::desc(), Extension::desc(), std::make_unique<Implementation>());
    }
    void detach() override {
        if (attached_) detachFrom(Host::desc(), Extension::desc());
    }
};
