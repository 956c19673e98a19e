/*
 * Checks the host's dictionaries, its service registry, the notification of reactors, the heap
 * functions and the text of error codes. Dictionaries, reactor lists and the system registry share
 * one theme: callers hold on to ids, iterators and pointers while the content changes or the
 * runtime restarts, and these must stay usable. The system registry and the heap are shared by the
 * whole process, so tests put the registry back in order and compare block counts with the count
 * at their start.
 */
#include <gtest/gtest.h>

#include "runtime/HostRuntime.h"
#include "runtime/OxHeap.h"
#include "runtime/OxRxEvent.h"
#include "runtime/OxRxService.h"

TEST(OxRxDictionary, KeepsTheIdOfARemovedName) {
    OxRxDictionary dictionary;
    OxRxService first, second;
    // 0 means that there is no entry, so it is never the id of one.
    EXPECT_EQ(dictionary.idAt(u"a"), 0u);
    EXPECT_EQ(dictionary.atPut(u"a", &first), nullptr);
    const std::uint32_t id = dictionary.idAt(u"a");
    EXPECT_EQ(dictionary.at(id), &first);
    EXPECT_EQ(dictionary.at(u"A"), nullptr);

    EXPECT_EQ(dictionary.remove(u"a"), &first);
    EXPECT_EQ(dictionary.at(id), nullptr);
    EXPECT_EQ(dictionary.idAt(u"a"), 0u);
    // idAt needs an entry, but idFor gives the id reserved for a name with or without one.
    EXPECT_EQ(dictionary.idFor(u"a"), id) << "even without an entry";
    // Another name is added first, so "a" would get a different id if the id of a removed name
    // were used again.
    dictionary.atPut(u"b", &first);
    dictionary.atPut(u"a", &second);
    EXPECT_EQ(dictionary.at(id), &second);
    EXPECT_EQ(dictionary.atPut(u"a", &first), &second);
}

TEST(OxRxDictionary, CanBeChangedWhileIterating) {
    OxRxDictionary dictionary;
    OxRxService service;
    for (const char16_t* name : {u"c", u"a", u"b"}) dictionary.atPut(name, &service);
    CString walked;
    // The iterator walks a copy sorted by name. Removing "b" and adding "d" in the first step
    // therefore changes nothing, and the walk gives "abc" although the names were put in as c, a,
    // b. Afterwards the dictionary holds a, c and d.
    for (const auto& [name, object] : dictionary.newIterator()) {
        dictionary.remove(u"b");
        dictionary.atPut(u"d", &service);
        walked += name;
    }
    EXPECT_EQ(walked, u"abc");
    EXPECT_EQ(dictionary.newIterator().size(), 3u);
}

TEST(SystemRegistry, ContainsTheHostsEntriesAfterEachStart) {
    OxRxDictionary* const registry = oxrxSysRegistry();
    // The id is taken once, before any restart, and must lead to the service dictionary after a
    // restart too.
    const std::uint32_t services = registry->idAt(u"ServiceDictionary");
    for (int start = 0; start < 2; ++start) {
        EXPECT_EQ(oxrxCast<OxRxDictionary>(registry->at(u"ClassDictionary")), oxrxClassDictionary());
        EXPECT_EQ(registry->at(services), oxrxServiceDictionary());
        EXPECT_EQ(oxrxCast<OxRxDynamicLinker>(registry->at(u"DynamicLinker")), oxrxDynamicLinker());
        EXPECT_EQ(oxrxCast<OxRxEvent>(registry->at(u"OxRxEvent")), oxrxEvent());
        endRuntime();
        // Runs after the second round as well, so the runtime is started again for the checks
        // below and for later tests.
        startRuntime();
    }
    hideSysRegistry(true);
    EXPECT_EQ(oxrxSysRegistry(), nullptr);
    // Hiding affects only what oxrxSysRegistry returns. It must be undone here, or later tests
    // would get null.
    hideSysRegistry(false);
    EXPECT_EQ(oxrxSysRegistry(), registry);
}

TEST(OxRxService, IsFoundByTheKeyOfItsType) {
    // The key has the form of a type name in Microsoft's C++ runtime, where ".?AV" marks a class
    // and ".?AU" a struct. The second argument selects the struct.
    EXPECT_EQ(oxrxTypeKey(u"VyreBaseServices"), u".?AVVyreBaseServices@@");
    EXPECT_EQ(oxrxTypeKey(u"Helper", true), u".?AUHelper@@");

    oxrxRegisterService(u"Points");
    OxRxService* service = oxrxRegisterService(u"Points");  // replaces and deletes the first service
    service->removeDependency();
    service->addDependency();
    EXPECT_EQ(service->dependencyCount(), 1);
    // Removing a service only takes it out of the dictionary and returns it, so the caller has to
    // delete it.
    EXPECT_EQ(oxrxServiceDictionary()->remove(u"Points"), service);
    delete service;
}

TEST(ReactorList, CanBeChangedDuringANotification) {
    struct Listener : OxRxEventReactor {
        explicit Listener(char16_t name) : name(name) {}
        char16_t name;
    } a(u'a'), b(u'b'), c(u'c'), late(u'l');
    OxRxEvent event;
    // `a` is added twice but listed once, as it is called only once below.
    for (auto* listener : {&a, &b, &c, &a}) event.addReactor(listener);

    CString called;
    const auto notify = [&](auto&& meanwhile) {
        called.Empty();
        event.reactors.notify([&](OxRxEventReactor& reactor) {
            // The cast is valid because only Listeners are added to this event.
            called += static_cast<Listener&>(reactor).name;
            meanwhile();
        });
    };
    // `a` removes itself and `b` while it is being called. `b` is then skipped although its turn
    // was still to come, `c` is called, and `late` has to wait for the next notification. The
    // action runs again during the call of `c`, so `late` is added twice but still called once.
    notify([&] {
        event.removeReactor(&a);
        event.removeReactor(&b);
        event.addReactor(&late);
    });
    EXPECT_EQ(called, u"ac");
    notify([] {});
    EXPECT_EQ(called, u"cl");
}

TEST(OxHeap, FailsOnRequestAndCountsItsBlocks) {
    const long before = oxHeapBlocksInUse();
    // Counts from here, across both pairs of functions: the second allocation fails and the third
    // works again.
    oxHeapFailAt(2);
    void* first = oxHeapAlloc(16);
    EXPECT_EQ(oxdbAlloc(16), nullptr);
    void* third = oxdbAlloc(16);
    EXPECT_EQ(oxHeapBlocksInUse(), before + 2);
    oxHeapFree(first);
    oxdbFree(third);
    EXPECT_EQ(oxHeapBlocksInUse(), before);
}

TEST(OxHeap, NeverReturnsOverlappingBlocks) {
    std::vector<std::pair<char*, std::size_t>> blocks;
    for (int round = 0; round < 2; ++round) {  // the second round reuses freed memory
        // All 90,000 blocks of a round are held at once, so an overlap between sizes shows too.
        for (const std::size_t size : {0, 1, 8, 9, 24, 25, 1016, 1017, 5000})
            for (int i = 0; i < 10000; ++i) {
                auto* const block = static_cast<char*>(oxHeapAlloc(size));
                ASSERT_EQ(reinterpret_cast<std::uintptr_t>(block) % alignof(std::max_align_t), 0u);
                // Fills the block with the low byte of its own index, so block 300 gets 44. A
                // block that overlaps an earlier one overwrites bytes there, and the count below
                // comes out too small.
                std::fill_n(block, size, static_cast<char>(blocks.size()));
                blocks.emplace_back(block, size);
            }
        for (std::size_t i = 0; i < blocks.size(); ++i) {
            const auto [block, size] = blocks[i];
            EXPECT_EQ(std::count(block, block + size, static_cast<char>(i)), static_cast<std::ptrdiff_t>(size)) << i;
            // Freed right after its own check, so anything the heap writes into a free block can't
            // spoil a check unless blocks overlap.
            oxHeapFree(block);
        }
        blocks.clear();
    }
}

TEST(ErrorStatus, IsShownByNameOrNumber) {
    EXPECT_EQ(quarnErrorStatusText(Quarn::eDuplicateKey), u"eDuplicateKey");
    EXPECT_EQ(quarnErrorStatusText(0xFFFFFFFF), u"eLastCode");
    // A number without a name is shown in decimal.
    EXPECT_EQ(quarnErrorStatusText(506), u"506");
}
