#include <gtest/gtest.h>

#include "framework/KivAppMox.h"
#include "framework/KivClassRecord.h"
#include "framework/KivDisplayRegistry.h"
#include "framework/KivEntryPoint.h"
#include "framework/KivPurge.h"
#include "framework/KivRegistry.h"
#include "framework/KivSettings.h"
#include "framework/KivSystemTools.h"
#include "machine/Machine.h"
#include "machine/TestMachine.h"
#include "runtime/HostMessages.h"

TEST(KivPurge, SkipsBlockedPurgersAndStopsAtTheFirstFailure) {
    struct Purger : KivDataPurger {
        Purger(int blocking, bool confirms, Quarn::ErrorStatus answer)
            : blocking(blocking), confirms(confirms), answer(answer) {}
        int findBlockingContent(OxDbDatabase*, int, bool) override { return blocking; }
        Quarn::ErrorStatus purgeDrawing(OxDbDatabase*, int, bool) override {
            ++runs;
            return answer;
        }
        bool confirmPurge(OxDbDatabase*, int) override { return confirms; }
        bool collectFaceEntities(OxDbDatabase*, OxArray<OxDbObjectId>&) override { return true; }
        int blocking;
        bool confirms;
        Quarn::ErrorStatus answer;
        int runs = 0;
    } refused{2, false, 0}, confirmed{1, true, 0}, failing{0, false, 18}, last{0, false, 0};

    KivPurgeManager manager;
    for (Purger* purger : {&refused, &confirmed, &failing, &last}) manager.add(purger);
    EXPECT_EQ(manager.purge(nullptr), Quarn::eContainerNotEmpty);
    EXPECT_EQ(refused.runs, 0);
    EXPECT_EQ(confirmed.runs, 1);
    EXPECT_EQ(last.runs, 0);

    manager.remove(&failing);
    EXPECT_FALSE(manager.holds(&failing));
    EXPECT_EQ(manager.purge(nullptr), Quarn::eOk);
    EXPECT_EQ(last.runs, 1);
}

TEST(KivPurge, HasNoManagerWhileServicesAreOff) {
    kivSetServicesAvailable(false);
    EXPECT_EQ(kivPurgeManager(), nullptr);
    kivSetServicesAvailable(true);
    EXPECT_NE(kivPurgeManager(), nullptr);
}

TEST(KivSettings, ReturnsTheDefaultIfAValueIsMissingOrHasAnotherType) {
    TestMachine machine;
    RegistryKey key = machine->registry.createKey(HKEY_CURRENT_USER, KivSettings::keyOf(u"Tools"));
    key.setNumber(u"On", 1);
    key.setNumber(u"Mode", static_cast<std::uint32_t>(-3));
    key.setText(u"Root", u"C:\\Tools");

    const KivSettings settings;
    EXPECT_TRUE(settings.readBool(u"Tools", u"On", false));
    EXPECT_EQ(settings.readInt(u"Tools", u"Mode", 0), -3);
    EXPECT_EQ(settings.readText(u"Tools", u"Root", u""), u"C:\\Tools");
    EXPECT_TRUE(settings.readBool(u"Tools", u"Root", true));
    EXPECT_EQ(settings.readText(u"Tools", u"Mode", u"none"), u"none");
    EXPECT_EQ(settings.readInt(u"Nowhere", u"Mode", 7), 7);
}

TEST(KivRegistryInfo, OpensItsKeyInItsScope) {
    TestMachine machine;
    KivRegistryInfo info(u"Software\\Draw");
    EXPECT_FALSE(info.open(RegistryAccess::Read));
    EXPECT_TRUE(info.writeDefault(u"Folder", u"C:\\", u"Paths"));
    EXPECT_EQ(info.open(RegistryAccess::Read, u"Paths").text(u"Folder"), CString(u"C:\\"));
    info.setScope(2);
    EXPECT_FALSE(info.open(RegistryAccess::Read));
}

TEST(KivAppMox, HasAKeyAndIsFoundByName) {
    TestMachine machine;
    int library = 0;
    Module module;
    module.path = u"C:\\Draw.mox";
    module.handle = &library;
    module.version.emplace().number = {13u << 16 | 6, 129u << 16};
    machine->modules.add(module);

    KivAppMox application(u"Draw130", &library, nullptr, u"Draw");
    EXPECT_EQ(application.version(), KivAppVersion(13, 6, 129, 0));
    EXPECT_EQ(application.version().text(), u"13.6.129.0");
    EXPECT_TRUE(application.registryKey());
    EXPECT_EQ(KivSystemTools::moduleInstance(u"Draw130"), &library);
    EXPECT_EQ(KivSystemTools::moduleInstance(u"Draw140"), nullptr);
}

TEST(KivEntryPoint, RefusesMessagesOutOfTurn) {
    KivAppMox application(u"Draw130", nullptr, nullptr, u"Draw");
    HostDrawingPacket packet{nullptr, 0};
    const struct {
        std::uint32_t message;
        bool isDone;
    } messages[] = {{2, false}, {5, false}, {1, true},  {1, false}, {3, false}, {2, true},  {3, true},
                    {5, false}, {4, true},  {4, false}, {5, true},  {5, false}, {6, false}, {1, true}};
    for (const auto& [message, isDone] : messages)
        EXPECT_EQ(kivEntryPoint(application, message, &packet) == 0, isDone) << message;
}

TEST(ClassRegistrations, AreFoundByCodeAndByNearestParent) {
    OxRxClass* mox = KivAppMox::desc();
    OxRxClass* service = OxRxService::desc();
    EXPECT_EQ(kivRegisterClassCode(mox, 50000), Quarn::eOk);
    EXPECT_EQ(kivRegisterClassCode(service, 50000), Quarn::eDuplicateKey);
    EXPECT_EQ(kivClassOfCode(50000), mox);
    kivUnregisterClassCode(mox);
    EXPECT_EQ(kivClassOfCode(50000), nullptr);

    kivRegisterDisplay(service, {u"Plan", u"Model"});
    EXPECT_EQ(kivDisplayNames(mox), (std::vector<CString>{u"Plan", u"Model"}));
    kivUnregisterDisplay(service);
    EXPECT_TRUE(kivDisplayNames(mox).empty());

    CString name;
    EXPECT_FALSE(kivClassDisplayName(mox, name));
    EXPECT_EQ(kivClassText(mox), u"KivAppMox");
}
