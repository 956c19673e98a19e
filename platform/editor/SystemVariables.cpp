#include "editor/SystemVariables.h"

#include <map>

#include "editor/OxEdGripGlyph.h"
#include "graphics/OxPlPlotInfo.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "machine/VyreFilename.h"
#include "runtime/OxHeap.h"

static std::map<CString, ResbufChain>& variables() {
    static auto& table = *new std::map<CString, ResbufChain>;
    return table;
}

static CString keyOf(TextView name) {
    return CString(name).MakeUpper();
}

int oxedGetVar(const char16_t* name, resbuf* value) {
    const auto found = variables().find(keyOf(name));
    resbuf* const copy = found == variables().end() ? nullptr : resbufCopy(found->second.get());
    if (!copy) return 0;
    *value = *copy;  // including the pointer to its string, which the caller now owns
    oxHeapFree(copy);
    return OxEd::kRead;
}

void oxedPutVar(TextView name, ResbufChain value) {
    variables().insert_or_assign(keyOf(name), std::move(value));
}

void oxedRemoveVar(TextView name) {
    variables().erase(keyOf(name));
}

void startCoreLibrary() {
    variables().clear();
    oxedSetVar(u"EnableVyreLog", OxEd::kInt32, 0);
    oxedSetVar(u"PipeNetworkSyncMode", OxEd::kInt16, 1);
    oxedSetVar(u"SYNCDREFPSETTOSOURCE", OxEd::kInt16, 1);
    oxedSetVar(u"VYREVIEWPORTOPT", OxEd::kInt16, 0);
    oxedSetVar(u"LABELOVERRIDEGLYPHS", OxEd::kInt16, 0);

    ModuleTable& modules = Machine::current().modules;
    modules.host().symbols.emplace(setCustomGripsSymbol, reinterpret_cast<void*>(&setCustomGrips));
    modules.add({.path = VyreFilename(modules.host().path).folder().append(u"oxcore.dll").text(),
                 .symbols = {{"oxedGetVar", reinterpret_cast<void*>(&oxedGetVar)},
                             {"oxedGetRunningPlotInfo", reinterpret_cast<void*>(&oxedGetRunningPlotInfo)}}});
}
