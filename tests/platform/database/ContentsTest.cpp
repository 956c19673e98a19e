/*
 * Exercises what a drawing contains: its default tables and layouts, dictionaries, symbol tables,
 * blocks, header variables and a few special objects. Most tests share a fixture with a fresh
 * drawing, change it through objects opened for a short scope, and then compare names, ids or
 * entity positions with literal lists. Undo and redo are tested by setting marks between the
 * changes and reading the same state again. Objects have to be closed before a test ends, because
 * the fixture counts those still open.
 */
#include <gtest/gtest.h>

#include "SampleObject.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbGeoData.h"
#include "database/OxDbLayout.h"
#include "database/OxDbLine.h"
#include "database/OxDbObjectOverrule.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxDbSymbolUtilities.h"
#include "database/OxDbXrecord.h"
#include "database/OxDmUtil.h"
#include "host/OxDbHostApplicationServices.h"

namespace {

std::vector<CString> names(const OxDbDictionary& dictionary) {
    std::vector<CString> found;
    for (const auto& entry : dictionary.entries()) found.push_back(entry.name);
    return found;
}

// Enters a new object and returns its id. The dictionary leaves the object open after setAt(), so
// it is closed here. Otherwise later opens of the id and the fixture's final count would be
// affected. An object that already has this name is erased by the call.
OxDbObjectId enter(OxDbDictionary& dictionary, const char16_t* name) {
    OxDbObjectId id;
    auto* object = new Sample;
    EXPECT_EQ(dictionary.setAt(name, object, id), Quarn::eOk);
    EXPECT_EQ(object->ownerId(), dictionary.objectId());
    object->close();
    return id;
}

using Names = std::vector<CString>;

// Tests at the end that no object of the drawing is still open.
class Contents : public testing::Test {
protected:
    // TearDown() runs before the members of the fixture are destroyed, so the drawing still exists
    // when its open objects are counted. Handles local to the test body have already been closed
    // by then.
    void TearDown() override { EXPECT_EQ(openObjectCount(&drawing), 0); }

    OxDbDatabase drawing;
};

}  // namespace

TEST_F(Contents, ANewDrawingHasItsDefaults) {
    struct {
        const char* what;
        OxDbObjectId table;
        Names records;
    } const tables[] = {
        {"layers", drawing.layerTableId(), {u"0"}},
        {"linetypes", drawing.linetypeTableId(), {u"ByBlock", u"ByLayer", u"Continuous"}},
        {"text styles", drawing.textStyleTableId(), {u"Standard"}},
        {"blocks", drawing.blockTableId(), {u"*Model_Space", u"*Paper_Space"}},
    };
    for (const auto& [what, id, records] : tables) {
        const OpenedObject<OxDbSymbolTable> table(id);
        ASSERT_TRUE(table) << what;
        Names found;
        for (const auto& entry : table->records())
            found.push_back(OpenedObject<OxDbSymbolTableRecord>(entry.id)->getName());
        // The comparison includes the order of the records, not just the set of names.
        EXPECT_EQ(found, records) << what;
    }
    EXPECT_EQ(OpenedObject<OxDbLayerTableRecord>(drawing.layerZero())->getName(), u"0");
    EXPECT_GT(OpenedObject<OxDbViewportTableRecord>(drawing.currentViewportId())->number(), 0);

    const OpenedObject<OxDbDictionary> layouts(drawing.layoutDictionaryId());
    const OpenedObject<OxDbLayout> model(layouts->defaultId());
    EXPECT_TRUE(model->modelType());
    EXPECT_EQ(model->getBlockTableRecordId(), drawing.modelSpaceId());
    // undo() returns false if there is nothing to undo. A new drawing must therefore start with an
    // empty history, although its tables and layouts were filled in by code.
    EXPECT_FALSE(undo(&drawing)) << "default contents aren't a change";
}

TEST_F(Contents, DictionaryNamesKeepTheirCaseAndOrder) {
    const OpenedObject<OxDbDictionary> opened(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
    OxDbDictionary& dictionary = *opened;
    // The dictionary already has default entries, so the test counts from this number and later
    // cuts that many names off the front of the list.
    const std::size_t before = dictionary.numEntries();
    const OxDbObjectId upper = enter(dictionary, u"Root"), lower = enter(dictionary, u"root");
    enter(dictionary, u"a");
    EXPECT_EQ(dictionary.numEntries(), before + 3);
    OxDbObjectId found;
    EXPECT_EQ(dictionary.getAt(u"Root", found), Quarn::eOk);
    EXPECT_EQ(found, upper);
    // "Root" and "root" are two entries here, and "ROOT" is neither of them. A failed lookup also
    // clears the id, which still held the result of the previous lookup.
    EXPECT_EQ(dictionary.getAt(u"ROOT", found), Quarn::eKeyNotFound);
    EXPECT_TRUE(found.isNull());

    // Removing an entry only clears the object's owner. Replacing the object also erases it.
    EXPECT_EQ(dictionary.remove(lower), Quarn::eOk);
    EXPECT_FALSE(lower.isErased());
    EXPECT_TRUE(OpenedObject<OxDbObject>(lower)->ownerId().isNull());
    enter(dictionary, u"Root");
    EXPECT_TRUE(upper.isErased());

    // Renaming to a name that another entry has is refused, but renaming an entry to its own name
    // succeeds. After "a" has become "b", the old name can't be found any more.
    EXPECT_EQ(dictionary.rename(u"a", u"Root"), Quarn::eDuplicateKey);
    EXPECT_EQ(dictionary.rename(u"a", u"b"), Quarn::eOk);
    EXPECT_EQ(dictionary.rename(u"b", u"b"), Quarn::eOk);
    EXPECT_EQ(dictionary.rename(u"a", u"c"), Quarn::eKeyNotFound);
    Names last = names(dictionary);
    last.erase(last.begin(), last.begin() + before);
    // The new entries were "Root", "root", "a". Removing "root" leaves "Root", "a". Replacing
    // "Root" puts the new object at the end, which gives "a", "Root". The rename then keeps the
    // position of "a", so the result is "b", "Root".
    EXPECT_EQ(last, (Names{u"b", u"Root"}));
}

TEST_F(Contents, RefusedReplacementKeepsTheOldObject) {
    const OpenedObject<OxDbDictionary> dictionary(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
    const OxDbObjectId id = enter(*dictionary, u"kept");
    // The old object refuses to be erased. As setAt() has to erase it to replace it, the whole
    // replacement must fail with the same status.
    OpenedObject<Sample>(id)->onErase = [](bool) { return Quarn::eNotApplicable; };
    auto replacement = std::make_unique<Sample>();
    OxDbObjectId entered;
    EXPECT_EQ(dictionary->setAt(u"kept", replacement.get(), entered), Quarn::eNotApplicable);
    EXPECT_EQ(dictionary->getAt(u"kept", entered), Quarn::eOk);
    EXPECT_EQ(entered, id);
    // The rejected object hasn't become part of the drawing. It still belongs to the caller, so
    // the unique_ptr may delete it.
    EXPECT_EQ(replacement->database(), nullptr);
}

TEST_F(Contents, UndoRestoresEntriesToTheirPositions) {
    OxDbObjectId id;
    // Each edit is followed by a mark, so that one undo() takes back exactly one edit. The
    // dictionary is closed before the mark is set, as the temporary handle ends with its
    // statement.
    const auto change = [&](auto&& edit) {
        edit(*OpenedObject<OxDbDictionary>(id, OxDb::kForWrite));
        undoMark(&drawing);
    };
    id = enter(*OpenedObject<OxDbDictionary>(drawing.namedObjectsDictionaryId(), OxDb::kForWrite), u"other");
    auto* dictionary = new OxDbDictionary;
    // This overwrites the id of the object that was just entered. From here on, `id` stands for
    // the new dictionary, which both `change` and `state` open because they capture it by
    // reference.
    ASSERT_EQ(drawing.addOxDbObject(id, dictionary), Quarn::eOk);
    dictionary->close();

    std::vector<Names> states;
    const auto state = [&] { return names(*OpenedObject<OxDbDictionary>(id)); };
    // The edits lead to these lists: "a b c", then "a c", then "z c", then "z c" again with
    // another object as "c", and finally "z c b". The interesting cases are a removal from the
    // middle, whose undo must put "b" back between its neighbors, and a replacement that changes
    // the object but not the list.
    const std::function<void(OxDbDictionary&)> edits[] = {
        [](OxDbDictionary& d) { enter(d, u"a"), enter(d, u"b"), enter(d, u"c"); },
        [](OxDbDictionary& d) { d.remove(u"b"); },
        [](OxDbDictionary& d) { d.rename(u"a", u"z"); },
        [](OxDbDictionary& d) { enter(d, u"c"); },
        [](OxDbDictionary& d) { enter(d, u"b"); },
    };
    for (const auto& edit : edits) {
        change(edit);
        states.push_back(state());
    }
    EXPECT_EQ(states.back(), (Names{u"z", u"c", u"b"}));
    // The last of the five states is the current one, so the first undo leads to state 3 and the
    // fourth to state 0. The redo loop goes the same way back, from state 1 to state 4.
    for (int i = 3; i >= 0; --i) {
        EXPECT_TRUE(undo(&drawing));
        EXPECT_EQ(state(), states[i]) << i;
    }
    for (int i = 1; i < 5; ++i) {
        EXPECT_TRUE(redo(&drawing));
        EXPECT_EQ(state(), states[i]) << i;
    }
}

TEST_F(Contents, EntriesCanBeAddedAndRemovedDuringALoop) {
    const OpenedObject<OxDbDictionary> dictionary(drawing.materialDictionaryId(), OxDb::kForWrite);
    Names met;
    for (const auto& entry : dictionary->entries()) {
        met.push_back(entry.name);
        if (entry.name == u"ByBlock") dictionary->remove(u"ByLayer");
        // The names consist of 1 to 40 letters "n", so that they are all different and no new
        // entry replaces an earlier one.
        if (entry.name == u"Global")
            for (int i = 0; i < 40; ++i) enter(*dictionary, CString(u'n', i + 1));
    }
    // The loop meets "ByBlock", "Global" and the 40 entries that were added while it ran: 42 in
    // all. "ByLayer" is removed before the loop reaches it, so "Global" comes second. The iterator
    // must therefore survive both a removal ahead of it and growth of the list.
    EXPECT_EQ(met.size(), 42u);
    EXPECT_EQ(met[1], u"Global");
}

TEST_F(Contents, AnObjectHasOnlyOneName) {
    const OpenedObject<OxDbDictionary> named(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
    const OpenedObject<OxDbDictionary> other(drawing.materialDictionaryId(), OxDb::kForWrite);
    const OxDbObjectId first = enter(*named, u"A");
    OxDbObjectId id;
    // The object first moves from "A" to "B" in the same dictionary, then to "B" in another
    // dictionary. In both cases setAt() must take away the former entry, since an object with two
    // entries would have two owners.
    for (OxDbDictionary* const to : {named.get(), other.get()}) {
        EXPECT_EQ(to->setAt(u"B", OpenedObject<OxDbObject>(first, OxDb::kForWrite).get(), id), Quarn::eOk);
        CString name;
        EXPECT_EQ(to->nameAt(first, name), Quarn::eOk);
        EXPECT_FALSE(named->getAt(u"A", id) == Quarn::eOk);
    }
    EXPECT_EQ(named->getAt(u"B", id), Quarn::eKeyNotFound);
    {
        const OpenedObject<OxDbObject> object(first, OxDb::kForWrite);
        object->createExtensionDictionary();
        const OpenedObject<OxDbDictionary> own(object->extensionDictionary(), OxDb::kForWrite);
        EXPECT_EQ(own->setAt(u"C", object.get(), id), Quarn::eInvalidInput) << "an object can't own itself";
    }

    // An erased object can't be restored after another one has taken its name.
    const OxDbObjectId second = enter(*other, u"B");
    const OpenedObject<OxDbObject> erased(first, OxDb::kForWrite, true);
    EXPECT_EQ(erased->erase(false), Quarn::eDuplicateKey);
    OpenedObject<OxDbObject>(second, OxDb::kForWrite)->erase();
    // Erasing the second object doesn't give the name back to the first. The name counts as
    // missing, and the first object remains erased.
    EXPECT_EQ(other->remove(u"B"), Quarn::eKeyNotFound);
    EXPECT_TRUE(erased->isErased());
}

TEST_F(Contents, ObjectsThatCannotBeOpenedRemainInTheirDictionary) {
    struct : OxDbObjectOverrule {
        bool isApplicable(const OxRxObject*) const override { return true; }
        Quarn::ErrorStatus open(OxDbObject*, OxDb::OpenMode) override { return Quarn::eNotApplicable; }
    } refusing;
    const OpenedObject<OxDbDictionary> named(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
    const OxDbObjectId id = enter(*named, u"A");
    OxDbObjectId removed;
    // The overrule applies to all database objects, so the dictionary is opened and the entry made
    // before it is registered. It must also be removed before any object is opened again for the
    // checks below, and before `refusing` is destroyed.
    OxRxOverrule::addOverrule(OxDbObject::desc(), &refusing);
    EXPECT_EQ(named->remove(u"A", removed), Quarn::eNotApplicable);
    OxRxOverrule::removeOverrule(OxDbObject::desc(), &refusing);
    // remove() has to open the object to clear its owner. If that fails, the entry, the owner and
    // the output id must all stay as they were. Otherwise the dictionary and the object would
    // disagree about who owns whom.
    EXPECT_TRUE(removed.isNull());
    EXPECT_EQ(named->getAt(u"A", removed), Quarn::eOk);
    EXPECT_EQ(OpenedObject<OxDbObject>(id)->ownerId(), named->objectId());
}

TEST_F(Contents, CopyingFieldsToADictionaryKeepsItsEntries) {
    const OpenedObject<OxDbDictionary> from(drawing.materialDictionaryId());
    const OpenedObject<OxDbDictionary> to(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
    const Names before = names(*to);
    // Entries are bound to their owner, so they are left out when the fields of another dictionary
    // are copied. Otherwise the same objects would be listed in two dictionaries.
    EXPECT_EQ(to->copyFrom(from.get()), Quarn::eOk);
    EXPECT_EQ(names(*to), before);
}

TEST_F(Contents, CopyingFieldsKeepsNamesAndEntities) {
    OxDbObjectId ids[2], entity;
    for (int i = 0; i < 2; ++i) {
        auto* block = new OxDbBlockTableRecord;
        block->setName(i ? u"Second" : u"First");
        ASSERT_EQ(OpenedObject<OxDbSymbolTable>(drawing.blockTableId(), OxDb::kForWrite)->add(block, ids[i]),
                  Quarn::eOk);
        auto* line = new OxDbLine;
        // `entity` is overwritten in each round, so after the loop it is the line of the second
        // block. The origins are (0, 0, 0) and (1, 0, 0), which shows below whether ordinary
        // fields were copied.
        EXPECT_EQ(block->appendEntity(entity, line), Quarn::eOk);
        line->close();
        block->setOrigin(OxGePoint3d(i, 0, 0));
        block->close();
    }
    const auto holdsItsOwn = [&] {
        const OpenedObject<OxDbBlockTableRecord> block(ids[1]);
        // The list is compared with its end before its first element is read, so an empty block
        // gives false instead of an invalid access.
        return block->entities().begin() != std::default_sentinel && *block->entities().begin() == entity &&
               block->getName() == u"Second";
    };
    undoMark(&drawing);
    {
        const OpenedObject<OxDbBlockTableRecord> from(ids[0]), to(ids[1], OxDb::kForWrite);
        EXPECT_EQ(to->copyFrom(from.get()), Quarn::eOk);
        // The origin changes from (1, 0, 0) to that of the first block, while the name and the
        // entities stay. Copying the name would create a duplicate in the block table.
        EXPECT_EQ(to->origin(), OxGePoint3d());
        EXPECT_EQ(to->swapIdWith(drawing.modelSpaceId()), Quarn::eInvalidInput);
    }
    EXPECT_TRUE(holdsItsOwn());
    undo(&drawing);
    EXPECT_TRUE(holdsItsOwn());

    // An object that replaces the block has a list of its own. Undo restores the former list.
    {
        OxDbObject* former = nullptr;
        ASSERT_EQ(oxdbOpenObject(former, ids[1], OxDb::kForWrite), Quarn::eOk);
        auto* successor = new OxDbBlockTableRecord;
        successor->setName(u"Second");
        // The successor takes over the id of the former object. The status eObjectToBeDeleted
        // tells the caller that the former object has left the drawing and must be deleted here,
        // while the successor is open and has to be closed.
        ASSERT_EQ(former->handOverTo(successor), Quarn::eObjectToBeDeleted);
        delete former;
        successor->close();
    }
    // In the first round the state comes from the replacement itself, in the second from redo().
    // Both must give the block a list without the line, and undo must bring the line back each
    // time.
    for (int round = 0; round < 2; ++round) {
        EXPECT_FALSE(holdsItsOwn());
        undo(&drawing);
        EXPECT_TRUE(holdsItsOwn());
        redo(&drawing);
    }
}

TEST_F(Contents, SymbolTablesIgnoreCase) {
    const OpenedObject<OxDbSymbolTable> layers(drawing.layerTableId(), OxDb::kForWrite);
    const auto add = [&](const char16_t* name, OxDbObjectId& id) {
        auto record = std::make_unique<OxDbLayerTableRecord>();
        record->setName(name);
        // The table takes the record only on success, whose status is zero. Then the unique_ptr
        // lets go of it and the record is closed. After a failure the unique_ptr deletes it.
        const auto status = layers->add(record.get(), id);
        if (!status) record.release()->close();
        return status;
    };
    OxDbObjectId road, other;
    EXPECT_EQ(add(u"Road", road), Quarn::eOk);
    EXPECT_EQ(add(u"ROAD", other), Quarn::eDuplicateKey);
    EXPECT_EQ(add(u"", other), Quarn::eInvalidInput);
    EXPECT_TRUE(layers->has(u"road"));
    {
        const OpenedObject<OxDbLayerTableRecord> record(road, OxDb::kForWrite);
        EXPECT_EQ(record->getName(), u"Road");
        EXPECT_EQ(record->setName(u"0"), Quarn::eDuplicateKey);
        // A record may change the case of its own name. The check for duplicates ignores case, so
        // it must leave out the record itself, or "ROAD" would collide with "Road".
        EXPECT_EQ(record->setName(u"ROAD"), Quarn::eOk);
        EXPECT_EQ(record->setName(u"Path"), Quarn::eOk);
    }
    // The table must follow a rename made through the record: the old name is free and the new one
    // leads to the same id.
    EXPECT_FALSE(layers->has(u"road"));
    EXPECT_EQ(layers->getAt(u"PATH", other), Quarn::eOk);
    EXPECT_EQ(other, road);
}

TEST_F(Contents, ABlockKeepsTheOrderOfItsEntities) {
    const auto entities = [&] {
        std::vector<double> found;
        for (const OxDbObjectId id : OpenedObject<OxDbBlockTableRecord>(drawing.modelSpaceId())->entities())
            found.push_back(OpenedObject<OxDbLine>(id)->endPoint().x);
        return found;
    };
    std::vector<OxDbObjectId> ids;
    for (const double x : {1, 2, 3}) {
        auto* line = new OxDbLine({0, 0, 0}, {x, 0, 0});
        OxDbObjectId id;
        const OpenedObject<OxDbBlockTableRecord> block(drawing.modelSpaceId(), OxDb::kForWrite);
        ASSERT_EQ(block->appendEntity(id, line), Quarn::eOk);
        EXPECT_EQ(line->blockId(), drawing.modelSpaceId());
        line->close();
        ids.push_back(id);
        undoMark(&drawing);
    }
    OpenedObject<OxDbLine>(ids[0], OxDb::kForWrite)->erase();
    EXPECT_EQ(entities(), (std::vector<double>{2, 3}));
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(entities(), (std::vector<double>{1, 2}));
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(entities(), (std::vector<double>{1, 2, 3}));
}

TEST_F(Contents, EntitiesOnLockedLayersCannotBeOpenedForWrite) {
    auto* line = new OxDbLine;
    OxDbObjectId id;
    ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(drawing.modelSpaceId(), OxDb::kForWrite)->appendEntity(id, line),
              Quarn::eOk);
    line->close();
    const OpenedObject<OxDbLayerTableRecord> layer(drawing.layerZero(), OxDb::kForWrite);
    for (const bool locked : {true, false}) {
        // The lock takes effect at once, although the layer is still open for write. Opening an
        // entity for read isn't affected by it.
        layer->setIsLocked(locked);  // the layer itself is still open
        EXPECT_EQ(OpenedObject<OxDbLine>(id, OxDb::kForWrite).status(), locked ? Quarn::eLayerLocked : Quarn::eOk);
        EXPECT_EQ(OpenedObject<OxDbLine>(id).status(), Quarn::eOk);
    }
    layer->setIsLocked(true);
    // The layer is erased while it is locked. An erased layer no longer protects its entities, so
    // the line can be opened for write again.
    layer->erase();
    EXPECT_EQ(OpenedObject<OxDbLine>(id, OxDb::kForWrite).status(), Quarn::eOk);
}

TEST_F(Contents, ObjectsCanBeMovedOutOfAnErasedDictionary) {
    OxDbObjectId from, to, id;
    for (OxDbObjectId* const dictionary : {&from, &to})
        ASSERT_EQ(findOrMakeEntry<OxDbDictionary>(drawing.namedObjectsDictionaryId(), dictionary == &from ? u"A" : u"B",
                                                  *dictionary),
                  Quarn::eOk);
    ASSERT_EQ(findOrMakeEntry<OxDbDictionary>(from, u"Part", id), Quarn::eOk);
    const OpenedObject<OxDbDictionary> former(from, OxDb::kForWrite);
    former->erase();
    // The object still names the erased dictionary as its owner. setAt() must be able to remove it
    // from there, or it would appear in both dictionaries once the former one is restored.
    EXPECT_EQ(OpenedObject<OxDbDictionary>(to, OxDb::kForWrite)
                  ->setAt(u"Part", OpenedObject<OxDbObject>(id, OxDb::kForWrite).get(), id),
              Quarn::eOk);
    former->erase(false);
    EXPECT_EQ(former->numEntries(), 0);
}

TEST_F(Contents, AnonymousBlocksAreNumberedAndFindTheirReferences) {
    OxDbObjectId ids[2];
    for (OxDbObjectId& id : ids) {
        auto* block = new OxDbBlockTableRecord;
        // "*U" is only a prefix. Adding the record to the table appends the next number, so the
        // two blocks become "*U1" and "*U2".
        block->setName(u"*U");
        ASSERT_EQ(OpenedObject<OxDbSymbolTable>(drawing.blockTableId(), OxDb::kForWrite)->add(block, id), Quarn::eOk);
        EXPECT_EQ(block->getName(), id == ids[0] ? u"*U1" : u"*U2");
        block->close();
    }
    const auto addReference = [&](OxDbObjectId block) {
        auto* const reference = new OxDbBlockReference({1, 2, 3}, block);
        OxDbObjectId id;
        const OpenedObject<OxDbBlockTableRecord> space(drawing.modelSpaceId(), OxDb::kForWrite);
        EXPECT_EQ(space->appendEntity(id, reference), Quarn::eOk);
        reference->close();
        return id;
    };
    const OxDbObjectId referenceId = addReference(ids[0]);
    const auto referencesOf = [](OxDbObjectId block) {
        OxArray<OxDbObjectId> found;
        OpenedObject<OxDbBlockTableRecord>(block)->getBlockReferenceIds(found);
        return std::vector<OxDbObjectId>(found.begin(), found.end());
    };
    using Ids = std::vector<OxDbObjectId>;
    EXPECT_EQ(referencesOf(ids[0]), Ids{referenceId});
    EXPECT_EQ(referencesOf(ids[1]), Ids{});

    // References are returned in order of creation, even if undo restores them in a different order.
    undoMark(&drawing);
    const OxDbObjectId other = addReference(ids[0]);
    undoMark(&drawing);
    // Changing the block of a reference must update two lists: the reference leaves that of the
    // first block and enters that of the second.
    OpenedObject<OxDbBlockReference>(referenceId, OxDb::kForWrite)->setBlockTableRecord(ids[1]);
    undoMark(&drawing);
    EXPECT_EQ(referencesOf(ids[0]), Ids{other});
    EXPECT_EQ(referencesOf(ids[1]), Ids{referenceId});
    // The first undo returns the older reference to the first block, which then already lists the
    // newer one. The result must still be {older, newer}. The second undo removes the newer one,
    // and redo brings it back.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(referencesOf(ids[0]), (Ids{referenceId, other}));
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(referencesOf(ids[0]), Ids{referenceId});
    EXPECT_TRUE(redo(&drawing));
    EXPECT_EQ(referencesOf(ids[0]), (Ids{referenceId, other}));
}

TEST_F(Contents, ArrowheadsAreBlocks) {
    oxdbHostApplicationServices()->setWorkingDatabase(&drawing);
    struct {
        const char16_t* block;
        const char16_t* shown;
    } const arrows[] = {{u"_Dot", u"Dot"}, {u"", u""}, {u"_Open30", u"Open30"}};
    for (const auto& [block, shown] : arrows) {
        OxDbObjectId id, again;
        // findArrowId() only looks for the block, so it must fail as long as getArrowId() hasn't
        // created it. The second call of getArrowId() finds the existing block instead of making
        // another.
        EXPECT_EQ(OxDmUtil::findArrowId(block, &drawing, id), Quarn::eKeyNotFound);
        ASSERT_EQ(OxDmUtil::getArrowId(block, id), Quarn::eOk);
        EXPECT_EQ(OxDmUtil::getArrowId(block, again), Quarn::eOk);
        EXPECT_EQ(id, again);
        EXPECT_EQ(OxDmUtil::arrowName(id), CString(block));
        // The global name drops the leading underscore: "_Dot" is shown as "Dot". The empty name
        // remains empty.
        EXPECT_EQ(OxDmUtil::globalArrowName(id), CString(shown));
    }
    for (const OxDbObjectId none : {OxDbObjectId(), drawing.layerZero(), drawing.modelSpaceId()})
        EXPECT_FALSE(OxDmUtil::globalArrowName(none));
    OxDbObjectId id;
    EXPECT_EQ(OxDmUtil::getArrowId(u"Site|MyArrow", id), Quarn::eKeyNotFound);
    // The working database is global state. It is cleared before the drawing of this test is
    // destroyed, which also allows the failure without a database to be checked.
    oxdbHostApplicationServices()->setWorkingDatabase(nullptr);
    EXPECT_EQ(OxDmUtil::getArrowId(u"_Dot", id), Quarn::eNoDatabase);
}

TEST(SymbolNames, AreChecked) {
    const std::u16string longest(255, u'x');
    // The limit is 255 characters, so `longest` passes and one more "x" fails. A backslash is
    // accepted only as the start of a complete escape sequence: "\M+" needs five hexadecimal
    // digits, as in "1A2b3", and "1A2b" has just four.
    const std::pair<std::u16string, bool> cases[] = {
        {u"Road 1-a_ä", true}, {u"", false},          {longest, true},      {longest + u"x", false}, {u"a|b", false},
        {u"a`b", false},       {u"\\M+1A2b3x", true}, {u"\\M+1A2b", false}, {u"a\\b", false},
    };
    for (const auto& [name, good] : cases)
        EXPECT_EQ(OxDbSymbolUtilities::servicesPtr106()->validateSymbolName(name.c_str(), false),
                  good ? Quarn::eOk : Quarn::eInvalidInput);
}

TEST_F(Contents, VariablesNotifyListenersAndCanBeUndone) {
    struct Listener : OxDbDatabaseReactor {
        void headerSysVarWillChange(const OxDbDatabase* d, const char16_t* name) override {
            heard += CString(name) + u" " + CString(char16_t(u'0' + d->lunits())) + u", ";
        }
        void headerSysVarChanged(const OxDbDatabase* d, const char16_t*, bool) override {
            heard += char16_t(u'0' + d->lunits());
        }
        CString heard;
    } listener;
    drawing.addReactor(&listener);
    EXPECT_EQ(drawing.lunits(), 4);
    drawing.setLunits(2);
    drawing.removeReactor(&listener);
    // The first notification arrives before the change and still sees 4, and the second one sees
    // 2. Adding the value to the character "0" works because both values have one digit.
    EXPECT_EQ(listener.heard, u"LUNITS 4, 2");
    undoMark(&drawing);
    drawing.setMapCoordinateSystem(u"UTM-32");
    EXPECT_TRUE(undo(&drawing));
    EXPECT_TRUE(drawing.getMapCoordinateSystem().IsEmpty());
    // No mark was set before the first change. The second undo therefore goes back to the
    // beginning of the history, where the value was 4.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(drawing.lunits(), 4);
}

TEST_F(Contents, ADrawingHasOnlyOneGeographicDataObject) {
    OxDbObjectId id;
    EXPECT_EQ(oxdbGetGeoDataObjId(&drawing, id), Quarn::eKeyNotFound);
    drawing.setMapCoordinateSystem(u"UTM-32");
    EXPECT_EQ(oxdbGetGeoDataObjId(&drawing, id), Quarn::eKeyNotFound);

    auto* data = new OxDbGeoData;
    EXPECT_EQ(data->northDirection(), 0);
    ASSERT_EQ(data->postToDb(&drawing), Quarn::eOk);
    // The object had no coordinate system or units of its own. It gets both from the drawing when
    // it is added.
    EXPECT_EQ(data->coordinateSystem(), u"UTM-32");
    EXPECT_EQ(data->horizontalUnits(), drawing.insunits());
    data->setNorthDirectionVector({std::sin(-0.5), std::cos(-0.5)});
    // The angle is measured clockwise from the y axis and brought into the range from 0 to 2π. The
    // vector for -0.5 lies to the left of that axis, so the result is about 5.783.
    EXPECT_NEAR(data->northDirection(), 2 * std::numbers::pi - 0.5, 1e-12);
    data->close();
    EXPECT_EQ(oxdbGetGeoDataObjId(&drawing, id), Quarn::eOk);
    auto second = std::make_unique<OxDbGeoData>();
    EXPECT_EQ(second->postToDb(&drawing), Quarn::eAlreadyInDb);
}

TEST_F(Contents, AnEntityNameCanBeConvertedBackToItsId) {
    ResbufChain chain;
    chain.append(resbufNewName(5006, drawing.layerZero())).append(resbufNewName(5006, {}));
    OxDbObjectId id;
    EXPECT_EQ(oxdbGetObjectId(id, chain->resval.rlname), Quarn::eOk);
    EXPECT_EQ(id, drawing.layerZero());
    // A null id can also be stored as an entity name. Converting it back reports an error and
    // clears `id`, which still held the layer from the previous call.
    EXPECT_EQ(oxdbGetObjectId(id, chain->rbnext->resval.rlname), Quarn::eNullObjectId);
    EXPECT_TRUE(id.isNull());
}

TEST_F(Contents, AnXrecordStoresValuesAndBytes) {
    auto* record = new OxDbXrecord;
    OxDbObjectId id;
    ASSERT_EQ(drawing.addOxDbObject(id, record), Quarn::eOk);
    ResbufChain values;
    values.add(1, u"text").add(70, -7).add(40, 2.5);
    record->setData(values.get());
    record->setBytes("ab", 2);
    EXPECT_EQ(record->data()->rbnext->resval.rint, -7);

    const std::unique_ptr<OxRxObject> copy(record->clone());
    // The clone was made while the record was open. Its values are compared after the record has
    // been closed, against the chain that the test itself still holds.
    record->close();
    const auto& copied = dynamic_cast<const OxDbXrecord&>(*copy);
    EXPECT_TRUE(resbufEqual(copied.data().get(), values.get()));
    EXPECT_EQ(copied.bytes(), (std::vector<std::uint8_t>{'a', 'b'}));
}
