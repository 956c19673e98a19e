#include "runtime/OxRxClass.h"

#include <algorithm>
#include <memory>
#include <unordered_map>

#include "runtime/HostAbort.h"
#include "runtime/OxRxDictionary.h"
#include "runtime/OxRxOverrule.h"
#include "runtime/UnloadingModule.h"

OXRX_DEFINE_MEMBERS(OxRxClass)

// Owns all classes that were ever registered, so that they keep their addresses. Also lists the classes whose parents
// aren't registered yet.
class ClassRegistry {
public:
    static ClassRegistry& only() {
        static ClassRegistry& registry = *new ClassRegistry;
        return registry;
    }

    // The arguments of `newOxRxClass`.
    struct Description {
        const char16_t *name, *parent;
        int dwgVersion, maintVersion;
        std::uint32_t proxyFlags;
        OxRxCreator creator;
        const char16_t *dxfName, *appName;
        OxRxNameChange nameChange;
        int number;
    };

    OxRxClass* make(const Description& wanted) {
        if (viewOf(wanted.name) == viewOf(wanted.parent)) return nullptr;
        if (OxRxClass* existing = oxrxFindOxRxClass(wanted.name)) {
            if (existing->parentName_ != wanted.parent || existing->creator_ != wanted.creator)
                oxrx_abort(u"Class mismatch");
            return existing;
        }
        std::unique_ptr<OxRxClass>& storage = classes_[wanted.name];
        if (!storage) storage = std::make_unique<OxRxClass>();

        OxRxClass& made = *storage;
        made.name_ = wanted.name;
        made.parentName_ = wanted.parent;
        made.dxfName_ = wanted.dxfName;
        made.appName_ = wanted.appName;
        made.parent_ = nullptr;
        made.creator_ = wanted.creator;
        made.nameChange_ = wanted.nameChange;
        made.proxyFlags_ = wanted.proxyFlags;
        made.dwgVersion_ = wanted.dwgVersion;
        made.maintVersion_ = wanted.maintVersion;
        made.number_ = wanted.number;

        oxrxClassDictionary()->atPut(wanted.name, &made);
        if (!made.parentName_.IsEmpty()) waiting_.push_back(&made);
        connectToParents();
        return &made;
    }

    void remove(OxRxClass& removed) {
        if (oxrxFindOxRxClass(removed.name()) != &removed) return;
        oxrxClassDictionary()->remove(removed.name());
        removed.extensions_.clear();
        while (!removed.overrules.empty()) OxRxOverrule::removeOverrule(&removed, removed.overrules.back());
        ++OxRxClass::changes_;
        removed.creator_ = nullptr;
        std::erase(waiting_, &removed);
    }

    void connectToParents() {
        ++OxRxClass::changes_;
        std::erase_if(waiting_,
                      [](OxRxClass* c) { return (c->parent_ = oxrxFindOxRxClass(c->parentName_)) != nullptr; });
    }

    // Removes the classes and overrules of a module. Objects of a removed class are then read as proxies, as if the
    // module had never been loaded.
    void forget(const UnloadingModule& module) {
        for (const auto& [name, storage] : classes_) {
            OxRxClass& kept = *storage;
            if (module.has(kept.creator_)) remove(kept);
            for (const Registered<OxRxOverrule>& overrule : std::vector(kept.overrules))
                if (module.has(overrule)) OxRxOverrule::removeOverrule(&kept, overrule);
        }
    }
    void forgetExtensions(const UnloadingModule& module) {
        for (const auto& [name, storage] : classes_)
            std::erase_if(storage->extensions_, [&](const auto& attached) { return module.has(attached.object); });
        ++OxRxClass::changes_;
    }

    OxRxClass* firstWaiting() const { return waiting_.empty() ? nullptr : waiting_.front(); }

private:
    std::unordered_map<CString, std::unique_ptr<OxRxClass>> classes_;
    std::vector<OxRxClass*> waiting_;
};

std::uint32_t OxRxClass::changes_ = 1;

static const OnModuleUnload forget([](const UnloadingModule& module) { ClassRegistry::only().forget(module); });
static const OnModuleUnload forgetExtensions(
    [](const UnloadingModule& module) { ClassRegistry::only().forgetExtensions(module); },
    OnModuleUnload::AfterCodeIsUnloaded);

OxRxObject* OxRxClass::addX(const OxRxClass* extension, OxRxObject* object) {
    OxRxObject* former = delX(extension);
    if (object) extensions_.push_back({extension, Registered(object)});
    return former;
}

OxRxObject* OxRxClass::delX(const OxRxClass* extension) {
    ++changes_;
    const auto at = std::ranges::find(extensions_, extension, &Extension::extension);
    if (at == extensions_.end()) return nullptr;
    OxRxObject* object = at->object;
    extensions_.erase(at);
    return object;
}

OxRxObject* OxRxClass::lookUp(const OxRxClass* extension) const {
    last_ = {extension, nullptr, changes_};
    for (const OxRxClass* c = this; c; c = c->parent_)
        for (const Extension& attached : c->extensions_)
            if (attached.extension == extension) return last_.object = attached.object;
    return nullptr;
}

OxRxClass* newOxRxClass(const char16_t* name, const char16_t* parent, int number, OxRxCreator creator,
                        const char16_t* dxfName, const char16_t* appName) {
    return ClassRegistry::only().make({name, parent, 0, 0, 0, creator, dxfName, appName, nullptr, number});
}

OxRxClass* newOxRxClass(const char16_t* name, const char16_t* parent, int dwgVersion, int maintVersion,
                        std::uint32_t proxyFlags, OxRxCreator creator, const char16_t* dxfName, const char16_t* appName,
                        OxRxNameChange nameChange) {
    return ClassRegistry::only().make(
        {name, parent, dwgVersion, maintVersion, proxyFlags, creator, dxfName, appName, nameChange, 0});
}

OxRxClass* oxrxFindOxRxClass(const char16_t* name) {
    return dynamic_cast<OxRxClass*>(oxrxClassDictionary()->at(name));
}

void oxrxBuildClassHierarchy() {
    ClassRegistry::only().connectToParents();
}

OxRxClass* oxrxClassWithoutParent() {
    return ClassRegistry::only().firstWaiting();
}

void deleteOxRxClass(OxRxClass* oxClass) {
    if (oxClass) ClassRegistry::only().remove(*oxClass);
}
