#include "frame/base/HostProductRegistry.h"
#include "frame/base/VyreRegisteredInstance.h"
#include "frame/base/VyreRegistryInfo.h"
#include "frame/base/VyreSysVarToggle.h"
#include "frame/base/VyreUndoDisabler.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Files.h"
#include "machine/Paths.h"
#include "machine/TestMachine.h"
#include "resources/KivResMgr.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"

static const CString product = u"Software\\Vantoro\\Quarnix\\R24.3\\QUARN-7101:409";

TEST(HostProductRegistry, StoresValuesBelowTheHostsKeys) {
    TestMachine machine;
    EXPECT_TRUE(setHostProductRegistryString(u"Part", u"name", true, false, u"kerb"));
    EXPECT_TRUE(setHostProductRegistryDword(u"Part", u"count", false, true, 7));
    EXPECT_EQ(machine->registry.text(HKEY_CURRENT_USER, product + u"\\Part", u"name"), u"kerb");
    EXPECT_EQ(machine->registry.number(HKEY_LOCAL_MACHINE, product + u"\\Applications\\Part", u"count"), 7u);

    CString text = u"before";
    std::uint32_t number = 0, type = 0, size = 2;
    EXPECT_FALSE(getHostProductRegistryString(u"Part", u"name", false, false, text));
    EXPECT_EQ(text, u"before");
    EXPECT_TRUE(getHostProductRegistryString(u"Part", u"name", true, false, text));
    EXPECT_EQ(text, u"kerb");
    EXPECT_TRUE(getHostProductRegistryDword(u"Part", u"count", false, true, number));
    EXPECT_EQ(number, 7u);
    EXPECT_FALSE(getHostProductRegistryValue(u"Part", u"count", false, true, type, size, &number));
    EXPECT_EQ(size, 4u);

    machine->registry.refuseValues(HKEY_CURRENT_USER, product + u"\\Part");
    EXPECT_FALSE(setHostProductRegistryDword(u"Part", u"count", true, false, 7));

    // Without a host, the path of the key isn't known.
    hideHostApplicationServices(true);
    EXPECT_FALSE(setHostProductRegistryDword(u"Other", u"count", true, false, 7));
    hideHostApplicationServices(false);
}

// Tests the registry entries that the installer adds so that the host finds the module.
TEST(HostProductRegistry, ContainsTheModuleAfterInstallation) {
    const TestMachine machine;
    const auto entries = readWholeFile(fromMachinePath((KivResMgr::folder() / "VyrevBase130.19500.json").native()));
    ASSERT_TRUE(entries && writeWholeFile(u"C:\\entries.json", *entries));
    Registry registry;
    registry.storeIn(u"C:\\entries.json");
    const CString application = product + u"\\Applications\\VyrevBase130";
    EXPECT_EQ(registry.number(HKEY_LOCAL_MACHINE, application, u"LOADCTRLS"), 13u);
    EXPECT_EQ(registry.text(HKEY_LOCAL_MACHINE, application, u"LOADER"), u"VyrevBase.mox");
}

TEST(HostProductRegistry, StoresPreferencesInTheProfile) {
    TestMachine machine;
    const CString key = product + u"\\Profiles\\Geoforma\\Preferences\\VyreUiModel\\LandXML";
    EXPECT_EQ(getCurrentProfileKey(), product + u"\\Profiles\\Geoforma");
    EXPECT_TRUE(setLandXmlPreferenceString(u"unit", u"metre"));
    EXPECT_TRUE(setLandXmlPreferenceDword(u"surfaces", true));
    EXPECT_EQ(machine->registry.text(HKEY_CURRENT_USER, key, u"unit"), u"metre");
    EXPECT_EQ(machine->registry.number(HKEY_CURRENT_USER, key, u"surfaces"), 1u);
    machine->registry.refuseValues(HKEY_CURRENT_USER, key);
    EXPECT_FALSE(setLandXmlPreferenceDword(u"surfaces", false));
}

TEST(HostProductRegistry, DeterminesTheEditionFromTheProductCode) {
    const struct {
        const char16_t* key;
        int kind;
    } cases[] = {{u"QUARN-7100:409", 1},     {u"QUARN-7101:409", 1},
                 {u"QUARN-7102:409", 2},     {u"QUARN-7118:409", 3},
                 {u"QUARN-7105:409", 0},     {u"QUARN-24242424:24242424", 1},
                 {u"QUARN-24242424:409", 0}, {u"quarn-606348324:24242424", 2},
                 {u"QUARN-FFFFFF01:409", 0}, {u"", 0}};
    for (const auto& c : cases) EXPECT_EQ(hostProductKindOf(c.key), c.kind) << utf8Of(c.key);
    EXPECT_EQ(getHostProductKind(), 1);
}

TEST(VyreRegistryInfo, PrefersTheValueOfTheUser) {
    TestMachine machine;
    VyreRegistryInfo info(u"Software\\Part", 2);
    const auto read = [&] { return info.getString(u"Sub", u"path", u"default", true); };
    EXPECT_EQ(read(), u"default");
    EXPECT_EQ(machine->registry.text(HKEY_LOCAL_MACHINE, u"Software\\Part\\Sub", u"path"), u"default");
    RegistryKey machines = machine->registry.createKey(HKEY_LOCAL_MACHINE, u"Software\\Part\\Sub");
    RegistryKey users = machine->registry.createKey(HKEY_CURRENT_USER, u"Software\\Part\\Sub");
    machines.setText(u"path", u"%ProgramData%");
    EXPECT_EQ(read(), u"%ProgramData%");
    users.setValue(u"path", REG_EXPAND_SZ, u"%ProgramData%", 28);
    EXPECT_EQ(read(), u"C:\\ProgramData");
    users.setNumber(u"path", 5);
    EXPECT_EQ(read(), u"");
    EXPECT_EQ(info.scope(), 2);
}

class VyreUndoDisablerTest : public DrawingTest {};

TEST_F(VyreUndoDisablerTest, RestoresTheFormerState) {
    {
        const VyreUndoDisabler outer(nullptr);
        { const VyreUndoDisabler inner(&drawing); }
        EXPECT_TRUE(drawing.isUndoRecordingDisabled());
    }
    EXPECT_FALSE(drawing.isUndoRecordingDisabled());
}

TEST(VyreSysVarToggle, IsOnOnlyIfTheValueIsOne) {
    const VyreSysVarToggle toggle(u"FOLLOW");
    for (const auto& [value, isOn] : {std::pair{0, false}, {1, true}, {2, false}}) {
        oxedSetVar(u"FOLLOW", OxEd::kInt16, value);
        EXPECT_EQ(toggle.isOn(), isOn) << value;
    }
    oxedRemoveVar(u"FOLLOW");
    EXPECT_FALSE(toggle.isOn());
}

TEST(VyreRegisteredInstance, IsInTheSetUntilItIsDestroyed) {
    const std::size_t before = VyreRegisteredInstance::instances().size();
    VyreRegisteredInstance first;
    {
        const VyreRegisteredInstance second = first;
        EXPECT_EQ(VyreRegisteredInstance::instances().size(), before + 2);
    }
    EXPECT_TRUE(VyreRegisteredInstance::instances().contains(&first));
    EXPECT_EQ(VyreRegisteredInstance::instances().size(), before + 1);
}
