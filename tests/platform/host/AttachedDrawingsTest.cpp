/*
 * Tests drawings that are attached to another drawing, where a block stands for the attached file.
 * The names from that file are listed in the tables of the host behind the block's name and a bar,
 * such as Site|Walls, until the block is detached or bound. Several tests save a drawing and
 * attach the new file to that same drawing; the file keeps the state at the time of saving, so
 * this makes no endless loop. The remaining tests cover failures, drawings attached to each other,
 * moved files, copies and undo.
 */
#include <gtest/gtest.h>

#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbLine.h"
#include "graphics/OxGiRecorder.h"
#include "host/HostSession.h"
#include "machine/Files.h"
#include "machine/TestMachine.h"
#include "machine/VyreFilename.h"
#include "support/PrintText.h"

using Quarn::eOk;

namespace {

class AttachedDrawings : public testing::Test {
protected:
    OxDbDatabase* open(const CString& path) {
        OxDbDatabase* drawing = nullptr;
        EXPECT_EQ(host.openDocument(path, drawing), eOk);
        return drawing;
    }

    // Members are destroyed in reverse order, so the session ends while the test machine still
    // exists.
    TestMachine machine;
    HostSession host;
};

// Returns all names in the drawing's tables that begin with `begin`, in order.
CString namesIn(OxDbDatabase* drawing, const CString& begin) {
    // The expected texts below depend on the order of the tables, which is linetypes, text styles,
    // layers and blocks, and on the space after each name.
    CString names;
    for (const OxDbObjectId table :
         {drawing->linetypeTableId(), drawing->textStyleTableId(), drawing->layerTableId(), drawing->blockTableId()})
        for (const auto& entry : OpenedObject<OxDbSymbolTable>(table)->records())
            if (const CString name = OpenedObject<OxDbSymbolTableRecord>(entry.id)->getName();
                name.View().starts_with(begin.View()))
                names += name + u' ';
    return names;
}

void addLayer(OxDbDatabase* drawing, const char16_t* name) {
    OxDbObjectId id;
    EXPECT_EQ(addNewRecord<OxDbLayerTableRecord>(drawing->layerTableId(), name, id), eOk);
}

}  // namespace

TEST_F(AttachedDrawings, AreListedInTheTablesOfTheirHost) {
    OxDbDatabase* document = host.newDocument();
    OxDbObjectId nested, block;
    // Saved before the layer is added, so Walls is expected from site.dwg but not from detail.dwg.
    ASSERT_EQ(document->saveAs(u"C:\\detail.dwg"), eOk);
    ASSERT_EQ(document->attachXref(u"C:\\detail.dwg", u"Detail", nested), eOk);
    addLayer(document, u"Walls");
    ASSERT_EQ(document->saveAs(u"C:\\site.dwg"), eOk);
    host.closeDocument(document);

    document = host.newDocument();
    // The first round ends with detaching, the second with binding. Neither may leave a name with
    // a bar, and the first must also free the name Site for the second.
    for (const bool isBound : {false, true}) {
        ASSERT_EQ(document->attachXref(u"C:\\site.dwg", u"Site", block), eOk);
        EXPECT_EQ(namesIn(document, u"Site|"), u"Site|Standard Site|Detail|Standard Site|Walls Site|Detail ");
        // Renaming the block has to rename everything that came with it in the other tables.
        OpenedObject<OxDbBlockTableRecord>(block, OxDb::kForWrite)->setName(u"Plot");
        EXPECT_EQ(namesIn(document, u"Plot|"), u"Plot|Standard Plot|Detail|Standard Plot|Walls Plot|Detail ");
        EXPECT_EQ(isBound ? document->bindXref(block) : document->detachXref(block), eOk);
        EXPECT_EQ(namesIn(document, u"Site|") + namesIn(document, u"Plot|"), u"");
    }

    // If an attached file has changed, the tables are updated when the drawing is opened again. This isn't an undo
    // step.
    ASSERT_EQ(document->attachXref(u"C:\\site.dwg", u"Here", block), eOk);
    ASSERT_EQ(document->saveAs(u"C:\\host.dwg"), eOk);
    host.closeDocument(document);
    document = host.newDocument();
    addLayer(document, u"Doors");
    // Replaces the attached file by a drawing without Walls and Detail, so both must vanish from
    // the host's tables and Doors must appear.
    ASSERT_EQ(document->saveAs(u"C:\\site.dwg"), eOk);
    host.closeDocument(document);
    ASSERT_EQ(host.openDocument(u"C:\\host.dwg", document), eOk);
    EXPECT_EQ(namesIn(document, u"Here|"), u"Here|Standard Here|Doors ");
    EXPECT_FALSE(undo(document));
}

TEST_F(AttachedDrawings, AreDrawnWhereTheirBlockIsShown) {
    OxDbDatabase* const document = host.newDocument();
    OxDbObjectId id, block;
    auto* const line = new OxDbLine({1, 2, 0}, {3, 4, 0});
    ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(document->modelSpaceId(), OxDb::kForWrite)->appendEntity(id, line),
              eOk);
    line->close();
    ASSERT_EQ(document->saveAs(u"C:\\site.dwg"), eOk);
    ASSERT_EQ(document->attachXref(u"C:\\site.dwg", u"Site", block), eOk);
    OxGiRecorder drawn;
    // The reference isn't added to a drawing; the block's id is enough to find the attached
    // contents.
    OxDbBlockReference({10, 0, 0}, block).worldDraw(&drawn.worldDraw());
    ASSERT_EQ(drawn.primitives().size(), 1u);
    // The line starts at (1, 2, 0) in the file, and the reference moves it by 10 along x.
    EXPECT_EQ(drawn.primitives()[0].worldPoints()[0], OxGePoint3d(11, 2, 0));
}

// Drawings are often named after a block in them. The new block would show itself instead of that one.
TEST_F(AttachedDrawings, CannotBecomeABlockThatTheyContain) {
    OxDbDatabase house, other;
    OxDbObjectId block, id;
    ASSERT_EQ(addNewRecord<OxDbBlockTableRecord>(house.blockTableId(), u"House", block), eOk);
    auto* const reference = new OxDbBlockReference({}, block);
    ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(house.modelSpaceId(), OxDb::kForWrite)->appendEntity(id, reference),
              eOk);
    reference->close();
    ASSERT_EQ(house.saveAs(u"C:\\house.dwg"), eOk);
    // The new block would have the name of the block that the copied reference shows, so inserting
    // fails instead of making House contain itself.
    EXPECT_EQ(other.insert(block, u"House", &house), Quarn::eDuplicateKey);
    // Attaching works, because the inner block is kept apart as House|House. Binding would take
    // that difference away, so it must fail and leave the drawing attached.
    ASSERT_EQ(other.attachXref(u"C:\\house.dwg", u"House", block), eOk);
    EXPECT_EQ(other.bindXref(block), Quarn::eDuplicateKey);
    EXPECT_TRUE(OpenedObject<OxDbBlockTableRecord>(block)->xrefDatabase()) << "still attached";
}

TEST_F(AttachedDrawings, CannotBeExploded) {
    OxDbDatabase* const document = host.newDocument();
    OxDbObjectId id, block;
    ASSERT_EQ(document->saveAs(u"C:\\site.dwg"), eOk);
    ASSERT_EQ(document->attachXref(u"C:\\site.dwg", u"Site", block), eOk);
    auto* const reference = new OxDbBlockReference({}, block);
    const OpenedObject<OxDbBlockTableRecord> space(document->modelSpaceId(), OxDb::kForWrite);
    ASSERT_EQ(space->appendEntity(id, reference), eOk);
    OxArray<void*> parts;
    // Both ways are refused: the one that returns the parts in a list and the one that puts them
    // into the block of the reference.
    EXPECT_EQ(reference->explode(parts), Quarn::eCannotExplodeEntity);
    EXPECT_EQ(reference->explodeToOwnerSpace(), Quarn::eCannotExplodeEntity);
    reference->close();
}

TEST_F(AttachedDrawings, LeaveTheirNameFreeIfAListenerPreventsThem) {
    struct : OxDbDatabaseReactor {
        void objectAppended(const OxDbDatabase*, const OxDbObject* object) override {
            // The listener is told about every kind of object; the pointer is empty for those that
            // aren't blocks.
            const SmartObject<OxDbBlockTableRecord> block(object->objectId(), OxDb::kForWrite);
            if (block && erases) block->erase();
            // In the second phase the new block may stay, but the first layer that arrives with
            // the contents interrupts the work by an exception.
            if (!erases && object->isKindOf(OxDbLayerTableRecord::desc())) throw 1;
        }
        bool erases = true;
    } listener;
    OxDbDatabase source;
    addLayer(&source, u"Walls");
    OxDbObjectId block, line;
    ASSERT_EQ(addNewRecord<OxDbTextStyleTableRecord>(source.textStyleTableId(), u"Notes", block), eOk);
    auto* const entity = new OxDbLine;
    ASSERT_EQ(OpenedObject<OxDbBlockTableRecord>(source.modelSpaceId(), OxDb::kForWrite)->appendEntity(line, entity),
              eOk);
    // The entity uses this layer, so inserting the model space must bring the layer along, which
    // gives the listener its reason to throw.
    entity->setLayer(u"Walls");
    entity->close();
    ASSERT_EQ(source.saveAs(u"C:\\site.dwg"), eOk);

    OxDbDatabase drawing;
    const auto insert = [&] { return drawing.insert(block, u"Inserted", &source); };
    const auto attach = [&] { return drawing.attachXref(u"C:\\site.dwg", u"Site", block); };
    drawing.addReactor(&listener);
    // The block has been added, and erased by the listener, before its contents could be copied.
    // The caller learns this from the result.
    EXPECT_EQ(insert(), Quarn::eWasErased);
    EXPECT_EQ(attach(), Quarn::eWasErased);
    listener.erases = false;
    EXPECT_THROW(static_cast<void>(insert()), int);
    EXPECT_THROW(static_cast<void>(attach()), int);
    // The exception passes through to the caller, but the records that were meant to come with the
    // block must not stay behind.
    EXPECT_FALSE(OpenedObject<OxDbSymbolTable>(drawing.textStyleTableId())->has(u"Site|Notes"));
    drawing.removeReactor(&listener);
    // The same names are used once more. Had one of the four failed attempts left its block
    // behind, these would fail as duplicates.
    EXPECT_EQ(insert(), eOk);
    EXPECT_EQ(attach(), eOk);
}

TEST_F(AttachedDrawings, DoNotGrowIfTheyAreAttachedToEachOther) {
    const CString names[] = {u"North", u"South", u"Yard"};
    const auto fileOf = [](const CString& name) { return u"C:\\" + name + u".dwg"; };
    for (const CString& name : names) {
        OxDbDatabase* const drawing = host.newDocument();
        OxDbObjectId id;
        addLayer(drawing, u"Walls");
        // This name must be missing from the list at the end: names of attached contents are made
        // anew from the files, and left-over ones aren't carried along.
        addLayer(drawing, u"South|Yard|South|Yard|Walls");  // written by earlier releases
        EXPECT_EQ(addNewRecord<OxDbLinetypeTableRecord>(drawing->linetypeTableId(), u"Dashes", id), eOk);
        EXPECT_EQ(addNewRecord<OxDbBlockTableRecord>(drawing->blockTableId(), u"Door", id), eOk);
        ASSERT_EQ(host.saveDocumentAs(drawing, fileOf(name)), eOk);
    }
    // The first round attaches each drawing to the other two. The later rounds just open and save
    // them, as each pass could add another level of names.
    for (int round = 0; round < 5; ++round)
        for (const CString& name : names) {
            OxDbDatabase* const drawing = open(fileOf(name));
            OxDbObjectId block;
            for (const CString& other : names)
                if (!round && other != name) {
                    EXPECT_EQ(drawing->attachXref(fileOf(other), other, block), eOk);
                }
            ASSERT_EQ(host.saveDocument(drawing), eOk);
            host.closeDocument(drawing);
        }
    // The tables list the contents of the attached drawing and of the drawings that are attached to it, but nothing
    // from further down.
    EXPECT_EQ(namesIn(open(u"C:\\North.dwg"), u"South|"),
              u"South|Dashes South|North|Dashes South|Yard|Dashes "
              u"South|Standard South|North|Standard South|Yard|Standard "
              u"South|Walls South|North|Walls South|Yard|Walls "
              u"South|Door South|North South|North|Door South|North|South South|North|Yard "
              u"South|Yard South|Yard|Door South|Yard|North South|Yard|South ");
}

TEST_F(AttachedDrawings, AreFoundNextToTheirHostIfTheyWereMoved) {
    const struct {
        const char16_t *path, *found;
    } cases[] = {
        {u"C:\\Sites\\site.dwg", u"C:\\Sites\\site.dwg"},  // the drawing's folder has a file of this name too
        {u"C:\\Former\\site.dwg", u"C:\\Job\\site.dwg"},
        {u"C:\\Sites\\damaged.dwg", u""},  // the damaged file isn't replaced by another one
        {u"C:\\Former\\gone.dwg", u""},
        {u"C:\\Former\\plan.dwg", u""},  // this is the name of the drawing itself
    };
    // Writes the blocks with just a path instead of attaching the files, so a path may lead to a
    // file that doesn't exist. The path also serves as the block's name, by which shownIn finds
    // it.
    const auto save = [](const CString& file, std::span<const CString> attached) {
        OxDbDatabase drawing;
        for (const CString& path : attached) {
            OxDbObjectId block;
            EXPECT_EQ(addNewRecord<OxDbBlockTableRecord>(drawing.blockTableId(), path, block), eOk);
            OpenedObject<OxDbBlockTableRecord>(block, OxDb::kForWrite)->setXrefPath(path);
        }
        EXPECT_TRUE(VyreFilename(file).folder().createFolderTree());
        EXPECT_EQ(drawing.saveAs(file), eOk);
    };
    // Returns the drawing that was loaded for the block, or null if no file was accepted.
    const auto shownIn = [](const OxDbDatabase& drawing, const char16_t* path) {
        OxDbObjectId block;
        EXPECT_EQ(OpenedObject<OxDbSymbolTable>(drawing.blockTableId())->getAt(path, block), eOk);
        return OpenedObject<OxDbBlockTableRecord>(block)->xrefDatabase();
    };
    std::vector<CString> paths;
    for (const auto& [path, found] : cases) paths.push_back(path);
    // A good damaged.dwg lies next to the plan, while the one in the Sites folder is overwritten
    // with text below. This shows that the search is for missing files, not for unreadable ones.
    for (const char16_t* const file : {u"C:\\Sites\\site.dwg", u"C:\\Job\\damaged.dwg"}) save(file, {});
    save(u"C:\\Job\\site.dwg", std::vector<CString>{u"C:\\Former\\damaged.dwg"});
    save(u"C:\\Job\\plan.dwg", paths);
    ASSERT_TRUE(writeWholeFile(u"C:\\Sites\\damaged.dwg", "no drawing"));

    OxDbDatabase* const plan = open(u"C:\\Job\\plan.dwg");
    OxDbDatabase* copy = nullptr;
    // The copy is saved in another folder, where none of the attached files are. It can only show
    // the same drawings if it keeps the places where they were found.
    ASSERT_EQ(plan->wblock(copy), eOk);
    ASSERT_EQ(copy->saveAs(u"C:\\copy.dwg"), eOk);
    // The new drawing belongs to the caller. It is deleted first and opened again from its file,
    // so the check covers what was saved.
    delete copy;
    for (const OxDbDatabase* const drawing : {plan, open(u"C:\\copy.dwg")})
        for (const auto& [path, found] : cases)
            EXPECT_EQ(CString(oxdbOriginalXrefFullPathFor(shownIn(*drawing, path))), found) << utf8Of(path);

    OxDbDatabase* const site = shownIn(*plan, u"C:\\Former\\site.dwg");
    ASSERT_TRUE(site);
    // Loads what the attached drawing has attached itself. The missing file is then looked for
    // next to site.dwg, in the Job folder, and there a readable one exists.
    site->loadXrefs();
    const OxDbDatabase* const nested = shownIn(*site, u"C:\\Former\\damaged.dwg");
    EXPECT_EQ(CString(oxdbOriginalXrefFullPathFor(nested)), u"C:\\Job\\damaged.dwg");
}

TEST_F(AttachedDrawings, AreDetachedWhenTheirBindingIsRedone) {
    OxDbDatabase* const drawing = host.newDocument();
    OxDbObjectId block;
    ASSERT_EQ(drawing->saveAs(u"C:\\site.dwg"), eOk);
    ASSERT_EQ(drawing->attachXref(u"C:\\site.dwg", u"Site", block), eOk);
    // The two marks enclose the binding alone, so one undo takes it back and leaves the drawing
    // attached.
    undoMark(drawing);
    ASSERT_EQ(drawing->bindXref(block), eOk);
    undoMark(drawing);
    ASSERT_TRUE(undo(drawing));
    // Undo brings back the attached block, and this loads its drawing again. Redo then has a
    // loaded drawing to let go of, which is the case tested here.
    drawing->loadXrefs();
    EXPECT_TRUE(OpenedObject<OxDbBlockTableRecord>(block)->xrefDatabase());
    ASSERT_TRUE(redo(drawing));
    EXPECT_FALSE(OpenedObject<OxDbBlockTableRecord>(block)->xrefDatabase());
}

TEST_F(AttachedDrawings, KeepTheirPathInCopiesOfTheHost) {
    // The second file has the same name and lies in the plan's folder, where a missing file is
    // looked for.
    const CString site = u"C:\\Sites\\site.dwg", namesake = u"C:\\Job\\site.dwg";
    for (const CString& file : {site, namesake}) {
        EXPECT_TRUE(VyreFilename(file).folder().createFolderTree());
        ASSERT_EQ(OxDbDatabase().saveAs(file), eOk);
    }
    OxDbDatabase* const plan = host.newDocument();
    OxDbObjectId block;
    ASSERT_EQ(host.saveDocumentAs(plan, u"C:\\Job\\plan.dwg"), eOk);
    ASSERT_EQ(plan->attachXref(site, u"Site", block), eOk);
    // The file goes away while its drawing is attached. If copying searched for it again, it would
    // come upon the namesake.
    ASSERT_TRUE(deleteFile(site));
    OxDbDatabase* made = nullptr;
    ASSERT_EQ(plan->wblock(made), eOk);
    const std::unique_ptr<OxDbDatabase> copy(made);
    ASSERT_EQ(OpenedObject<OxDbSymbolTable>(copy->blockTableId())->getAt(u"Site", block), eOk);
    // The copy must name the file that was attached, not the one that a search would find now.
    EXPECT_EQ(OpenedObject<OxDbBlockTableRecord>(block)->xrefPath(), site);
}
