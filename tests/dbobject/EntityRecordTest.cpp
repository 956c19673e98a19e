/*
 * Checks the record of an entity, the list of typed values that it writes to a drawing, through
 * undo, redo, an aborted transaction, saving, copying, and reading of old, newer and damaged data.
 * Several tests apply the table of edits to the pipe with the fixture's id and compare the records
 * before and after. The order of the table matters: removing an attribute, an offset or a
 * reference needs the earlier entry that sets it. For old data, a helper writes the fields as a
 * given release did, and a player feeds them to the reading code.
 */
#include "SampleEntity.h"
#include "database/OxDbProxy.h"
#include "database/OxTransactionManager.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "projects/base/VyreDataShortcutKey.h"

namespace {

class EntityRecordTest : public EntityTest {
protected:
    // Opens the pipe for write and changes it. The change is an undo step of its own.
    template <class Change>
    void edit(Change&& change) {
        {
            // The inner block ends the life of pipe before the mark is set, so this function no
            // longer holds the entity open for write when the undo step ends.
            const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
            change(*pipe);
        }
        undoMark(&drawing);
    }
};

// Changes of all kinds that undo reverses.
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
         // Replaces the whole set instead of merging into it: the entry with key 2 from the edit
         // before must be gone, and the test of saving expects just {-1, 5}.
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
    {"offset",
     [](Pipe& pipe) {
         pipe.setOffset(4, {1, 2, 0}, false);
     }},
    {"removed offset", [](Pipe& pipe) { pipe.impForWrite()->removeOffset(4); }},
    {"fields of the class",
     [](Pipe& pipe) { pipe.impForWrite()->setLength(12), pipe.impForWrite()->setMaterial(u"clay"); }},
    {"list in the class",
     [](Pipe& pipe) {
         pipe.impForWrite()->addJoint({Joint::Kind::Welded, 2.5, {}});
     }},
    {"script parameter of the class", [](Pipe& pipe) { pipe.impForWrite()->nameDepth(u"Depth of cover"); }},
    {"attribute in the class", [](Pipe& pipe) { pipe.impForWrite()->setLoad(kWidth, 40); }},
    {"feature anchor in the class",
     [](Pipe& pipe) {
         pipe.impForWrite()->setTrench({7, {}});
     }},
};

}  // namespace

// Walks the table back and forth one step at a time. There is one state more than there are edits:
// states[i] is the record before edit i, and states[i + 1] is the record after it. The second
// round shows that undo and redo leave behind steps that work again.
TEST_F(EntityRecordTest, IsRestoredExactlyByUndoAndRedo) {
    // Separates edit 0 from whatever was done to the drawing before; otherwise the first undo step
    // could contain more than that edit.
    undoMark(&drawing);
    std::vector<DwgRecord> states{recordOf(id)};
    for (const auto& [_, change] : edits) {
        edit(change);
        states.push_back(recordOf(id));
    }
    for (int round = 0; round < 2; ++round) {
        // The condition compares before it decrements, so the body sees the last index down to 0
        // and the unsigned i isn't used after it wraps.
        for (std::size_t i = std::size(edits); i-- > 0;) {
            // An edit without effect on the record would make the comparison after undo pass for
            // nothing. A new entry must therefore change the state left by its predecessor, as
            // "unlocked" does after "locked".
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

// A class can record a single value instead of its whole state. Here turn(4) writes the old value
// 0 and sets 4. Undo reads the 0 and calls turn(0), which writes 4 in its turn. Redo reads that 4
// and sets it again.
TEST_F(EntityRecordTest, LetsAClassWriteItsOwnUndoRecords) {
    struct Valve : Pipe {
        void turn(std::int32_t to) {
            recordUndoClass();
            // The old value must be written before the assignment below overwrites it. If there is
            // no filer, the value changes without a record.
            if (OxDbDwgFiler* const filer = getUndoFilerForPartialUndo(this)) filer->writeInt32(turns);
            turns = to;
        }
        Quarn::ErrorStatus applyPartialUndo(OxDbDwgFiler* filer, OxRxClass* recorder) override {
            // What another class recorded has a different layout, so it is passed on to the base
            // class before anything is read from the filer.
            if (recorder != isA()) return Pipe::applyPartialUndo(filer, recorder);
            std::int32_t former = 0;
            // Going through turn, instead of assigning the member, records the present value
            // again. Without that, redo would have nothing to read.
            if (!filer->readInt32(former)) turn(former);
            return filer->filerStatus();
        }
        std::int32_t turns = 0;
    };
    const OxDbObjectId valve = add(new Valve);
    // Keeps the adding of the valve out of the step that undo reverses, because the valve must
    // still exist when it is opened afterwards.
    undoMark(&drawing);
    OpenedObject<Valve>(valve, OxDb::kForWrite)->turn(4);
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(OpenedObject<Valve>(valve)->turns, 0);
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(OpenedObject<Valve>(valve)->turns, 4);
}

// All edits run on one opened pipe with a single mark after them, so one undo must reverse them
// together. This includes values that change repeatedly, such as kWidth, which becomes 0.3, then
// 0.5, and is then removed.
TEST_F(EntityRecordTest, IsRestoredByUndoAfterSeveralChanges) {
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

TEST_F(EntityRecordTest, KeepsTheRedoStepsIfNoOffsetChanges) {
    edit([](Pipe& pipe) { pipe.setOffset(4, {1, 2, 0}, false); });
    edit([](Pipe& pipe) { pipe.setOffset(4, {3, 2, 0}, false); });
    EXPECT_TRUE(undo(&drawing));
    // After the undo, offset 4 is {1, 2, 0} again and offset 5 doesn't exist. Setting the same
    // value and removing the missing one must record nothing, because a new change would discard
    // the step that the redo below needs.
    edit([](Pipe& pipe) {
        pipe.setOffset(4, {1, 2, 0}, false);
        pipe.impForWrite()->removeOffset(5);
    });
    EXPECT_TRUE(redo(&drawing));
}

TEST_F(EntityRecordTest, IsUnchangedAfterAnAbortedTransaction) {
    // Gives the entity a value from before the transaction. The table overwrites and then removes
    // kWidth, so aborting has to bring the 1 back.
    edit([](Pipe& pipe) { pipe.setDouble(kWidth, 1); });
    const DwgRecord before = recordOf(id);
    OxTransactionManager& transactions = drawing.transactions();
    transactions.startTransaction();
    VyreDbEntity* entity = nullptr;
    ASSERT_EQ(VyreDbEntity::openObjectInTransaction(entity, id, OxDb::kForWrite), Quarn::eOk);
    // The cast to a reference throws if the opened entity isn't a Pipe, so the edits can't run on
    // a wrong object.
    for (const auto& [_, change] : edits) change(dynamic_cast<Pipe&>(*entity));
    transactions.abortTransaction();
    EXPECT_EQ(recordOf(id), before);
}

// A name is an atom, which is a number that stands for a text. The record must contain the text, because the number has
// no meaning if the module that registered the atom isn't loaded.
TEST_F(EntityRecordTest, ContainsTheNameAsTextEvenIfAModuleRegisteredIt) {
    const VyreAtom gauge = VyreAttribute::kSTRING | 0x1F5001;
    gauge.registerName(u"test.gauge", u"Gauge", true);
    edit([&](Pipe& pipe) { pipe.setName(gauge); });
    const auto fields = recordOf(id).values();
    EXPECT_EQ(std::ranges::count(fields, DwgValue(u"Gauge")), 1);
    // When the file is read, the text must lead back to the atom that was registered, not to a new
    // atom with the same text.
    EXPECT_EQ(SmartObject<Pipe>(in(*savedAndRead(), id))->getAtom(kGeneralName), gauge);
}

// --- records of other releases ---

namespace {

// Returns the record that the product version `version` wrote for an entity with two dates and an offset.
DwgRecord recordOfRelease(int version) {
    DwgRecord record;
    DwgRecorder filer(record, OxDbDwgFiler::kFileFiler);
    filer.writeUInt8(0);   // flags
    filer.writeUInt32(0);  // name
    filer.writeText(u"An old pipe");
    filer.writeBool(true);
    // The number of attributes. A pair of id and text follows for each, so this must match the
    // length of the list in the loop.
    filer.writeUInt32(2);
    for (const std::uint32_t id : {kGeneralDateCreatedDeprecated, kGeneralDateModifiedDeprecated}) {
        filer.writeUInt32(id);
        filer.writeText(u"24/12/1999");
    }
    if (version >= 505) filer.writeBool(false);  // no tables
    // One offset follows: its key 9, the vector and the flag.
    filer.writeUInt32(1);
    filer.writeUInt32(9);
    filer.writeVector3d({1, 2, 3});
    filer.writeBool(true);
    const GUID objectGuid;
    filer.writeBytes(&objectGuid, sizeof objectGuid);
    // The fields have no names in the record, so the reader must expect the same ones at the same
    // place. Version 504 has these three numbers but not the bool above, 505 to 517 have both, and
    // 518 has just the bool.
    if (version >= 405 && version <= 517) {
        filer.writeUInt32(1);
        filer.writeUInt32(5);
        filer.writeUInt32(6);
    }
    if (version >= 1100) filer.writeSoftPointerId({});
    return record;
}

}  // namespace

TEST_F(EntityRecordTest, CanBeReadInTheFormatOfEveryRelease) {
    // Most of these versions are pairs on both sides of a change in the format or in its meaning,
    // such as 504 and 505. A new change needs its own pair here.
    for (const int version :
         {127, 143, 144, 148, 149, 404, 405, 504, 505, 517, 518, 1099, 1100, int{vyreCurrentObjectVersion()}}) {
        SCOPED_TRACE(version);
        const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
        const DwgRecord record = recordOfRelease(version);
        DwgPlayer player(record, OxDbDwgFiler::kFileFiler, &drawing);
        // The qualified name calls the base version even though the object is a pipe. The record
        // ends after the base fields, so the fields of the class can't be read from it.
        EXPECT_EQ(pipe->impForWrite()->VyreImpEnt::dwgInFieldsVersioned(&player, version), Quarn::eOk);
        // A field that the reader forgets for some version would remain here, even if the values
        // checked below were right.
        EXPECT_EQ(player.remaining(), 0u);

        EXPECT_EQ(pipe->getString(kGeneralDescription), u"An old pipe");
        // The records for 143 and 144 are identical, so the difference must come from the version
        // passed to the reader.
        EXPECT_EQ(pipe->showsTooltips(), version < 144) << "older releases always showed tooltips";
        // Older releases stored dates as text, so the current time replaces them.
        EXPECT_EQ(pipe->hasAttribute(kGeneralDateCreatedDeprecated), version >= 149);
        // The same entity is read again for each version. The date that reading 148 puts here must
        // therefore be gone after reading 149.
        EXPECT_EQ(pipe->hasAttribute(kGeneralDateModified), version < 149);
        OxGeVector3d offset;
        bool flag = false;
        EXPECT_EQ(pipe->getOffset(9, offset, flag), Quarn::eOk);
        EXPECT_EQ(offset, OxGeVector3d(1, 2, 3));
    }
}

TEST_F(EntityRecordTest, ContainsASeparateVersionOfTheFieldsOfAClass) {
    constexpr int present = vyreCurrentObjectVersion();
    for (const int ownVersion : {1, 2, 4}) {
        SCOPED_TRACE(ownVersion);
        const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
        DwgRecord record = recordOfRelease(present);
        // Continues the record that already holds the base fields. The class puts its own version
        // number in front of its fields, independent of the product version.
        DwgRecorder filer(record, OxDbDwgFiler::kFileFiler);
        filer.writeInt16(static_cast<std::int16_t>(ownVersion));
        filer.writeDouble(12);
        if (ownVersion >= 2) filer.writeText(u"clay");
        DwgPlayer player(record, OxDbDwgFiler::kFileFiler, &drawing);
        // Version 1 has the length alone, and version 2 adds the material. Version 4 stands for a
        // later class, whose object must become a proxy and be noted in the drawing's data.
        const bool isReadable = ownVersion <= 2;
        EXPECT_EQ(pipe->impForWrite()->dwgInFieldsVersioned(&player, present),
                  isReadable ? Quarn::eOk : Quarn::eMakeMeProxy);
        EXPECT_EQ(VyreDatabaseDataVyreBase::of(&drawing)->hasNewerObjects(), !isReadable);
        if (!isReadable) continue;
        EXPECT_EQ(pipe->impForRead()->length(), 12);
        EXPECT_EQ(pipe->impForRead()->material(), ownVersion >= 2 ? u"clay" : u"PVC");
    }
}

TEST_F(EntityRecordTest, IsKeptCompleteIfALaterReleaseWroteIt) {
    edit([](Pipe& pipe) { pipe.setString(kLabel, u"From the future"); });
    // The version is shared by all pipes, so it is raised just for saving and reading and then set
    // back. Otherwise, later tests would write newer records too.
    Pipe::releaseVersion = vyreCurrentObjectVersion() + 1;
    const auto read = savedAndRead();
    Pipe::releaseVersion = vyreCurrentObjectVersion();

    const auto kept = [&](OxDbDatabase& in) {
        // The parameter hides the fixture's function of the same name, hence the qualified call.
        const SmartObject<OxDbEntity> proxy(EntityTest::in(in, id));
        EXPECT_TRUE(OxDbProxy::of(proxy.get()));
        // The lambda returns a copy, so the record outlives the proxy that is open here.
        return OxDbProxy::of(proxy.get())->record();
    };
    EXPECT_TRUE(VyreDatabaseDataVyreBase::of(read.get())->hasNewerObjects());
    VyreDbEntity* entity = nullptr;
    EXPECT_EQ(VyreDbEntity::openObject(entity, in(*read, id), OxDb::kForRead), Quarn::eNotThatKindOfClass);

    ASSERT_EQ(read->saveAs(u"C:\\again.dwg"), Quarn::eOk);
    OxDbDatabase again(false);
    ASSERT_EQ(again.readDwgFile(u"C:\\again.dwg"), Quarn::eOk);
    // The second file is written from the proxy, without the pipe's own code. Equal texts show
    // that nothing was lost on the way, and the label shows that the content is really there.
    EXPECT_EQ(kept(again).toText(), kept(*read).toText());
    EXPECT_NE(kept(again).toText().find("From the future"), std::string::npos);
}

TEST_F(EntityRecordTest, IsTheSameAfterSavingAndReading) {
    edit([](Pipe& pipe) {
        for (const auto& [_, change] : edits) change(pipe);
    });
    const auto read = savedAndRead();
    const SmartObject<Pipe> pipe(in(*read, id));
    ASSERT_TRUE(pipe);
    EXPECT_EQ(recordOf(in(*read, id)).toText(), recordOf(id).toText());
    EXPECT_EQ(pipe->impForRead()->length(), 12);
    EXPECT_EQ(pipe->impForRead()->joints(), (std::vector<Joint>{{Joint::Kind::Welded, 2.5, {}}}));
    // Only the display name was changed; the parameter is still found under "Depth".
    EXPECT_EQ(pipe->impForRead()->params().findParam(u"Depth", 3)->displayName(), u"Depth of cover");
    EXPECT_EQ(pipe->impForRead()->fingerprints(), (VyreImpEnt::Fingerprints{{-1, 5}}));
}

TEST_F(EntityRecordTest, IsCopiedWithoutTheObjectGuid) {
    edit([](Pipe& pipe) {
        pipe.setDouble(kWidth, 2);
        pipe.impForWrite()->setLength(12);
        pipe.impForWrite()->nameDepth(u"Depth of cover");
        pipe.setName(VyreAtom::findOrCreate(u"Pipe 2", VyreAttribute::kATOM));
        pipe.setObjectGuid({1, 0, 0, {}});
        pipe.setOffset(4, {1, 0, 0}, false);
    });
    const SmartObject<Pipe> pipe(id);
    const std::unique_ptr<OxRxObject> clone(pipe->clone());
    const auto& copy = dynamic_cast<const Pipe&>(*clone);
    EXPECT_EQ(copy.getDouble(kWidth), 2);
    EXPECT_EQ(copy.impForRead()->length(), 12);
    EXPECT_EQ(copy.impForRead()->params().findParam(u"Depth", 3)->displayName(), u"Depth of cover");
    EXPECT_EQ(copy.impForRead()->name(), pipe->impForRead()->name());
    // The source has a GUID of its own, set above. The copy starts with an empty one, so that two
    // objects don't share an identity, but it remembers the id of its source.
    EXPECT_EQ(copy.objectGuid(), GUID());
    EXPECT_EQ(copy.impForRead()->copiedFromId(), id);
    OxGeVector3d offset;
    bool flag = false;
    EXPECT_EQ(copy.getOffset(4, offset, flag), Quarn::eOk);
    EXPECT_EQ(copy.getOffset(0, offset, flag), Quarn::eKeyNotFound);
}

TEST_F(EntityRecordTest, CannotBeReadIfItIsDamaged) {
    edit([](Pipe& pipe) {
        for (const auto& [_, change] : edits) change(pipe);
        // The table removes offset 4 again, so it is set once more to have an offset in the record
        // that is damaged.
        pipe.setOffset(4, {1, 0, 0}, false);
    });
    const OpenedObject<Pipe> pipe(id, OxDb::kForWrite);
    const DwgRecord whole = recordOf(id);
    const auto values = whole.values();
    // Cuts the record after every possible number of values, from none to all but the last. Each
    // missing value must be reported as an error.
    for (std::size_t length = 0; length < values.size(); ++length) {
        const DwgRecord cut(std::vector(values.begin(), values.begin() + length));
        DwgPlayer player(cut, OxDbDwgFiler::kFileFiler, &drawing);
        EXPECT_NE(pipe->dwgInFields(&player), Quarn::eOk) << length;
    }
    // A damaged count may be huge. Reading it must not reserve memory for so many values.
    for (const DwgValue& count : values) {
        if (count.kind() != DwgKind::UInt32) continue;
        auto damaged = values;
        // The loop variable refers to an element of values, so the difference of the addresses is
        // its index. Each round starts from a fresh copy and damages one number.
        damaged[&count - values.data()] = DwgValue(std::uint32_t{0xFFFFFFFF});
        const DwgRecord record(damaged);
        DwgPlayer player(record, OxDbDwgFiler::kFileFiler, &drawing);
        // The result isn't checked, because not every such number is a count and some damaged
        // records may be readable. The call just has to return.
        pipe->dwgInFields(&player);
    }
    // The failed reads may have left the pipe half filled. Reading the whole record must replace
    // all of that.
    DwgPlayer player(whole, OxDbDwgFiler::kFileFiler, &drawing);
    EXPECT_EQ(pipe->dwgInFields(&player), Quarn::eOk);
    EXPECT_EQ(recordOf(id), whole);
}
