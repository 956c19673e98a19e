#pragma once

#include <memory>

#include "runtime/OxRxClass.h"

// Attaches a protocol extension to a class of the host while an application runs. One static object for each:
//
//     static VyreProtocolExtensionManagerT<VyreBaseProtocols, SignProtocols, VyreDbRoadSign> signs(u"RoadSigns130");
//
// A class has one of each kind: the newest answers, and the one before comes back when that is detached.
class VyreProtocolExtensionManager {
public:
    explicit VyreProtocolExtensionManager(const CString& application);
    virtual ~VyreProtocolExtensionManager();
    VyreProtocolExtensionManager(const VyreProtocolExtensionManager&) = delete;
    VyreProtocolExtensionManager& operator=(const VyreProtocolExtensionManager&) = delete;

    // Each once; a second call does nothing.
    virtual void attach() = 0;
    virtual void detach() = 0;

    // What applications call when they start and when they end. After the end they have no managers any more.
    static void addExtensions(const CString& application);
    static void removeExtensions(const CString& application);

protected:
    bool attached_ = false;

private:
    const CString application_;
};

template <class Extension, class Implementation, class Host>
class VyreProtocolExtensionManagerT final : public VyreProtocolExtensionManager {
public:
    using VyreProtocolExtensionManager::VyreProtocolExtensionManager;

    void attach() override {
        if (attached_ || !Host::desc() || !Extension::desc()) return;
        former_.reset(Host::desc()->addX(Extension::desc(), new Implementation));
        attached_ = true;
    }
    void detach() override {
        if (!attached_ || !Host::desc() || !Extension::desc()) return;
        delete Host::desc()->addX(Extension::desc(), former_.release());
        attached_ = false;
    }

private:
    std::unique_ptr<OxRxObject> former_;  // another module's, or the class's own
};
