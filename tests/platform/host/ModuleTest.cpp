/*
 * Loads and unloads a real shared library, the probe module, and checks that the host calls it in
 * the right order and removes all its traces. The test and the module share one `ProbeOrders`
 * object through the system registry: the test sets how the module is to behave, and the module's
 * calls are collected in `calls`. After an unload or a refusal, `expectNothingLeft` compares the
 * process with its state before loading.
 */
#include <gtest/gtest.h>

#include <dlfcn.h>

#include <algorithm>

#include "framework/KivDatabaseData.h"
#include "host/HostSession.h"
#include "machine/Desktop.h"
#include "machine/Machine.h"
#include "machine/ModuleTable.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "modules/Probe/ProbeOrders.h"
#include "runtime/OxRxEvent.h"
#include "runtime/OxRxService.h"
#include "support/BuiltFile.h"

namespace {

const CString modulePath = fromMachinePath(builtFile("Probe.mox"));

class ModuleTest : public testing::Test {
protected:
    ModuleTest() { oxrxSysRegistry()->atPut(u"ProbeOrders", &orders); }

    // `RTLD_NOLOAD` finds the library only if it is already loaded, but still counts as one more
    // use. Without `dlclose` the check itself would keep the library in memory.
    static bool isInMemory() {
        void* library = dlopen(builtFile("Probe.mox").c_str(), RTLD_NOW | RTLD_NOLOAD);
        if (library) dlclose(library);
        return library != nullptr;
    }
    void expectNothingLeft() {
        EXPECT_FALSE(isInMemory());
        // Compares names and addresses of all classes, so a class that was replaced is noticed as
        // well as one that was left.
        EXPECT_EQ(oxrxClassDictionary()->newIterator(), classesBefore);
        EXPECT_TRUE(oxrxDynamicLinker()->applications().empty());
        EXPECT_EQ(kivDataManager(u"Probe130"), nullptr);
        EXPECT_EQ(Machine::current().modules.find(u"Probe.mox"), nullptr);
    }

    const ScopedFolder folder;
    HostSession host;
    ProbeOrders orders;
    // Filled after `host` is constructed, so the classes the host registers itself are part of the
    // comparison.
    const std::vector<std::pair<CString, OxRxObject*>> classesBefore = oxrxClassDictionary()->newIterator();
};

}  // namespace

TEST_F(ModuleTest, ModulesCanBeUnloadedAndLoadedAgain) {
    // Two names differ only in case and the third is really different, so neither the path nor the
    // file name alone can decide that the module is already loaded.
    const char* const copies[] = {"/Probe.mox", "/PROBE.MOX", "/Probe2.mox"};
    for (const char* const copy : copies) std::filesystem::copy_file(builtFile("Probe.mox"), folder.path + copy);
    OxRxClass* cached = nullptr;
    for (int load = 0; load < 2; ++load) {
        // Still holds the calls of the previous round's unloading.
        orders.calls.Empty();
        ASSERT_EQ(host.loadModule(modulePath), Quarn::eOk);
        EXPECT_EQ(orders.calls, u"attach init initPhase2 displays");
        const auto& reports = Machine::current().desktop.debugOutput;
        EXPECT_EQ(reports.back(), u"No texts for the resource module Missing90");
        EXPECT_TRUE(std::ranges::count(reports, u"No texts for the resource module Probe130")) << "its own";
        EXPECT_EQ(host.loadModule(modulePath), Quarn::eDuplicateKey);
        for (const char* const copy : copies)  // for example another release
            EXPECT_EQ(host.loadModule(fromMachinePath(folder.path + copy)), Quarn::eDuplicateKey) << copy;
        OxRxClass* leaf = oxrxFindOxRxClass(u"ProbeLeaf");
        ASSERT_NE(leaf, nullptr);
        // The first round compares the class with itself. The second requires the address of the
        // first round, so that a pointer kept across the reload stays valid.
        EXPECT_EQ(leaf, load ? cached : leaf);
        cached = leaf;
        const Module* module = Machine::current().modules.module(Machine::current().modules.find(u"Probe.mox"));
        ASSERT_NE(module, nullptr);
        ASSERT_TRUE(module->version->number);
        // The upper 16 bits hold 13 and the lower ones 1, which gives 851969.
        EXPECT_EQ(module->version->number->high, 13u << 16 | 1);

        orders.calls.Empty();
        EXPECT_EQ(host.unloadNewestModule(), Quarn::eOk);
        // The reverse of the loading order: what was begun last is ended first.
        EXPECT_EQ(orders.calls, u"noDisplays unloadPhase2 unload detach");
        expectNothingLeft();
    }
}

TEST_F(ModuleTest, ModulesMayCleanUpInDestructors) {
    for (const auto cleaner : {ProbeOrders::Cleaner::Application, ProbeOrders::Cleaner::StaticObject}) {
        orders.cleaner = cleaner;
        ASSERT_EQ(host.loadModule(modulePath), Quarn::eOk);
        orders.calls.Empty();
        EXPECT_EQ(host.unloadNewestModule(), Quarn::eOk);
        // The `deleted` calls come from destructors that run after `detach`, so `orders` has to
        // remain usable until the library is gone.
        EXPECT_EQ(orders.calls, u"noDisplays unloadPhase2 unload detach deleted deleted");
        expectNothingLeft();
    }
}

TEST_F(ModuleTest, UnloadingKeepsTheListenersOfOtherModules) {
    struct Listener : OxRxEventReactor {};
    auto listener = std::make_unique<Listener>();
    OxRxEventReactor* const freed = listener.get();
    oxrxEvent()->addReactor(freed);
    ASSERT_EQ(host.loadModule(modulePath), Quarn::eOk);
    // The listener is destroyed but stays registered. Unloading must keep its entry without
    // calling through it, and the check below compares only the address.
    listener.reset();
    EXPECT_EQ(host.unloadNewestModule(), Quarn::eOk);
    EXPECT_TRUE(oxrxEvent()->reactors.holds(freed));
}

TEST_F(ModuleTest, ARefusedModuleLeavesNothingBehind) {
    // How much is undone depends on how far loading got: a refused attach needs no `detach`, a
    // failed `init` needs only that, and a failed `initPhase2` needs the whole unloading sequence.
    // Except for the attach answer, the module's own error is returned unchanged.
    const struct {
        int attach;
        Quarn::ErrorStatus init, initPhase2, answer;
        const char16_t* calls;
    } cases[] = {
        {0, 0, 0, Quarn::eFileInternalErr, u"attach"},
        {1, 3, 0, 3, u"attach init detach"},
        {1, 0, 335, 335, u"attach init initPhase2 noDisplays unloadPhase2 unload detach"},
    };
    for (const auto& c : cases) {
        orders.attachAnswer = c.attach;
        orders.init = c.init;
        orders.initPhase2 = c.initPhase2;
        orders.calls.Empty();
        EXPECT_EQ(host.loadModule(modulePath), c.answer);
        EXPECT_EQ(orders.calls, c.calls);
        expectNothingLeft();
    }
    // The last case left 335 here, which would hide the exceptions tested next.
    orders.initPhase2 = Quarn::eOk;
    // The flags are never reset, so the order matters: `init` runs before `initPhase2` and its
    // exception comes first even though the other flag is still set.
    for (bool* const throws : {&orders.throwsInPhase2, &orders.throwsInInit}) {
        *throws = true;
        EXPECT_EQ(host.loadModule(modulePath), Quarn::eFileInternalErr);
        EXPECT_TRUE(std::ranges::count(Machine::current().desktop.debugOutput, u"The probe can't begin."));
        // Cleared so that the second round can't find the message of the first.
        Machine::current().desktop.debugOutput.clear();
        EXPECT_EQ(oxrxServiceDictionary()->at(u"ProbeService"), nullptr);
        expectNothingLeft();
    }

    // A class of the same name that belongs to someone else. The module must be refused, and
    // cleaning up after it must not remove this class.
    OxRxClass* const othersBase = newOxRxClass(u"ProbeBase", u"OxRxObject", 0, nullptr, nullptr, nullptr);
    EXPECT_EQ(host.loadModule(modulePath), Quarn::eDuplicateKey);
    EXPECT_EQ(oxrxFindOxRxClass(u"ProbeBase"), othersBase);
    // The test made this class, so no unloading would remove it.
    deleteOxRxClass(othersBase);

    EXPECT_EQ(host.loadModule(u"Z:\\no\\such.mox"), Quarn::eFileNotFound);
    // A library that isn't a module and a file that isn't a library get the same answer, unlike a
    // missing file.
    EXPECT_EQ(host.loadModule(fromMachinePath(builtFile("libquarnlayer.so"))), Quarn::eFileInternalErr);
    EXPECT_EQ(host.loadModule(fromMachinePath(builtFile("build.ninja"))), Quarn::eFileInternalErr);
}
