#include <gtest/gtest.h>

#include "runtime/OxRxDictionary.h"
#include "utilities/SharedUtilities.h"
#include "utilities/Stopwatch.h"
#include "utilities/SubEntServicesStandIn.h"
#include "utilities/VyreProgress.h"
#include "utilities/VyreToggle.h"

TEST(VyreProgress, TaskIsUnchangedWhileTheDisplayIsDisabled) {
    // Ended tasks stay in a shared list, and the counts below need it to be empty.
    VyreProgress::ended().clear();
    VyreProgress::setProgressTaskStart(u"Outer", 10);
    for (int i = 0; i < 3; ++i) VyreProgress::incProgressStatus();

    // While the display is disabled, even the end of a task is ignored. Otherwise it would close
    // Outer, which was started before.
    VyreProgress::setProgressEnabled(false);
    VyreProgress::setProgressTaskStart(u"Hidden", 5);
    VyreProgress::incProgressTaskStatus();
    VyreProgress::setProgressTaskStatus(4);
    VyreProgress::setProgressEnd();
    VyreProgress::setProgressEnabled(true);

    ASSERT_NE(VyreProgress::shown(), nullptr);
    EXPECT_EQ(VyreProgress::shown()->title, u"Outer");
    EXPECT_EQ(VyreProgress::shown()->total, 10);
    EXPECT_EQ(VyreProgress::position(), 3);

    VyreProgress::setProgressTaskStart(u"Inner", 0);
    VyreProgress::incProgressTaskStatus();
    VyreProgress::setProgressEnd();
    // Inner has ended, so the position is that of Outer again: 3 + 4 = 7.
    VyreProgress::setProgressTaskStatus(VyreProgress::position() + 4);
    VyreProgress::setProgressEnd();
    // No task is left, so this extra call does nothing and adds no ended task.
    VyreProgress::setProgressEnd();

    VyreProgress::setProgressTaskStart(u"Long", 1000);
    for (int i = 0; i < 1000; ++i) VyreProgress::incProgressStatus();
    // Only 20 of the 1000 steps are recorded, one for every 50 on average, although the position
    // itself stays exact.
    EXPECT_EQ(VyreProgress::shown()->positions.size(), 20u);
    EXPECT_EQ(VyreProgress::position(), 1000);
    VyreProgress::setProgressEnd();

    // Inner ended before Outer, and Long came last. Hidden was never started, so it is missing.
    ASSERT_EQ(VyreProgress::ended().size(), 3u);
    EXPECT_EQ(VyreProgress::ended()[0].title, u"Inner");
    EXPECT_EQ(VyreProgress::ended()[1].positions, (std::vector<std::int64_t>{1, 2, 3, 7}));
    EXPECT_EQ(VyreProgress::shown(), nullptr);
}

TEST(SharedUtilities, FailsUntilAMakerIsInstalled) {
    SharedUtilities& utilities = sharedUtilities(true);
    int made = 0;
    // The pointer starts out non-null to show that a failed call clears it.
    void* object = &made;
    EXPECT_LT(utilities.makeObject(u"C:\\a", 16, nullptr, object), 0);
    EXPECT_EQ(object, nullptr);

    utilities.maker = [&](const CString& path, std::int32_t kind, void* argument, void*& result) {
        // The path has 4 characters, so with kind 16 the result is 20, which proves that both
        // arguments arrive.
        made = path.GetLength() + kind;
        result = argument;
        return 0;
    };
    utilities.releaser = [&](void*) { made = 0; };
    EXPECT_EQ(utilities.makeObject(u"C:\\a", 16, &made, object), 0);
    EXPECT_EQ(made, 20);
    EXPECT_EQ(object, &made);
    utilities.releaseObject(object);
    EXPECT_EQ(made, 0);

    sharedUtilities(false).close();
    EXPECT_FALSE(sharedUtilities(false).isOpen());
    EXPECT_TRUE(sharedUtilities(true).isOpen());
    // The handlers refer to a local variable of this test, so they must be removed before it goes
    // out of scope.
    utilities.maker = nullptr;
    utilities.releaser = nullptr;
}

TEST(VyreToggle, FeaturesAreOffUntilSet) {
    using Feature = VyreFeatureToggles::AFEvaluation;
    EXPECT_FALSE(VyreFeatureToggles::isOn(Feature(0)) || VyreFeatureToggles::isOn(Feature(1)));
    VyreFeatureToggles::set(Feature(1), true);
    EXPECT_TRUE(VyreFeatureToggles::isOn(Feature(1)) && !VyreFeatureToggles::isOn(Feature(0)));
    // The switch is shared by the whole process, so it is turned off again.
    VyreFeatureToggles::set(Feature(1), false);
    EXPECT_FALSE(VyreFeatureToggles::isOn(Feature(1)));
}

TEST(Stopwatch, MeasuresTheTimeSinceItsCreation) {
    const Stopwatch watch;
    while (watch.microseconds() < 2000) {
    }
    EXPECT_GE(watch.milliseconds(), 2);
}

TEST(SubEntServices, IsRegisteredWhileItExistsAndRecordsItsUse) {
    const CString key = u".?AVVyreSubEntServices@@";
    const OxDbObjectId id(5);
    {
        // The object registers itself when it is made and leaves the registry at the end of this
        // block.
        SubEntServicesStandIn standIn;
        auto* services = oxrxCast<VyreSubEntServices>(oxrxSysRegistry()->at(key));
        ASSERT_EQ(services, &standIn);

        EXPECT_EQ(services->findRecord(id, false), nullptr);
        SubEntRecord* record = services->makeRecord(id);
        record->indices.insert(0);
        services->makeRecord(OxDbObjectId(6));
        // Making a second record must not move the first, since callers keep the pointer.
        EXPECT_EQ(services->findRecord(id, false), record);
        services->releaseRecord(id);
        EXPECT_EQ(services->findRecord(id, false), nullptr);

        EXPECT_EQ(services->lock(id, 4), Quarn::eOk);
        const std::uint64_t token = services->beginEdit(id);
        EXPECT_TRUE(services->switchEditing(false));
        // The result tells whether the state changed, so a repeated call returns false.
        EXPECT_FALSE(services->switchEditing(false));
        // Pausing the edit doesn't release the lock.
        EXPECT_EQ(services->lockMode(id), 4u);
        EXPECT_TRUE(services->switchEditing(true));
        services->endEdit(token);
        EXPECT_EQ(services->unlock(id), Quarn::eOk);
        EXPECT_TRUE(standIn.locks.empty() && standIn.edits.empty() && !standIn.isEditing);
    }
    EXPECT_EQ(oxrxSysRegistry()->at(key), nullptr);
}
