#include "SampleEntity.h"
#include "database/OxTransactionManager.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "projects/VyreDataShortcutKey.h"

namespace {

class EntityRecordTest : public EntityTest {
protected:
    // Opens the pipe for write, changes it, and ends the step.
    template <class Change>
    void edit(Change&& change) {
        {
            const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
            change(*pipe);
        }
        undoMark(&drawing);
    }
};

// Every change that is recorded by itself.
const std::pair<const char*, std::function<void(Pipe&)>> edits[] = {
    {"project object", [](Pipe& pipe) { pipe.setIsProjectObject(true); }},
    {"locked", [](Pipe& pipe) { pipe.setBool(kGeneralIsLocked, true); }},
    {"unlocked", [](Pipe& pipe) { pipe.setBool(kGeneralIsLocked, false); }},
    {"special flag", [](Pipe& pipe) { pipe.setSpecialFlag(true); }},
    {"tooltips", [](Pipe& pipe) { pipe.setShowsTooltips(false); }},
    {"project GUID",
     [](Pipe& pipe) {
         pipe.setProjectGuid({1, 2, 3, {4}});
     }},
    {"project version", [](Pipe& pipe) { pipe.setProjectVersion(7); }},
    {"edit count", [](Pipe& pipe) { pipe.setProjectObjectEditCount(8); }},
    {"name", [](Pipe& pipe) { pipe.setName(VyreAtom::findOrCreate(u"Pipe 1", VyreAttribute::kATOM)); }},
    {"description", [](Pipe& pipe) { pipe.setString(kGeneralDescription, u"From the well"); }},
    {"first attribute", [](Pipe& pipe) { pipe.setDouble(kWidth, 0.3); }},
    {"second attribute", [](Pipe& pipe) { pipe.setString(kLabel, u"DN 300"); }},
    {"third attribute", [](Pipe& pipe) { pipe.setInt(kLanes, 2); }},
    {"changed attribute", [](Pipe& pipe) { pipe.setDouble(kWidth, 0.5); }},
    {"removed attribute", [](Pipe& pipe) { EXPECT_TRUE(pipe.removeAttribute(kWidth)); }},
    {"fingerprints",
     [](Pipe& pipe) {
         pipe.impForWrite()->setFingerprints({{-1, 0x123456789A}, {2, 3}}, true);
     }},
    {"fewer fingerprints",
     [](Pipe& pipe) {
         pipe.impForWrite()->setFingerprints({{-1, 5}}, true);
     }},
    {"reference", [](Pipe& pipe) { pipe.impForWrite()->setFlag(VyreImpEnt::kIsDataReference, true); }},
    {"source of the reference",
     [](Pipe& pipe) {
         VyreDataShortcutKey key;
         key.shortcutFile = u"$\\well.xml";
         pipe.setDataShortcutKey(key, false);
     }},
    {"no reference", [](Pipe& pipe) { pipe.clearDataReference(); }},
    {"own data", [](Pipe& pipe) { pipe.assertWriteEnabled(), pipe.impForWrite()->length = 12; }},
};

}  // namespace

TEST_F(EntityRecordTest, EachEditIsUndoneAndRedoneToTheByte) {
    undoMark(&drawing);
    std::vector<DwgRecord> states{recordOf(id)};
    for (const auto& [_, change] : edits) {
        edit(change);
        states.push_back(recordOf(id));
    }
    for (int round = 0; round < 2; ++round) {
        for (std::size_t i = std::size(edits); i-- > 0;) {
            ASSERT_NE(states[i], states[i + 1]) << edits[i].first;
            EXPECT_TRUE(undo(&drawing));
            ASSERT_EQ(recordOf(id), states[i]) << "undone: " << edits[i].first;
        }
        for (std::size_t i = 0; i < std::size(edits); ++i) {
            EXPECT_TRUE(redo(&drawing));
            ASSERT_EQ(recordOf(id), states[i + 1]) << "redone: " << edits[i].first;
        }
    }
}

TEST_F(EntityRecordTest, ACommandIsUndoneAsAWhole) {
    undoMark(&drawing);
    const DwgRecord before = recordOf(id);
    edit([](Pipe& pipe) {
        for (const auto& [_, change] : edits) change(pipe);
    });
    const DwgRecord after = recordOf(id);
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(undo(&drawing));
        EXPECT_EQ(recordOf(id), before);
        EXPECT_TRUE(redo(&drawing));
        EXPECT_EQ(recordOf(id), after);
    }
}

TEST_F(EntityRecordTest, AnAbortedTransactionLeavesNoTrace) {
    edit([](Pipe& pipe) { pipe.setDouble(kWidth, 1); });
    const DwgRecord before = recordOf(id);
    OxTransactionManager& transactions = drawing.transactions();
    transactions.startTransaction();
    VyreDbEntity* entity = nullptr;
    ASSERT_EQ(VyreDbEntity::openObjectInTransaction(entity, id, OxDb::kForWrite), Quarn::eOk);
    for (const auto& [_, change] : edits) change(dynamic_cast<Pipe&>(*entity));
    transactions.abortTransaction();
    EXPECT_EQ(recordOf(id), before);
}
