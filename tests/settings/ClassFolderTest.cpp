/*
 * Checks how folders group the entities of one class when they are nested, moved, renamed,
 * removed, deleted, undone and saved. Each test starts at `top`, the root folder for
 * `VyreDbEntity`, builds a small tree with `make`, fills it with `addEntityTo`, and reads the
 * outcome back with `folderOf`, `countIn` and `childrenOf`. Membership shows on two sides, the
 * folder id that an entity reports and the folder's own list of objects, so a change to folders
 * has to keep the two in step.
 */
#include "ClassNodeTest.h"
#include "settings/classes/VyreDbClassFolderNode.h"

using Folder = VyreDbClassFolderNode;

namespace {

class ClassFolderTest : public ClassNodeTest {
protected:
    // The smart pointer is a temporary that lives until the end of the whole statement, so
    // `*folder(south)` can be passed as an argument. It opens for writing even when a caller only
    // asks a question.
    static SmartObject<Folder> folder(OxDbObjectId id) { return SmartObject<Folder>(id, OxDb::kForWrite); }
    // `createSubFolder` reports only success, so the id is looked up by name afterwards.
    OxDbObjectId make(OxDbObjectId parent, const char16_t* name) {
        EXPECT_TRUE(folder(parent)->createSubFolder(name));
        return findChildByKey(parent, key(name));
    }
    OxDbObjectId addEntityTo(OxDbObjectId folder) {
        const OxDbObjectId entity = addEntity();
        EXPECT_TRUE(SmartObject<VyreDbEntity>(entity, OxDb::kForWrite)->setParentFolderId(folder));
        return entity;
    }
    static OxDbObjectId folderOf(OxDbObjectId entity) { return SmartObject<VyreDbEntity>(entity)->getParentFolderId(); }
    static int countIn(OxDbObjectId id, bool recursive = false) {
        std::vector<OxDbObjectId> ids;
        return folder(id)->getObjectIds(ids, recursive);
    }

    // Initialized anew for each test, after the base class has set up `drawing`.
    const OxDbObjectId top = Folder::getClassFolderNode(&drawing, VyreDbEntity::desc(), true);
};

}  // namespace

TEST_F(ClassFolderTest, FoldersGroupTheObjectsOfAClass) {
    EXPECT_EQ(nodeOf(classNode)->folderId(), top);
    EXPECT_EQ(folder(top)->getClassNodeId(), classNode);
    // The last argument asks for creation, yet a class that has no class node gets no folder
    // either.
    EXPECT_TRUE(Folder::getClassFolderNode(&drawing, OxDbObject::desc(), true).isNull());

    const OxDbObjectId north = make(top, u"North"), hill = make(north, u"Hill");
    EXPECT_FALSE(folder(top)->createSubFolder(u"North"));
    const OxDbObjectId first = addEntityTo(north);
    addEntityTo(hill);
    // `north` directly holds only `first`. The recursive count adds the entity in `hill`, which
    // makes 2.
    EXPECT_EQ(countIn(north), 1);
    EXPECT_EQ(countIn(north, true), 2);
    EXPECT_TRUE(folder(hill)->hasAncestor(north));
    EXPECT_FALSE(folder(north)->hasAncestor(hill));

    // `setParentFolderId` refuses a node that isn't a folder. An entity in the top folder of its class stores the null
    // id instead of the folder's id.
    const SmartObject<VyreDbEntity> entity(first, OxDb::kForWrite);
    EXPECT_FALSE(entity->setParentFolderId(classNode));
    EXPECT_EQ(entity->getParentFolderId(), north);
    EXPECT_TRUE(entity->setParentFolderId(top));
    EXPECT_TRUE(entity->getParentFolderId().isNull());

    // `false` means that nothing may be created here, so the folder must come from the saved data.
    // `first` has left `north`, so the recursive count drops from 2 to the one entity in `hill`.
    const auto again = savedAndRead();
    EXPECT_EQ(Folder::getClassFolderNode(again.get(), VyreDbEntity::desc(), false), in(*again, top));
    EXPECT_EQ(countIn(in(*again, north), true), 1);
}

TEST_F(ClassFolderTest, ClassesKeepTheirFoldersIfValuesAreCopiedToThem) {
    OxDbDatabase other(true, true);
    // Gives the source node a folder of its own. Copying its values must not put that folder's id
    // in place of `top`.
    Folder::getClassFolderNode(&other, VyreDbEntity::desc(), true);
    const OxDbObjectId source = VyreDbClassNode::getClassNode(&other, VyreDbEntity::desc());
    EXPECT_EQ(nodeOf(classNode)->copyFrom(nodeOf(source).get()), Quarn::eOk);
    EXPECT_EQ(nodeOf(classNode)->folderId(), top);
    const std::unique_ptr<VyreDbClassNode> copy(VyreDbClassNode::cast(nodeOf(classNode)->clone()));
    EXPECT_EQ(copy->folderId(), top) << "the copy may replace the class node";
}

TEST_F(ClassFolderTest, QueriesEndEvenIfOwnersFormARing) {
    const OxDbObjectId north = make(top, u"North"), hill = make(north, u"Hill");
    // `hill` belongs to `north`, which now belongs to `hill`, so a walk up the owners never
    // reaches `top` or the class node. The queries must stop and report failure.
    folder(north)->setOwnerId(hill);
    std::int32_t kind = 0;
    EXPECT_FALSE(folder(hill)->getFolderKind(kind));
    EXPECT_TRUE(folder(hill)->getClassNodeId().isNull());
    folder(north)->setOwnerId(top);
}

TEST_F(ClassFolderTest, FoldersMoveWithTheirObjects) {
    const OxDbObjectId north = make(top, u"North"), south = make(top, u"South"), hill = make(north, u"Hill");
    const OxDbObjectId other = make(south, u"Hill"), entity = addEntityTo(hill);
    EXPECT_FALSE(folder(top)->moveSubFolder(key(u"North"), *folder(hill), true));  // the target is in the moved folder
    EXPECT_FALSE(folder(north)->moveSubFolder(key(u"Valley"), *folder(south), true));

    // With `true`, a folder whose name is taken is kept beside the other one: `south` already has
    // a "Hill", so the newcomer becomes "Hill copy". The folder keeps its id, so its entity needs
    // no change.
    EXPECT_TRUE(folder(north)->moveSubFolder(key(u"Hill"), *folder(south), true));
    EXPECT_EQ(childrenOf(south), u"Hill Hill copy");
    EXPECT_EQ(folderOf(entity), hill);
    EXPECT_TRUE(folder(hill)->renameFolder(u"Peak"));
    EXPECT_EQ(childrenOf(south), u"Hill Peak");
    EXPECT_FALSE(folder(hill)->renameFolder(u"Hill"));
    EXPECT_FALSE(folder(top)->renameFolder(u"Top")) << "the root folder of a class has no name";

    const OxDbObjectId secondHill = make(north, u"Hill"), secondEntity = addEntityTo(secondHill);
    // With `false`, folders of the same name are merged: the entity goes to the "Hill" that
    // `south` already has, and the emptied folder is erased.
    EXPECT_TRUE(folder(north)->moveSubFolder(key(u"Hill"), *folder(south), false));
    EXPECT_EQ(folderOf(secondEntity), other);
    EXPECT_TRUE(secondHill.isErased());
    EXPECT_EQ(childrenOf(south), u"Hill Peak");
}

TEST_F(ClassFolderTest, FoldersCanBeRemovedWithOrWithoutTheirObjects) {
    const OxDbObjectId north = make(top, u"North"), hill = make(north, u"Hill"), entity = addEntityTo(hill);
    // Removing a folder passes its objects to the parent, whereas `deleteSubFolder` below erases
    // them too.
    EXPECT_TRUE(folder(north)->removeSubFolder(u"Hill", 1));
    EXPECT_EQ(folderOf(entity), north);
    EXPECT_FALSE(folder(north)->removeSubFolder(u"Hill", 1));

    // If the removed folder contains a folder with the same name, the inner folder takes the place of the removed one.
    const OxDbObjectId outer = make(top, u"Twin"), inner = make(outer, u"Twin"), held = addEntityTo(inner);
    EXPECT_TRUE(folder(top)->removeSubFolder(u"Twin", 0));
    EXPECT_EQ(findChildByKey(top, key(u"Twin")), inner);
    EXPECT_EQ(folderOf(held), inner);
    EXPECT_TRUE(folder(top)->deleteSubFolder(u"Twin"));

    // Modules can mark a folder by this attribute. A marked folder can't be deleted.
    constexpr std::uint32_t folderKind = 0x0D00D008;
    folder(north)->setAttribute(VyreAttribute(folderKind));
    // The mark is on `north`, but it also protects the folder above it.
    EXPECT_TRUE(folder(top)->isProtected());
    EXPECT_FALSE(folder(top)->deleteSubFolder(u"North"));
    folder(north)->removeAttribute(folderKind);
    // Separates the change of the attribute from the deletion, so the undo below takes back only
    // the deletion.
    undoMark(&drawing);
    EXPECT_TRUE(folder(top)->deleteSubFolder(u"North"));
    EXPECT_TRUE(entity.isErased());
    EXPECT_EQ(childrenOf(top), u"");
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(childrenOf(top), u"North");
    EXPECT_FALSE(entity.isErased());

    // If an object is restored without its folder, it is in no folder until undo restores the folder too.
    EXPECT_TRUE(folder(top)->deleteSubFolder(u"North"));
    // The third argument opens an object that is already erased, and `erase(false)` restores it.
    SmartObject<VyreDbEntity>(entity, OxDb::kForWrite, true)->erase(false);
    EXPECT_TRUE(folderOf(entity).isNull());
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(folderOf(entity), north);

    folder(north)->erase();
    EXPECT_EQ(childrenOf(top, true), u"");
    SmartObject<Folder>(north, OxDb::kForWrite, true)->erase(false);
    EXPECT_EQ(childrenOf(top), u"North");
}

// An object that other drawings use, for example.
TEST_F(ClassFolderTest, AFolderStaysWithObjectsThatCannotBeErased) {
    // Refuses to be erased, because `subErase` returns an error.
    struct Permanent : VyreDbEntity {
        Quarn::ErrorStatus subErase(bool) override { return Quarn::eNotApplicable; }
    };
    const OxDbObjectId north = make(top, u"North"), erased = addEntityTo(north), kept = add(new Permanent);
    EXPECT_TRUE(SmartObject<VyreDbEntity>(kept, OxDb::kForWrite)->setParentFolderId(north));
    // A result of false doesn't mean that nothing changed: `erased` is gone, while the folder
    // stays for the sake of `kept`.
    EXPECT_FALSE(folder(top)->deleteSubFolder(u"North"));
    EXPECT_TRUE(erased.isErased());
    EXPECT_EQ(folderOf(kept), north);
    EXPECT_EQ(childrenOf(top), u"North");
}
