// Performs what users do with a drawing while each memory allocation fails in turn. Nothing may crash or get lost, and
// no function may report success if it has failed.

#include "SampleModule.h"
#include "VyreDbRoadSign.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxTransactionManager.h"
#include "editor/KivDocument.h"
#include "expressions/ExpressionAttribute.h"
#include "filers/DwgRecorder.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivAnchor.h"
#include "framework/KivObjectLists.h"
#include "graphics/OxGiRecorder.h"
#include "machine/Files.h"
#include "properties/VyrePropertySetDefSpec.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "support/DrawingContent.h"
#include "support/FailingAllocations.h"
#include "units/KivVarsScope.h"

namespace {

// The fixture's constructor already saves under this name, so the file exists before a test's own
// code runs.
constexpr const char16_t* path = u"C:\\signs.dwg";

class ShortMemoryTest : public DrawingTest {
protected:
    // A drawing gets its settings on demand, which isn't an undo step. The constructor therefore does everything that
    // creates settings, so that they already are part of the drawing's content when the tests compare it.
    ShortMemoryTest() {
        // Asks for the root settings node up front, because its creation on demand would otherwise
        // show up as a difference between two contents.
        VyreDbSettingsNode::getRootSettingsNode(&drawing, true);
        undoMark(&drawing);
        {
            // The inner scope closes the sign before the step is ended and undone. The edits run
            // once without failures and are then taken back, so that only the settings they have
            // created remain.
            const OpenedObject<VyreDbRoadSign> sign(id, OxDb::kForWrite);
            sign->setString(kSignText, u"Another text");
            sign->transformBy(OxGeMatrix3d().setToTranslation({1, 2, 3}));
            sign->erase();
        }
        undoMark(&drawing);
        undo(&drawing);
        EXPECT_EQ(drawing.saveAs(path), Quarn::eOk);
        EXPECT_EQ(OxDbDatabase(false).readDwgFile(path), Quarn::eOk);
    }

    // Must run before the first fixture is constructed, because `id` is found through the class
    // that the module brings along.
    static void SetUpTestSuite() { loadRoadSigns(); }

    // Returns the content that a file would have.
    static DrawingContent contentOf(const OxDbDatabase& of) { return ::contentOf(of, OxDbDwgFiler::kFileFiler); }

    // Repeats `action` while each of its allocations fails in turn. `check` is called each time, and gets true if
    // `action` has reported success.
    template <class Action, class Check>
    static void failEachAllocation(Action&& action, Check&& check) {
        ::failEachAllocation([&](auto&& fail) {
            // Starts as false for each attempt and stays so if `action` throws, because the
            // assignment is then never reached.
            bool isDone = false;
            const bool hasFailed = fail([&] { isDone = action(); });
            // An attempt without success needs a failed allocation as its reason, so an action
            // that fails by itself is reported. Both may be true: a function can cope with a
            // failed allocation and still succeed.
            EXPECT_TRUE(isDone || hasFailed);
            // Runs after `fail` has returned, so `check` isn't part of the action whose
            // allocations are counted.
            check(isDone);
        });
    }

    // Gets its value before the constructor's body runs, which already opens the sign through it.
    // The drawing must contain at least one sign, as back() isn't defined for an empty vector.
    const OxDbObjectId id = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc()).back();
};

}  // namespace

TEST_F(ShortMemoryTest, ReadsADrawingCompletelyOrFails) {
    ASSERT_EQ(drawing.saveAs(path), Quarn::eOk);
    // Taken from the drawing in memory, not from the file, so a successful read also has to bring
    // back all that saving wrote.
    const DrawingContent whole = contentOf(drawing);
    std::unique_ptr<OxDbDatabase> read;
    failEachAllocation(
        [&] {
            // Each attempt reads into a new database, so that nothing from an earlier attempt can
            // complete it.
            read = std::make_unique<OxDbDatabase>(false);
            return read->readDwgFile(path) == Quarn::eOk;
        },
        [&](bool isDone) {
            // Only a read that reports success has to be complete. The order of the operands
            // matters: if make_unique throws, `read` is null and must not be dereferenced.
            EXPECT_TRUE(!isDone || contentOf(*read) == whole);
            // Also destroys databases that were read only in part, which has to work as well.
            read.reset();
        });
}

TEST_F(ShortMemoryTest, CreatesSettingsAtTheNextAttempt) {
    auto made = std::make_unique<OxDbDatabase>(true, true);
    // Captures `made` by reference and therefore works on the database that is current when it is
    // called. If the node can't be opened, its status makes the expectation fail and the record
    // stays empty.
    const auto settings = [&] {
        const SmartObject<VyreDbSettingsNode> node(VyreDbSettingsNode::getRootSettingsNode(made.get(), true));
        DwgRecord record;
        DwgRecorder filer(record);
        EXPECT_EQ(node ? node->ownAttributes()->dwgOut(&filer, vyreCurrentObjectVersion()) : node.status(), Quarn::eOk);
        return record;
    };
    const DwgRecord whole = settings();
    // The first database now has its settings, so the attempts need one in which they still have
    // to be created.
    made = std::make_unique<OxDbDatabase>(true, true);
    failEachAllocation([&] { return !VyreDbSettingsNode::getRootSettingsNode(made.get(), true).isNull(); },
                       [&](bool) {
                           // Must come before settings(), which opens the node itself.
                           EXPECT_EQ(openObjectCount(made.get()), 0);
                           // Asks again in the same database: whatever a failed attempt left
                           // there, the result must equal that of a database where nothing ever
                           // failed.
                           EXPECT_TRUE(settings() == whole);
                           made = std::make_unique<OxDbDatabase>(true, true);
                       });
}

TEST_F(ShortMemoryTest, ReadsUnitsAndFormulasAtTheNextAttempt) {
    // A listener that needs memory whenever a variable changes.
    struct Listener : OxDbDatabaseReactor {
        // A list allocates a node for each entry, while a vector would allocate only when it
        // grows. So every notification is a point where memory can run out.
        void headerSysVarChanged(const OxDbDatabase*, const char16_t* name, bool) override { names.emplace_back(name); }
        std::list<std::u16string> names;
    } listener;
    // Declared after the listener and thus destroyed before it, so the database never refers to a
    // listener that is gone.
    auto made = std::make_unique<OxDbDatabase>(true, true);
    made->addReactor(&listener);
    // A status of zero means success. The scope is a temporary, so it has ended again before the
    // check looks at the variables.
    failEachAllocation([&] { return !KivVarsScope(made.get(), OxDb::kForRead).status(); },
                       [&](bool) {
                           EXPECT_EQ(openObjectCount(made.get()), 0);
                           // These three must have the same values after each attempt, whether the
                           // scope was set up completely, partly or not at all. They are read
                           // before the check creates a scope of its own.
                           EXPECT_EQ(made->lunits(), 4);
                           EXPECT_EQ(made->luprec(), 2);
                           EXPECT_EQ(made->angbase(), 0);
                           EXPECT_EQ(KivVarsScope(made.get(), OxDb::kForRead).status(), Quarn::eOk);
                           made = std::make_unique<OxDbDatabase>(true, true);
                           // The listener was registered with the previous database only.
                           made->addReactor(&listener);
                       });

    VyreAttributeExpr formula(u"2 * SIN(3)");
    // All attempts use the same formula object, so a failure that was remembered as "invalid"
    // would show in the second call.
    failEachAllocation([&] { return formula.isValidSource(); }, [&](bool) { EXPECT_TRUE(formula.isValidSource()); });
    DwgRecord whole;
    DwgRecorder filer(whole);
    // The reference record, written without failures. The attempts below must pass the same
    // version number for the records to be comparable.
    EXPECT_EQ(formula.dwgOut(&filer, 1214), Quarn::eOk);
    DwgRecord record;
    failEachAllocation(
        [&] {
            // The record outlives the attempt, so what a failed attempt has written must be
            // dropped before writing again.
            record = DwgRecord();
            DwgRecorder again(record);
            return formula.dwgOut(&again, 1214) == Quarn::eOk;
        },
        [&](bool isDone) { EXPECT_TRUE(!isDone || record == whole); });
}

TEST_F(ShortMemoryTest, CompletesPropertySetsAtTheNextAttempt) {
    VyrePropertySetDefSpec spec;
    // Always returns true, so an attempt counts as failed only if writePropertySet() throws.
    const auto write = [&] {
        spec.writePropertySet(id);
        return true;
    };
    // The counter belongs to the lambda and is raised before use: the first definition is "Signs
    // 1", the next one "Signs 2". With a known definition, an attempt would no longer go through
    // creating it.
    auto begin = [&, number = 0]() mutable {  // each time with a definition that doesn't exist yet
        spec = {};
        spec.name.Format(u"Signs %d", ++number);
        spec.addTextProperty(u"Maker", u"Alder");
    };
    begin();
    failEachAllocation(write, [&](bool) {
        EXPECT_EQ(openObjectCount(&drawing), 0);
        // Writes once more after each attempt. This has to complete what a failure left
        // unfinished, and must not add the value a second time after a success, hence exactly one
        // value below.
        write();
        std::vector<VyrePropertySetValues> sets;
        getPropertySetValues(OpenedObject<OxDbObject>(id).get(), sets);
        ASSERT_FALSE(sets.empty());
        // The sets of earlier attempts stay on the sign, so the current one is expected at the
        // end.
        EXPECT_EQ(sets.back().definition, spec.name);
        ASSERT_EQ(sets.back().values.size(), 1u);
        EXPECT_EQ(getString(*sets.back().values[0].second), u"Alder");
        begin();
    });
}

TEST_F(ShortMemoryTest, CanUndoAChangeThatFailed) {
    // Change something else before in the same undo step, so that there always is something to undo.
    const DrawingContent before = contentOf(drawing);
    // Three changes of different kinds in one go, so that a failure can also strike when some of
    // them are already done.
    const auto change = [&] {
        const OpenedObject<VyreDbRoadSign> sign(id, OxDb::kForWrite);
        sign->setString(kSignText, u"A longer text than before");
        sign->setDouble(kBoardHeight, 0.75);
        return sign->setBinaryData(u"Photo", "photo", 5) == Quarn::eOk;
    };
    // `before` was taken without this description, so undoing has to remove it too.
    const auto prepare = [&] {
        undoMark(&drawing);
        OpenedObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setDescription(u"in work");
    };
    prepare();
    failEachAllocation(change, [&](bool) {
        // Ends the step that holds the description and whatever part of the change was made. A
        // single undo must then take back both.
        undoMark(&drawing);
        EXPECT_TRUE(undo(&drawing));
        EXPECT_TRUE(contentOf(drawing) == before);
        // The undo has removed the description as well, so the next attempt needs it again.
        prepare();
    });

    // If undo or redo fails halfway, the next call completes it.
    change();
    // The last check has called prepare(), so this step holds the description and the complete
    // change.
    undoMark(&drawing);
    const DrawingContent after = contentOf(drawing);
    failEachAllocation([&] { return undo(&drawing); },
                       [&](bool isDone) {
                           // A failed undo may have restored only a part. The second call has to
                           // finish that same step.
                           if (!isDone) undo(&drawing);
                           EXPECT_TRUE(contentOf(drawing) == before);
                           // Redoes until nothing is left, which brings the drawing back to
                           // `after` and gives the next attempt a step to undo.
                           while (redo(&drawing)) {
                           }
                           EXPECT_TRUE(contentOf(drawing) == after);
                       });
}

TEST_F(ShortMemoryTest, RestoresEverythingWhenATransactionIsAborted) {
    const DrawingContent before = contentOf(drawing);
    OxTransactionManager& transactions = drawing.transactions();
    failEachAllocation(
        [&] {
            transactions.startTransaction();
            OxDbObject* object = nullptr;
            // A status other than zero means that the sign couldn't be opened. The transaction
            // then stays active and is aborted in the check.
            if (transactions.getObject(object, id, OxDb::kForWrite)) return false;
            auto& sign = dynamic_cast<VyreDbRoadSign&>(*object);
            sign.setString(kSignText, u"Another text");
            sign.transformBy(OxGeMatrix3d().setToTranslation({1, 2, 3}));
            // The sign isn't closed here, as it was opened through the transaction, which closes
            // it when it ends.
            sign.erase();
            return transactions.abortTransaction() == Quarn::eOk;
        },
        [&](bool) {
            while (transactions.numActiveTransactions()) transactions.abortTransaction();
            // There is no undo here: aborting alone must restore the text, the position and the
            // erased sign.
            EXPECT_TRUE(contentOf(drawing) == before);
            EXPECT_EQ(openObjectCount(&drawing), 0);
        });
}

TEST_F(ShortMemoryTest, CopiesAllObjectsOrNone) {
    const DrawingContent before = contentOf(drawing);
    OxArray<OxDbObjectId> ids;
    for (const OxDbObjectId sign : kivObjectsOfClass(&drawing, VyreDbRoadSign::desc())) ids.append(sign);
    failEachAllocation(
        [&] {
            undoMark(&drawing);
            // A new map for each attempt, so that no pairs of an earlier one are taken for
            // finished copies.
            OxDbIdMapping map;
            return drawing.deepCloneObjects(ids, drawing.modelSpaceId(), map) == Quarn::eOk;
        },
        [&](bool isDone) {
            const auto signs = kivObjectsOfClass(&drawing, VyreDbRoadSign::desc());
            // With 3 signs, there must be 6 after a success and still 3 after a failure. Anything
            // between would be a partial copy.
            ASSERT_EQ(signs.size(), ids.length() * (isDone ? 2u : 1u));
            // Relies on the copies coming after all originals and in the same order: with 3 signs,
            // number 3 is the copy of number 0.
            for (int i = 0; isDone && i < ids.length(); ++i)
                EXPECT_EQ(SmartObject<VyreDbRoadSign>(signs[ids.length() + i])->getString(kSignText),
                          SmartObject<VyreDbRoadSign>(ids[i])->getString(kSignText));
            EXPECT_EQ(openObjectCount(&drawing), 0);
            undoMark(&drawing);
            // A failed copy has to leave the drawing unchanged by itself, so it gets no help from
            // undo.
            if (isDone) undo(&drawing);
            EXPECT_TRUE(contentOf(drawing) == before);
        });
}

TEST_F(ShortMemoryTest, RestoresAReplacedObjectIfCopyingFails) {
    const auto addLayer = [](OxDbDatabase& to, std::uint16_t index) {
        // The table owns the layer once it is added, so it is closed below and not deleted.
        auto* const layer = new OxDbLayerTableRecord;
        layer->setName(u"Road");
        OxCmColor color;
        color.setColorIndex(index);
        layer->setColor(color);
        OxDbObjectId layerId;
        EXPECT_EQ(SmartObject<OxDbSymbolTable>(to.layerTableId(), OxDb::kForWrite)->add(layer, layerId), Quarn::eOk);
        // Gives the layer more content than its own record, so that there is more to copy and to
        // restore.
        EXPECT_EQ(layer->setBinaryData(u"Photo", "photo", 5), Quarn::eOk);
        layer->close();
        return layerId;
    };
    OxArray<OxDbObjectId> ids;
    ids.append(addLayer(drawing, 1));
    OxDbDatabase other;
    // Has the same name as the layer in the other drawing but colour 2 instead of 1. The name
    // makes them collide, the colour shows which one is there.
    const OxDbObjectId present = addLayer(other, 2);
    const DrawingContent before = contentOf(other);
    failEachAllocation(
        [&] {
            undoMark(&other);
            OxDbIdMapping map;
            return drawing.wblockCloneObjects(ids, other.layerTableId(), map, OxDb::kReplacePresent) == Quarn::eOk;
        },
        [&](bool isDone) {
            EXPECT_EQ(openObjectCount(&other), 0);
            // The id stays valid in both cases: after a success it leads to the replacing layer
            // with colour 1, after a failure to the old one with colour 2.
            EXPECT_EQ(SmartObject<OxDbLayerTableRecord>(present)->color().colorIndex(), isDone ? 1 : 2);
            undoMark(&other);
            if (isDone) undo(&other);
            EXPECT_TRUE(contentOf(other) == before);
        });
}

TEST_F(ShortMemoryTest, NeverLeaksOrDeletesANewObjectTwice) {
    failEachAllocation(
        [] {
            // Lives within the action, so it is also destroyed when an allocation fails midway,
            // possibly with the transaction still active. That destruction is the point of the
            // test, and the check has nothing to add.
            OxDbDatabase made;
            made.transactions().startTransaction();
            const OxDbObjectId scratch = VyreDatabaseDataVyreBase::of(&made)->getScratchDictionary();
            made.transactions().endTransaction();
            return !scratch.isNull();
        },
        [](bool) {});
}

// After a failed attempt, no listener may remain that is notified when the drawing is closed.
TEST_F(ShortMemoryTest, DrawsASignAtTheNextAttempt) {
    const auto drawn = [&] {
        OxGiRecorder sink;
        sink.view.number = 2;
        sink.drawForViewport(*OpenedObject<VyreDbRoadSign>(id));
        return sink.toText();
    };
    std::string picture;
    failEachAllocation(
        [&] {
            // Keeps the picture of the last attempt that didn't throw. It must be the same as one
            // drawn later without failures.
            picture = drawn();
            return true;
        },
        [&](bool) { EXPECT_EQ(openObjectCount(&drawing), 0); });
    EXPECT_FALSE(picture.empty());
    EXPECT_EQ(picture, drawn());
}

TEST_F(ShortMemoryTest, ExplodesASignCompletelyOrNotAtAll) {
    const auto pieces = [&] {
        OxArray<void*> parts;
        const auto status = OpenedObject<VyreDbRoadSign>(id)->explode(parts);
        // explode() hands the pieces over to the caller. They are deleted through their base
        // class, as the array holds only untyped pointers.
        for (void* part : parts) delete static_cast<OxDbEntity*>(part);
        // With an error there must be no pieces, since a caller who sees the error wouldn't delete
        // them.
        EXPECT_TRUE(!status || parts.isEmpty());
        return parts.length();
    };
    const int whole = pieces();
    int made = 0;
    // No pieces count as a failure, so the number must be either that of an undisturbed explode or
    // 0.
    failEachAllocation([&] { return (made = pieces()) > 0; },
                       [&](bool isDone) { EXPECT_EQ(made, isDone ? whole : 0); });
}

TEST_F(ShortMemoryTest, NeverCreatesASignWithoutItsAnchorFromABlock) {
    // The block owns the entity afterwards. It is only closed here, so that it can be opened again
    // through the id.
    const auto append = [](OxDbObjectId block, OxDbEntity* entity) {
        OxDbObjectId made;
        EXPECT_EQ(OpenedObject<OxDbBlockTableRecord>(block, OxDb::kForWrite)->appendEntity(made, entity), Quarn::eOk);
        entity->close();
        return made;
    };
    const auto signs = [&] { return kivObjectsOfClass(&drawing, VyreDbRoadSign::desc()); };
    auto* const crossing = new OxDbBlockTableRecord;
    crossing->setName(u"Crossing");
    OxDbObjectId block;
    ASSERT_EQ(OpenedObject<OxDbSymbolTable>(drawing.blockTableId(), OxDb::kForWrite)->add(crossing, block), Quarn::eOk);
    crossing->close();
    // The road must be in the block before the anchor is made, because the anchor refers to it by
    // id.
    const OxDbObjectId road = append(block, new OxDbLine({0, 0, 0}, {100, 0, 0}));
    const OxDbObjectId sign = append(block, new VyreDbRoadSign(u"Bridge", RoadSignKind::Information, {20, 3, 0}));
    auto* const anchor = new KivObjectAnchor;
    anchor->addReference(road, 0);
    ASSERT_EQ(OpenedObject<VyreDbRoadSign>(sign, OxDb::kForWrite)->setAnchor(anchor), Quarn::eOk);
    const OxDbObjectId shown = append(drawing.modelSpaceId(), new OxDbBlockReference({100, 0, 0}, block));
    const std::size_t before = signs().size();
    failEachAllocation(
        [&] {
            // Exploding takes place while EXPLODE is the running command, as it would for a user.
            const RunningCommandScope exploding(u"EXPLODE");
            return OpenedObject<OxDbBlockReference>(shown)->explodeToOwnerSpace() == Quarn::eOk;
        },
        [&](bool isDone) {
            // `isDone` counts as 0 or 1: a failure must not leave a sign behind, not even one
            // without an anchor.
            ASSERT_EQ(signs().size(), before + isDone);
            if (!isDone) return;
            const OpenedObject<VyreDbRoadSign> made(signs().back(), OxDb::kForWrite);
            EXPECT_FALSE(made->anchorId().isNull());
            // Brings the number of signs back to `before` for the next attempt. Lines that remain
            // don't matter, as only signs are counted.
            made->erase();
        });
}

TEST_F(ShortMemoryTest, KeepsTheOldFileIfSavingFails) {
    ASSERT_EQ(drawing.saveAs(path), Quarn::eOk);
    const DrawingContent before = contentOf(drawing);
    // From here on, the drawing differs from the file, so the two contents tell which version the
    // file holds.
    OpenedObject<VyreDbRoadSign>(id, OxDb::kForWrite)->setString(kSignText, u"Another text");
    const DrawingContent after = contentOf(drawing);
    const auto inFile = [&] {
        OxDbDatabase read(false);
        EXPECT_EQ(read.readDwgFile(path), Quarn::eOk);
        return contentOf(read);
    };
    bool wasSaved = false;
    failEachAllocation([&] { return drawing.saveAs(path) == Quarn::eOk; },
                       [&](bool isDone) {
                           // An attempt can succeed although an allocation failed, so a success
                           // needn't be the last attempt. Once the new version is in the file,
                           // later failures must keep that one and not the first.
                           wasSaved = wasSaved || isDone;
                           EXPECT_TRUE(inFile() == (wasSaved ? after : before));
                       });
}
