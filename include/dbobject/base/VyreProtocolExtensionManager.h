#pragma once

#include <memory>

#include "runtime/OxRxClass.h"

// Attaches a protocol extension to a class while a module runs. A protocol extension is an object that provides
// functions for all objects of the class. Define one static manager for each extension:
//
//     static VyreProtocolExtensionManagerT<VyreBaseProtocols, SignProtocols, VyreDbRoadSign> signs(u"RoadSigns130");
//
// A class can have one extension of each type, here of the type VyreBaseProtocols. If several are attached, the last
// one is used. When it is detached, the previous one is restored. Extensions may be detached in any order.
class VyreProtocolExtensionManager {
public:
    explicit VyreProtocolExtensionManager(const CString& application);
    virtual ~VyreProtocolExtensionManager();
    VyreProtocolExtensionManager(const VyreProtocolExtensionManager&) = delete;
    VyreProtocolExtensionManager& operator=(const VyreProtocolExtensionManager&) = delete;

    // Attach and detach the extension. If a function is called twice in a row, the second call does nothing.
    virtual void attach() = 0;
    virtual void detach() = 0;

    // Attach and detach all extensions of a module. VyreModuleApp calls these functions when the module starts and
    // ends.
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
    const OxRxObject* extensionObject_ = nullptr;  // owned by the class, or by the manager that has replaced it
    std::unique_ptr<OxRxObject> former_;           // the extension that this manager's extension has replaced, if any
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
