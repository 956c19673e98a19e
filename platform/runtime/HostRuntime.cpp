#include "runtime/HostRuntime.h"

#include <vector>

#include "runtime/OxRxDictionary.h"
#include "runtime/OxRxEvent.h"
#include "runtime/OxRxService.h"
#include "runtime/UnloadingModule.h"

namespace {

// This object is never destroyed, because modules keep pointers into it and may use them until the process ends.
struct Runtime {
    OxRxDictionary registry, classes, services;
    OxRxDynamicLinker linker;
    OxRxEvent event;
    std::vector<HostClass> hostClasses;
    bool running = false, hidden = false;
};

Runtime& runtime() {
    static Runtime& only = *new Runtime;
    return only;
}

Runtime& runningRuntime() {
    if (!runtime().running) startRuntime();
    return runtime();
}

void makeClass(const HostClass& c) {
    newOxRxClass(c.name, c.parent, 0, c.creator, c.dxfName);
}

const HostClasses classes{
    {u"OxRxObject", nullptr},
    {u"OxRxClass", u"OxRxObject"},
    {u"OxRxDictionary", u"OxRxObject"},
    {u"OxRxService", u"OxRxObject"},
    {u"OxRxDynamicLinker", u"OxRxObject"},
    {u"OxRxEvent", u"OxRxObject"},
    {u"OxRxEventReactor", u"OxRxObject"},
};

const OnModuleUnload forgetReactors([](const UnloadingModule& module) {
    runtime().event.reactors.removeAllOf(module);
});
const OnModuleUnload forgetEntries(
    [](const UnloadingModule& module) {
        runtime().registry.removeAllOf(module);
        runtime().services.removeAllOf(module);
    },
    OnModuleUnload::AfterCodeIsUnloaded);

}  // namespace

HostClasses::HostClasses(std::initializer_list<HostClass> classes) {
    runtime().hostClasses.insert(runtime().hostClasses.end(), classes);
    if (runtime().running)
        for (const HostClass& c : classes) makeClass(c);
}

void startRuntime() {
    Runtime& r = runtime();
    if (r.running) return;
    r.running = true;
    r.registry.atPut(u"ClassDictionary", &r.classes);
    r.registry.atPut(u"ServiceDictionary", &r.services);
    r.registry.atPut(u"DynamicLinker", &r.linker);
    r.registry.atPut(u"OxRxEvent", &r.event);
    for (const HostClass& c : r.hostClasses) makeClass(c);
}

void endRuntime() {
    Runtime& r = runtime();
    if (!r.running) return;
    for (const auto& [name, object] : r.classes.newIterator()) deleteOxRxClass(dynamic_cast<OxRxClass*>(object));
    r.classes.clear();
    r.services.clear();
    r.registry.clear();
    r.linker = {};
    r.event = {};
    r.running = r.hidden = false;
}

void hideSysRegistry(bool hidden) {
    runtime().hidden = hidden;
}

OxRxDictionary* oxrxSysRegistry() {
    return runtime().hidden ? nullptr : &runningRuntime().registry;
}

OxRxDictionary* oxrxClassDictionary() {
    return &runningRuntime().classes;
}

OxRxDictionary* oxrxServiceDictionary() {
    return &runningRuntime().services;
}

OxRxDynamicLinker* oxrxDynamicLinker() {
    return &runningRuntime().linker;
}

OxRxEvent* oxrxEvent() {
    return &runningRuntime().event;
}
