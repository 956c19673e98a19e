/*
 * Checks that a reference to an object in another drawing survives filing, copying, binding and
 * undo, or becomes null, but never leads to a wrong object. Such a reference is filed as two
 * handles, that of the attachment in the holding drawing and that of the object in the attached
 * one. Several tests therefore build drawings whose handles coincide on purpose, so that a mix-up
 * would find an existing object instead of failing. Mark carries a reference through real drawing
 * files, while the recorder and player file one directly.
 */
#include "framework/KivReferences.h"

#include <gtest/gtest.h>

#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbIdMapping.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "machine/TestMachine.h"
#include "runtime/HostRuntime.h"
#include "support/PrintText.h"

using Quarn::eOk;

namespace {

// An entity with a reference to an object of any drawing.
class Mark : public OxDbEntity {
public:
    OXRX_DECLARE_MEMBERS(Mark);

    // Reads in the order in which dwgOutFields writes: first the data of the base class, then the
    // reference, with the same second argument.
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer) override {
        OxDbEntity::dwgInFields(filer);
        return to.dwgIn(filer, 1);
    }
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const override {
        OxDbEntity::dwgOutFields(filer);
        return to.dwgOut(filer, 1);
    }

    KivCrossReference to;
};
OXRX_DEFINE_MEMBERS(Mark)
const HostClasses classes{{u"Mark", u"OxDbEntity", oxrxCreate<Mark>, u"MARK"}};

// Appends to model space, which then owns the entity. The block is closed again at the end of the
// statement that opens it, and the entity is closed here, so callers can open either one
// afterwards.
OxDbObjectId addEntity(OxDbDatabase& drawing, OxDbEntity* entity) {
    OxDbObjectId id;
    EXPECT_EQ(OpenedObject<OxDbBlockTableRecord>(drawing.modelSpaceId(), OxDb::kForWrite)->appendEntity(id, entity),
              eOk);
    entity->close();
    return id;
}

// The name is the same for any path, so attachments of different files compete for one name when a
// drawing is copied into another.
OxDbObjectId attach(OxDbDatabase& drawing, const CString& path) {
    OxDbObjectId block;
    EXPECT_EQ(drawing.attachXref(path, u"Site", block), eOk);
    return block;
}

}  // namespace

TEST(KivCrossReference, FindsItsObjectAgainWhenTheDrawingIsAttached) {
    OxDbDatabase holder, other;
    other.setFileName(u"C:\\other.dwg", true);
    const OxDbObjectId target = other.layerZero();
    OxDbObjectId attachment;
    {
        const SmartObject<OxDbSymbolTable> blocks(holder.blockTableId(), OxDb::kForWrite);
        auto* const block = new OxDbBlockTableRecord;
        block->setName(u"Other");
        ASSERT_EQ(blocks->add(block, attachment), Quarn::eOk);
        block->setXrefDatabase(&other);
        block->close();
    }
    // Changes the drawing behind the attachment without touching the block itself, as when an
    // attached file is unloaded and loaded again.
    const auto attach = [&](OxDbDatabase* drawing) {
        SmartObject<OxDbBlockTableRecord>(attachment, OxDb::kForWrite)->setXrefDatabase(drawing);
    };
    // The record keeps handles instead of ids, so reading it has to find the objects again by way
    // of the holder.
    const auto saved = [&](const KivCrossReference& reference) {
        DwgRecord record(DwgRecord::Ids::handles);
        DwgRecorder filer(record, OxDbDwgFiler::kFileFiler, &holder);
        EXPECT_EQ(reference.dwgOut(&filer, 1), Quarn::eOk);
        return record;
    };
    const auto read = [&](const DwgRecord& record) {
        DwgPlayer filer(record, OxDbDwgFiler::kFileFiler, &holder);
        KivCrossReference reference;
        EXPECT_EQ(reference.dwgIn(&filer, 1), Quarn::eOk);
        return reference;
    };

    const KivCrossReference reference(target, &holder);
    EXPECT_EQ(reference.objectId(), target);
    // The further word is the attachment's handle. Together with the target's own handle it
    // identifies the object from within the holder.
    EXPECT_EQ(reference.furtherWord(), attachment.handle().value());
    std::vector<OxDbHandle> handles;
    reference.handles(handles);
    EXPECT_EQ(handles, (std::vector{attachment.handle(), target.handle()}));

    // Without a drawing behind the attachment there is no object to find, but the handle has to be
    // kept, or saving in this state would lose the reference.
    attach(nullptr);
    const KivCrossReference unresolved = read(saved(reference));
    EXPECT_TRUE(unresolved.objectId().isNull());
    EXPECT_EQ(unresolved.handle(), target.handle());
    attach(&other);
    // The same reference object resolves now without being read again, so the lookup can't be
    // settled once at reading time.
    EXPECT_EQ(unresolved.objectId(), target);
    EXPECT_TRUE(read(saved(unresolved)).equals(reference));

    // An object of the holder itself needs no attachment, which a further word of 0 stands for.
    const KivCrossReference own(holder.layerZero(), &holder);
    EXPECT_EQ(own.furtherWord(), 0u);
    EXPECT_TRUE(read(saved(own)).equals(own));
}

// Handles alone can't tell the drawings apart: the first attachment has the same handle in each drawing, and so has the
// first entity.
TEST(KivCrossReference, CopiesReferToTheSameObjectOrNone) {
    const TestMachine machine;
    const CString site = u"C:\\site.dwg", elsewhere = u"C:\\other.dwg", none;
    // Both files are made by the same steps, so their entities have equal handles. A reference
    // that ended up in the wrong file would still find a Mark there.
    for (const CString& path : {site, elsewhere}) {
        OxDbDatabase drawing;
        addEntity(drawing, new Mark);
        ASSERT_EQ(drawing.saveAs(path), eOk);
    }
    OxDbDatabase plan;
    const OxDbObjectId block = attach(plan, site);
    const OxDbObjectId space = OpenedObject<OxDbBlockTableRecord>(block)->xrefDatabase()->modelSpaceId();
    const OxDbObjectId target = *OpenedObject<OxDbBlockTableRecord>(space)->entities().begin();
    auto* const mark = new Mark;
    mark->to = KivCrossReference(target);
    OxArray<OxDbObjectId> ids;
    ids.append(addEntity(plan, mark));

    // Saves the drawing and reads it again. Returns the path of the drawing that the copied reference then leads to.
    const auto leadsInto = [&](OxDbDatabase& drawing) {
        EXPECT_EQ(drawing.saveAs(u"C:\\copy.dwg"), eOk);
        OxDbDatabase read(false);
        EXPECT_EQ(read.readDwgFile(u"C:\\copy.dwg"), eOk);
        // The attached drawings must be loaded before the reference can lead into one of them.
        read.loadXrefs();
        for (std::size_t i = 0; i < read.objects().size(); ++i)
            if (const SmartObject<Mark> copy(read.objects().idAt(i)); copy) {
                const OxDbObjectId found = copy->to.objectId();
                // A handle that differs would mean a wrong object. The path returned below then
                // tells whether the drawing is right too, and is empty for a null reference.
                EXPECT_TRUE(found.isNull() || found.handle() == target.handle());
                return CString(oxdbOriginalXrefFullPathFor(found.database()));
            }
        ADD_FAILURE() << "not copied";
        return none;
    };
    EXPECT_EQ(leadsInto(plan), site);

    const auto copyObjects = [&](OxDbDatabase& to, OxDb::DuplicateRecordCloning duplicates) {
        OxDbIdMapping map;
        EXPECT_EQ(plan.wblockCloneObjects(ids, to.modelSpaceId(), map, duplicates), eOk);
    };
    // The ways to bring the content of one drawing into another: cloning with either treatment of
    // duplicates, inserting, and binding an attachment. A failure prints the index of the way in
    // this array.
    const std::function<void(OxDbDatabase&)> ways[] = {
        [&](OxDbDatabase& to) { copyObjects(to, OxDb::kKeepPresent); },
        [&](OxDbDatabase& to) { copyObjects(to, OxDb::kReplacePresent); },  // attachments aren't replaced
        [&](OxDbDatabase& to) { EXPECT_EQ(to.insert(OxGeMatrix3d(), &plan), eOk); },
        [&](OxDbDatabase& to) {
            OxDbObjectId bound;
            EXPECT_EQ(plan.saveAs(u"C:\\plan.dwg"), eOk);
            EXPECT_EQ(to.attachXref(u"C:\\plan.dwg", u"Plan", bound), eOk);
            EXPECT_EQ(to.bindXref(bound), eOk);
        }};
    // The order matters: ids keeps the block reference once it is appended, so the round without
    // it has to come first.
    for (const bool isShown : {false, true}) {
        // The attachment is copied with the block reference that shows it, unless the other drawing has an attachment
        // of that name.
        if (isShown) ids.append(addEntity(plan, new OxDbBlockReference({}, block)));
        for (const CString& present : {none, site, elsewhere})
            for (const auto& copy : ways) {
                // A new target for each combination, so that nothing copied earlier can supply the
                // attachment.
                OxDbDatabase to;
                if (!present.IsEmpty()) attach(to, present);
                copy(to);
                // For example, if "Site" already stands for other.dwg, the copy must be null,
                // although other.dwg has an entity with the right handle. An attachment of
                // site.dwg that is present doesn't help either when the block reference isn't
                // copied.
                EXPECT_EQ(leadsInto(to), isShown && present != elsewhere ? site : none)
                    << &copy - ways << ' ' << isShown << ' ' << present.GetLength();
            }
        OxDbDatabase* whole = nullptr;
        // Copying the whole drawing takes the attachment along, whether or not a block reference
        // shows it.
        ASSERT_EQ(plan.wblock(whole), eOk);
        // The caller owns the new drawing. The temporary pointer deletes it at the end of the
        // statement.
        EXPECT_EQ(leadsInto(*std::unique_ptr<OxDbDatabase>(whole)), site);
    }
}

TEST(KivCrossReference, LeadsToTheCopyOfItsObjectInABoundDrawing) {
    const TestMachine machine;
    OxDbDatabase site, plan;
    auto* const mark = new Mark;
    // The target is added before the Mark that refers to it, so after binding copies[0] is the
    // target and copies[1] the Mark.
    mark->to = KivCrossReference(addEntity(site, new Mark));
    addEntity(site, mark);
    ASSERT_EQ(site.saveAs(u"C:\\site.dwg"), eOk);
    const OxDbObjectId block = attach(plan, u"C:\\site.dwg");
    const OxDbObjectId space = OpenedObject<OxDbBlockTableRecord>(block)->xrefDatabase()->modelSpaceId();
    auto* const added = new Mark;
    added->to = KivCrossReference(*OpenedObject<OxDbBlockTableRecord>(space)->entities().begin());
    const OxDbObjectId inPlan = addEntity(plan, added);
    // Marks the state before binding, to which the second undo at the end returns.
    undoMark(&plan);
    ASSERT_EQ(plan.bindXref(block), eOk);
    std::vector<OxDbObjectId> copies;
    for (const OxDbObjectId id : OpenedObject<OxDbBlockTableRecord>(block)->entities()) copies.push_back(id);
    ASSERT_EQ(copies.size(), 2u);
    // A reference within the attached drawing has to follow its target to the copy, as does the
    // one that led into it from the plan.
    EXPECT_EQ(OpenedObject<Mark>(copies[1])->to.objectId(), copies[0]);
    EXPECT_EQ(OpenedObject<Mark>(inPlan)->to.objectId(), copies[0]);

    ASSERT_EQ(plan.saveAs(u"C:\\plan.dwg"), eOk);
    OxDbDatabase read(false);
    ASSERT_EQ(read.readDwgFile(u"C:\\plan.dwg"), eOk);
    OxDbObjectId inFile;
    ASSERT_EQ(read.getOxDbObjectId(inFile, false, inPlan.handle()), eOk);
    // The file is another database, so only handles can be compared.
    EXPECT_EQ(OpenedObject<Mark>(inFile)->to.objectId().handle(), copies[0].handle());

    undoMark(&plan);
    // Opening for writing and changing nothing else gives the first undo a step of its own to take
    // back. The second one then takes back the binding.
    OpenedObject<Mark>(inPlan, OxDb::kForWrite)->assertWriteEnabled();
    ASSERT_TRUE(undo(&plan) && undo(&plan));
    // Undo restores the attachment, and its drawing is loaded again before the reference is
    // followed into site.dwg.
    plan.loadXrefs();
    EXPECT_EQ(CString(oxdbOriginalXrefFullPathFor(OpenedObject<Mark>(inPlan)->to.objectId().database())),
              u"C:\\site.dwg");
}

// Handles alone can't tell the drawings apart: the first attachment has the same handle in each drawing, and so has the
// first entity.
TEST(KivCrossReference, IsNullInFilesForObjectsOfNestedAttachments) {
    const TestMachine machine;
    // Gives the first entity in the model space of the drawing attached by a block.
    const auto firstEntityBehind = [](OxDbObjectId block) {
        OxDbDatabase* const shown = OpenedObject<OxDbBlockTableRecord>(block)->xrefDatabase();
        return *OpenedObject<OxDbBlockTableRecord>(shown->modelSpaceId())->entities().begin();
    };
    OxDbDatabase other, site, plan;
    for (OxDbDatabase* const drawing : {&other, &site, &plan}) addEntity(*drawing, new Mark);
    ASSERT_EQ(other.saveAs(u"C:\\other.dwg"), eOk);
    const OxDbObjectId inSite = attach(site, u"C:\\other.dwg");
    ASSERT_EQ(site.saveAs(u"C:\\site.dwg"), eOk);
    const OxDbObjectId inPlan = attach(plan, u"C:\\site.dwg");
    // The test needs this coincidence. If the handle of the site's attachment were written, it
    // would denote the plan's attachment of site.dwg, whose first entity also has the expected
    // handle.
    ASSERT_EQ(inPlan.handle(), inSite.handle());

    // The object is in other.dwg, which the plan reaches only through site.dwg. Two handles can't
    // express that path, so the reference must be read as null.
    const KivCrossReference reference(firstEntityBehind(inSite));
    DwgRecord record(DwgRecord::Ids::handles);
    DwgRecorder recorder(record, OxDbDwgFiler::kFileFiler, &plan);
    ASSERT_EQ(reference.dwgOut(&recorder, 0), eOk);
    DwgPlayer player(record, OxDbDwgFiler::kFileFiler, &plan);
    KivCrossReference read;
    EXPECT_EQ(read.dwgIn(&player, 0), eOk);
    EXPECT_TRUE(read.objectId().isNull());
}
