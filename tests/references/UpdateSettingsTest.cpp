// Settings for the update of references. They are read only once, so each test needs a process of its own.

#include "ReferenceTest.h"
#include "Utils/FreshProcess.h"
#include "Utils/ModuleText.h"
#include "Utils/messages/VyreEventLog.h"
#include "editor/CommandLine.h"
#include "editor/SystemVariables.h"
#include "framework/KivSettings.h"
#include "machine/Machine.h"
#include "machine/Registry.h"
#include "projects/ReferenceSynchronization.h"

// Stands for the pipe networks of another module. Whether a reference to one is out of date depends on a separate
// attribute.
class VyreDbNetworkBase : public VyreDbRoadSign {
    VYRE_DECLARE_CLASS(VyreDbNetworkBase);
};
VYRE_DEFINE_CLASS(VyreDbNetworkBase, VyreDbRoadSign, .creator = oxrxCreate<VyreDbNetworkBase>,
                  .dxfName = u"TEST_NETWORK")

namespace {

// Tests that choose a registry value run their body in a fresh process, where nothing has read the
// settings yet. The pipe-network test changes a system variable instead and runs in the test
// process itself.
class UpdateSettingsTest : public ReferenceTest {
protected:
    static void choose(const CString& key, const char16_t* name, std::uint32_t value) {
        ASSERT_TRUE(Machine::current().registry.createKey(HKEY_CURRENT_USER, key).setNumber(name, value));
    }
    // The value has to be written before anything in the process asks for the mode. The check also
    // fails if an earlier read has already fixed another mode.
    static void chooseFingerprints(std::uint32_t mode) {
        choose(kivRegistryKey(vyreResourceModule) + u"\\VyrevBase130\\Performance", u"UseFingerPrint", mode);
        EXPECT_EQ(getFingerprintMode(), mode);
    }
    // Changes the text of a reference. Afterwards, the text shows whether the reference has copied its source's data
    // again.
    static void change(OxDbObjectId id, const char16_t* text = u"own") {
        const SmartObject<VyreDbRoadSign> sign(id, OxDb::kForWrite);
        sign->setString(kSignText, text);
        // Without this, a synchronization could pass over the reference as already done, and the
        // text "own" would prove nothing about the settings.
        sign->impForRead()->referenceKey()->isSynchronized = false;  // as after reading the drawing
    }
    static CString textOf(OxDbObjectId id) { return OpenedObject<VyreDbRoadSign>(id)->getString(kSignText); }
};

}  // namespace

TEST_F(UpdateSettingsTest, CanExcludeReferencesThatAreMarkedByAttribute) {
    inFreshProcess([this] {
        chooseFingerprints(0);
        drawing = host().newDocument();
        const OxDbObjectId byFlag = addReference(Form::Flag, *drawing), other = addReference(Form::Attribute, *drawing);
        VyreDataShortcuts::synchronizeReferences(drawing);
        EXPECT_EQ(stateOf(byFlag), State(1, false, u"Stop"));
        // Still has its text "?" and status 3: with mode 0, nothing was copied to it.
        EXPECT_EQ(stateOf(other), State(3, false, u"?"));
    });
}

TEST_F(UpdateSettingsTest, CanUpdateAllReferencesEachTime) {
    inFreshProcess([this] {
        chooseFingerprints(1);
        drawing = host().newDocument();
        reference = addReference(Form::Attribute, *drawing);
        for (int time = 0; time < 2; ++time) {
            VyreDataShortcuts::synchronizeReferences(drawing);
            EXPECT_EQ(state(), State(1, false, u"Stop"));
            // Nothing is published between the rounds, so the second one finds Stop only if the
            // update copies data that is already current.
            change(reference);
        }
    });
}

TEST_F(UpdateSettingsTest, CanLogTheUpdate) {
    // Static, so that the lambda for the sink can use it without a capture.
    static CString printed;
    inFreshProcess([this] {
        choose(u"Software\\Vantoro\\Quarnix", u"DRefDisplayMsg", 1);
        drawing = host().newDocument();
        ASSERT_EQ(host().saveDocumentAs(drawing, u"C:\\Job\\plan.dwg"), Quarn::eOk);
        addReference(Form::Attribute, *drawing);
        const CommandLineSink former = setCommandLineSink([](const CString& text) { printed += text; });
        VyreDataShortcuts::synchronizeReferences(drawing);
        setCommandLineSink(former);

        const CString end = CString(u'=', 36) + u"\r\n", start = u"\r\n  <== C:\\Job\\plan.dwg\r\n";
        const auto& events = VyreEventLog::getDatabaseEventLog(drawing)->entries();
        // With fewer than two entries, size() - 2 would wrap around to a huge index.
        ASSERT_GE(events.size(), 2u);
        EXPECT_EQ(events[events.size() - 2]->message, start + u"\r\n  <== C:\\Job\\source.dwg\r\n\t : Main\r\n" + end);
        // Pipe networks get an entry of their own after the other references. The drawing has
        // none, so only the start and end lines are in it.
        EXPECT_EQ(events.back()->message, start + end) << "of pipe networks";
        EXPECT_EQ(events.back()->severity, VyreEventLogEntry::information);
        EXPECT_GE(printed.Find(u"\t : Main\r\n"), 0);
    });
}

TEST_F(UpdateSettingsTest, IncludeASeparateSettingForPipeNetworks) {
    constexpr std::uint32_t changeMark = 0x1305C191;
    // The class must be registered and the hierarchy rebuilt before make() creates the first
    // object of it.
    VyreDbNetworkBase::rxInit();
    oxrxBuildClassHierarchy();
    const auto make = [](OxDbDatabase& to) {
        auto* const network = new VyreDbNetworkBase;
        network->setInt64(changeMark, 1);
        OxDbObjectId id;
        EXPECT_EQ(transAddToModelSpace(id, network, &to), Quarn::eOk);
        // From here on the database owns the network, so it is closed and not deleted.
        network->close();
        return id;
    };
    published = make(source);
    publish(u"Stop");
    drawing = host().newDocument();
    reference = make(*drawing);
    {
        VyreDataShortcutKey shown = key();
        shown.objectType = u"VyreDbNetwork";
        const SmartObject<VyreDbRoadSign> network(reference, OxDb::kForWrite);
        network->setDataReferenceFlags(false, true, false);
        network->setDataShortcutKey(shown, false);
    }
    VyreDataShortcuts::synchronizeReferences(drawing);
    ASSERT_EQ(state(), State(1, false, u"Stop"));

    enum Change { Nothing, Mark, Text };
    struct Case {
        std::int16_t mode;
        Change change;
        bool isTaken;
    };
    // Counts up with each changed mark. In the fourth row, the reference is given 1 and the source
    // 2, which mode 0 ignores; in the fifth they have 2 and 3, which mode 1 takes as a change.
    // Mode 2 copies even without one, and a new text is copied even with mode 0.
    std::int64_t mark = 1;
    for (const auto& [mode, changed, isTaken] : {Case{0, Nothing, false},
                                                 {1, Nothing, false},
                                                 {2, Nothing, true},
                                                 {0, Mark, false},
                                                 {1, Mark, true},
                                                 {2, Mark, true},
                                                 {0, Text, true}}) {
        SCOPED_TRACE(testing::Message() << "mode " << mode << ", change " << changed);
        oxedSetVar(u"PipeNetworkSyncMode", OxEd::kInt16, mode);
        // Brings the reference's mark level with the source's, whatever the previous row left, so
        // only this row's change can make a difference.
        SmartObject<VyreDbRoadSign>(reference, OxDb::kForWrite)->setInt64(changeMark, mark);
        if (changed == Mark) SmartObject<VyreDbRoadSign>(published, OxDb::kForWrite)->setInt64(changeMark, ++mark);
        if (changed != Nothing) publish(changed == Text ? u"Go" : u"Stop");
        change(reference);
        VyreDataShortcuts::synchronizeReferences(drawing);
        EXPECT_EQ(textOf(reference) != u"own", isTaken);
        EXPECT_EQ(std::get<0>(state()), 1u);
    }
    // Later tests in this process would otherwise run with mode 0 of the last row.
    oxedSetVar(u"PipeNetworkSyncMode", OxEd::kInt16, 1);
}
