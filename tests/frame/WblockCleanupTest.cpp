/*
 * Tests what happens to the module's objects when they are copied, inserted, bound or written to
 * another drawing, and when they are renamed or erased within one. Most tests fill the fixture's
 * drawing, transfer its contents to a target and compare names, styles, class nodes, units or file
 * numbers there. A parcel is linked twice, as an entity in a block and as a child in the settings
 * tree, and the helpers create and compare both links. Proxies with a chosen record take the place
 * of entities whose module isn't loaded.
 */
#include "frame/VyreWblockCleanup.h"

#include "Utils/TransactionHelpers.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/PropertySetPaths.h"
#include "attributes/fields/PropertyFieldText.h"
#include "database/OxDbBlockReference.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbLine.h"
#include "database/OxDbProxy.h"
#include "dbobject/VyreDbGeo.h"
#include "editor/KivDocument.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "framework/KivObjectLists.h"
#include "geometry/OxGeMatrix3d.h"
#include "geometry/OxGePoint3d.h"
#include "references/VyreDbUsedPropertySetPathHost.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/AttributesById.h"
#include "settings/tree/CopiedBranches.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "support/DrawingTest.h"
#include "support/PrintText.h"
#include "units/KivVarsScope.h"
#include "units/VyreUnitConverter.h"

// An entity that is part of the settings tree, like those of other product modules. It stores its parent as an
// attribute.
class Parcel : public VyreDbEntity {
    // The parent in the tree is separate from the owner in the database, which is the block that
    // contains the entity. Both methods must use the same attribute, or the tree and the parcel
    // would disagree about the parent.
    VYRE_DECLARE_CLASS(Parcel);
    OxDbObjectId getParentId() const override { return getObjectId(kGeneralObjectSoftPointerId); }
    Quarn::ErrorStatus setTreeParent(const OxDbObjectId& node) override {
        return setObjectId(kGeneralObjectSoftPointerId, node);
    }
};
VYRE_DEFINE_CLASS(Parcel, VyreDbEntity, .creator = oxrxCreate<Parcel>, .dxfName = u"PARCEL")

using PathHost = VyreDbUsedPropertySetPathHost;

class WblockCleanupTest : public DrawingTest {
protected:
    // The class hierarchy is built after the class has been registered, so that it includes
    // Parcel.
    static void SetUpTestSuite() { Parcel::rxInit(), oxrxBuildClassHierarchy(); }

    static VyreAtom key(const char16_t* name) { return VyreAtom::findOrCreate(name, VyreAttribute::kATOM); }
    // The helpers call this for adding as well as for looking up, so they rely on getting the
    // existing node if the branch is already there.
    static OxDbObjectId parcelsOf(OxDbDatabase& drawing, VyreAtom branch = kParcelsKey) {
        return VyreDbTreeNode::addNode(VyreDbTreeNode::getRootNode(&drawing, true),
                                       std::make_unique<VyreDbTreeNode>(branch));
    }
    // Appends the parcel to model space and then lists it in the branch. The name is set first
    // because the tree finds children by their key.
    static OxDbObjectId addParcel(OxDbDatabase& drawing, const char16_t* name, VyreAtom branch = kParcelsKey) {
        const SmartObject<OxDbBlockTableRecord> space(drawing.modelSpaceId(), OxDb::kForWrite);
        auto* const parcel = new Parcel;
        parcel->setName(key(name));
        OxDbObjectId id;
        EXPECT_EQ(space->appendEntity(id, parcel), Quarn::eOk);
        // The parcel is closed before it is listed, so that the tree can open it through its id.
        parcel->close();
        EXPECT_TRUE(addChildReference(parcelsOf(drawing, branch), id, true));
        return id;
    }
    // Returns the names in the order of the tree, each followed by a semicolon, such as "A;A -
    // 1;". For each child it also checks that the parent link points back to the branch and that
    // the lookup by key finds this very child, which fails if two children share a name.
    static CString parcelNames(OxDbDatabase& drawing, VyreAtom branch = kParcelsKey) {
        VyreDbTreeOidList ids;
        const OxDbObjectId parcels = parcelsOf(drawing, branch);
        getChildrenByFilter(parcels, ids);
        CString names;
        for (const OxDbObjectId id : ids) {
            names += CString(getTreeNodeKey(id).name(true)) + u";";
            EXPECT_EQ(getTreeParentId(id), parcels);
            EXPECT_EQ(findChildByKey(parcels, getTreeNodeKey(id)), id);
        }
        return names;
    }
    // Adds an entity whose module isn't loaded. `own` is appended to the fields that all entities have.
    static OxDbObjectId addMissing(OxDbDatabase& to, const std::vector<DwgValue>& own = {},
                                   const char16_t* className = u"") {
        const auto notLoaded = std::make_shared<FiledClass>();
        notLoaded->name = className;
        notLoaded->isEntity = true;
        // Without this flag the proxy would not permit cloning, and the tests need it to be copied
        // to other drawings.
        notLoaded->proxyFlags = OxDb::kCloningAllowed;
        const SmartObject<OxDbBlockTableRecord> space(to.modelSpaceId(), OxDb::kForWrite);
        OxDbObject* const missing = OxDbProxy::make(notLoaded, false);
        OxDbObjectId id;
        EXPECT_EQ(space->appendEntity(id, missing->asEntity()), Quarn::eOk);
        // The fields that the proxy writes now are recorded, the own values are put behind them,
        // and the whole is played back to the same proxy. The common fields have to come first
        // because reading expects them there.
        DwgRecord record;
        DwgRecorder recorder(record);
        EXPECT_EQ(missing->dwgOutFields(&recorder), Quarn::eOk);
        std::vector<DwgValue> values = record.values();
        values.insert(values.end(), own.begin(), own.end());
        const DwgRecord whole(values);
        DwgPlayer player(whole);
        EXPECT_EQ(missing->dwgInFields(&player), Quarn::eOk);
        missing->close();
        return id;
    }
    static OxArray<OxDbObjectId> list(OxDbObjectId id) {
        OxArray<OxDbObjectId> ids;
        ids.append(id);
        return ids;
    }
};

TEST_F(WblockCleanupTest, CopiedParcelsGetUniqueNames) {
    const OxDbObjectId first = addParcel(drawing, u"A");
    // The first copy finds "A" taken and becomes "A - 1", the second finds both taken and becomes
    // "A - 2".
    for (int i = 0; i < 2; ++i) {
        // Each round has its own map, so that no pairs from an earlier copy are in it.
        OxDbIdMapping map;
        ASSERT_EQ(drawing.deepCloneObjects(list(first), drawing.modelSpaceId(), map), Quarn::eOk);
    }
    EXPECT_EQ(parcelNames(drawing), u"A;A - 1;A - 2;");

    // The name of an erased parcel can be used again.
    const OxDbObjectId last = findChildByKey(parcelsOf(drawing), key(u"A - 2"));
    SmartObject<OxDbObject>(last, OxDb::kForWrite)->erase();
    OxDbIdMapping map;
    ASSERT_EQ(drawing.deepCloneObjects(list(first), drawing.modelSpaceId(), map), Quarn::eOk);
    // The number 2 is free again, so the copy gets it instead of 3.
    EXPECT_EQ(parcelNames(drawing), u"A;A - 1;A - 2;");
}

TEST_F(WblockCleanupTest, EntitiesOfExplodedBlocksKeepTheirFolder) {
    using Folder = VyreDbClassFolderNode;
    // The folder is below the root folder of the entity's class, and its key is its name.
    const OxDbObjectId root = Folder::getClassFolderNode(&drawing, VyreDbGeo::desc(), true);
    ASSERT_TRUE(SmartObject<Folder>(root, OxDb::kForWrite)->createSubFolder(u"East"));
    const OxDbObjectId folder = findChildByKey(root, key(u"East"));
    NewObject entity(std::make_unique<VyreDbGeo>());
    ASSERT_EQ(transAddToModelSpace(entity.get(), &drawing), Quarn::eOk);
    ASSERT_TRUE(entity->setParentFolderId(folder));
    ASSERT_EQ(entity.keep(), Quarn::eOk);
    // A block reference in the block that it shows is exploded only once.
    NewObject shown(std::make_unique<OxDbBlockReference>(OxGePoint3d(), drawing.modelSpaceId()));
    ASSERT_EQ(transAddToModelSpace(shown.get(), &drawing), Quarn::eOk);
    // The reference shows model space and also lies in it, so the entities are copied into the
    // space from which they are taken. One entity has to become two and no more.
    ASSERT_EQ(shown->explodeToOwnerSpace(), Quarn::eOk);
    ASSERT_EQ(shown.keep(), Quarn::eOk);
    const auto all = kivObjectsOfClass(&drawing, VyreDbGeo::desc());
    ASSERT_EQ(all.size(), 2u);
    // The second object in the list is the copy, and it has to be in the same folder as its
    // original.
    EXPECT_EQ(SmartObject<VyreDbGeo>(all[1])->getParentFolderId(), folder);
}

TEST_F(WblockCleanupTest, RenamedParcelsAreFoundByTheirNewName) {
    const OxDbObjectId parcel = addParcel(drawing, u"A");
    // Renaming needs an object that is open for write. The failed attempt must leave both the
    // parcel and the tree as they were, which the next line confirms.
    EXPECT_THROW(SmartObject<Parcel>(parcel)->setKey(key(u"B")), OxDbAccessError) << "the parcel is open for read";
    EXPECT_EQ(parcelNames(drawing), u"A;");
    // The second round starts from a name that was itself set by renaming, so the tree must have
    // dropped the key "A" and then "B".
    for (const char16_t* const name : {u"B", u"C"}) {
        EXPECT_EQ(setObjectAttributeAtom(parcel, kGeneralName, key(name)), Quarn::eOk);
        EXPECT_EQ(parcelNames(drawing), CString(name) + u";");
    }
    // The tree doesn't list the parcels of an inserted block, but it may list another parcel with the same name.
    OxDbDatabase target(true, true);
    // The drawing's parcel is named "C" by now, so the target gets a listed "C" here and an
    // unlisted one with the inserted block.
    addParcel(target, u"C");
    OxDbObjectId block;
    ASSERT_EQ(target.insert(block, u"Site", &drawing), Quarn::eOk);
    for (const OxDbObjectId id : SmartObject<OxDbBlockTableRecord>(block)->entities())
        EXPECT_EQ(setObjectAttributeAtom(id, kGeneralName, key(u"D")), Quarn::eOk);
    // Renaming the unlisted parcel to "D" must not touch the entry of the listed one, though both
    // had the same key.
    EXPECT_EQ(parcelNames(target), u"C;");

    // The parcel isn't in a drawing, but its parent tells which names are taken. "C" is listed
    // there and is refused. "D" belongs only to the unlisted parcel, so it is accepted.
    Parcel made;  // not listed yet
    made.setTreeParent(parcelsOf(target));
    EXPECT_FALSE(made.setKey(key(u"C")));
    EXPECT_TRUE(made.setKey(key(u"D")));
}

TEST_F(WblockCleanupTest, ObjectsFromAnotherDrawingAreAddedToTheTree) {
    const OxDbObjectId first = addParcel(drawing, u"A");
    OxDbDatabase target(true, true);
    // The target is empty in the first round, so the parcel keeps its name. In the second round
    // the first copy has that name.
    for (const char16_t* const names : {u"A;", u"A;A - 1;"}) {
        OxDbIdMapping map;
        ASSERT_EQ(drawing.wblockCloneObjects(list(first), target.modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
        EXPECT_EQ(parcelNames(target), names);
    }
    OxDbDatabase* made = nullptr;
    ASSERT_EQ(drawing.wblock(made, list(first), {}), Quarn::eOk);
    // The caller owns the drawing that wblock makes. The temporary pointer keeps it alive until
    // the names have been compared and then deletes it.
    EXPECT_EQ(parcelNames(*std::unique_ptr<OxDbDatabase>(made)), u"A;");
}

TEST_F(WblockCleanupTest, BoundObjectsAreAddedToTheTree) {
    // Names have to be unique only within a branch, so both parcels can be called "A".
    for (const VyreAtom branch : {VyreAtom(kParcelsKey), VyreAtom(kGradingGroupKey)}) addParcel(drawing, u"A", branch);
    ASSERT_EQ(drawing.saveAs(u"C:\\site.dwg"), Quarn::eOk);
    for (const bool hasOwn : {false, true})
        for (const VyreAtom branch : {VyreAtom(kParcelsKey), VyreAtom(kGradingGroupKey)}) {
            OxDbDatabase target(true, true);
            // If the target has its own "A" in the branch, the bound parcel has to become "A - 1".
            // Otherwise it keeps its name.
            if (hasOwn) addParcel(target, u"A", branch);
            OxDbObjectId block;
            ASSERT_EQ(target.attachXref(u"C:\\site.dwg", u"Site", block), Quarn::eOk);
            ASSERT_EQ(target.bindXref(block), Quarn::eOk);
            EXPECT_EQ(parcelNames(target, branch), hasOwn ? u"A;A - 1;" : u"A;");
            int entities = 0;
            for (const OxDbObjectId id : SmartObject<OxDbBlockTableRecord>(block)->entities()) {
                // Listing a bound parcel in the tree must not move it out of the block that it
                // came with.
                EXPECT_EQ(SmartObject<OxDbObject>(id)->ownerId(), block);
                ++entities;
            }
            // The block contains the parcels of both branches, whichever branch this round looks
            // at.
            EXPECT_EQ(entities, 2);
        }
}

TEST_F(WblockCleanupTest, InsertedParcelsAreAddedToTheTree) {
    addParcel(drawing, u"A");
    for (const bool isLocked : {false, true}) {
        OxDbDatabase target(true, true);
        addParcel(target, u"A");
        // The parcel still has to be renamed and listed when layer zero of the target is locked.
        SmartObject<OxDbLayerTableRecord>(target.layerZero(), OxDb::kForWrite)->setIsLocked(isLocked);
        ASSERT_EQ(target.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eOk);
        EXPECT_EQ(parcelNames(target), u"A;A - 1;");
    }
}

TEST_F(WblockCleanupTest, ErasedParcelsAreNotAddedToTheTree) {
    const OxDbObjectId parcel = addParcel(drawing, u"A");
    SmartObject<OxDbObject>(parcel, OxDb::kForWrite)->erase();
    // Calls the step directly with the id of an erased parcel, which it has to pass over.
    renameInsertedParcels({parcel});
    // The last argument allows the erased parcel to be opened, and erase(false) restores it. Its
    // name and its single entry in the tree must be unchanged.
    SmartObject<OxDbObject>(parcel, OxDb::kForWrite, true)->erase(false);
    EXPECT_EQ(parcelNames(drawing), u"A;");
}

TEST_F(WblockCleanupTest, NcopyDoesNotCopyProductObjects) {
    // The parcel is added before the space is opened below, because addParcel opens the same space
    // for write itself.
    const OxDbObjectId product = addParcel(drawing, u"A");
    const SmartObject<OxDbBlockTableRecord> space(drawing.modelSpaceId(), OxDb::kForWrite);
    auto* const line = new OxDbLine;
    OxDbObjectId hosts;
    ASSERT_EQ(space->appendEntity(hosts, line), Quarn::eOk);
    line->close();
    OxArray<OxDbObjectId> both = list(product);
    both.append(hosts);

    KivDocument* const document = KivDocumentManager::only().documentOf(&drawing);
    // The round with the command comes first, so the second round also shows that copying works
    // normally once the command has ended.
    for (const bool isNcopy : {true, false}) {
        if (isNcopy) document->beginCommand(u"NCOPY");
        OxDbDatabase target(true, true);
        OxDbIdMapping map;
        ASSERT_EQ(drawing.wblockCloneObjects(both, target.modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
        if (isNcopy) document->endCommand();
        int copied = 0;
        for (const OxDbObjectId id : SmartObject<OxDbBlockTableRecord>(target.modelSpaceId())->entities())
            copied += id.isValid();
        // During NCOPY only the line arrives in the target. Otherwise the line and the parcel both
        // do.
        EXPECT_EQ(copied, isNcopy ? 1 : 2);
        // The block on cloning must not outlast the copy, or later copies would lose their
        // objects.
        EXPECT_FALSE(VyreWblockCleanup::instance().blockCloningOverrule);
    }
}

// A copied parcel may refer to an erased style that has the same name as an existing one.
TEST_F(WblockCleanupTest, ErasedStylesDoNotReplaceExistingOnes) {
    // The loop gives each parcel a style of its own with the same key. The first style is erased
    // before the second is created, so parcel "A" refers to an erased style and "B" to the
    // existing one.
    const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(&drawing, true);
    OxArray<OxDbObjectId> parcels;
    OxDbObjectId style;
    for (const char16_t* const name : {u"A", u"B"}) {
        if (style.isValid()) SmartObject<OxDbObject>(style, OxDb::kForWrite)->erase();
        style = VyreDbTreeNode::addNode(styles, std::make_unique<VyreDbTreeNode>(key(u"Style")));
        parcels.append(addParcel(drawing, name));
        // Cloning follows a hard pointer, so each parcel brings along the style that it refers to.
        SmartObject<Parcel>(parcels.last(), OxDb::kForWrite)->setObjectId(kGeneralObjectHardPointerId, style);
    }
    OxDbDatabase target(true, true);
    OxDbIdMapping map;
    ASSERT_EQ(drawing.wblockCloneObjects(parcels, target.modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
    // After the loop the variable holds the existing style. The map gives its copy, and the lookup
    // by key in the target has to find exactly that copy.
    OxDbIdPair pair{style, {}};
    ASSERT_TRUE(map.compute(pair));
    EXPECT_TRUE(pair.target.isValid());
    EXPECT_EQ(findChildByKey(VyreDbTreeNode::getStyleRootNode(&target, false), key(u"Style")), pair.target);
}

TEST_F(WblockCleanupTest, ValuesOfABoundClassReferToTheStylesOfTheTarget) {
    constexpr auto kind = VyreAttribute::kHARDPOINTER;
    OxDbDatabase target(true, true);
    std::uint32_t usualStyle = 0, ownClass = 0;
    OxDbObjectId style;
    // Both drawings get a class node and a style with the same key, but only the source gets the
    // two definitions. In the second round usualStyle is already set, so the loop leaves the
    // target without them. Afterwards the variable style holds the target's style.
    for (OxDbDatabase* const each : {&drawing, &target}) {
        const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(each, Parcel::desc(), true),
                                                OxDb::kForWrite);
        style = VyreDbTreeNode::addNode(VyreDbTreeNode::getStyleRootNode(each, true),
                                        std::make_unique<VyreDbTreeNode>(key(u"Style")));
        if (usualStyle) continue;
        const auto* const info = VyreAttribute::getTypeInfo(kind, each);
        usualStyle = node->createUserDefinedAttribute(VyreAtom(kind), u"Usual style", {}, info);
        node->setObjectId(usualStyle, style);
        ownClass = node->createUserDefinedAttribute(VyreAtom(kind), u"Own class", {}, info);
        // The class node refers to itself here, so binding also has to redirect a reference to the
        // node that is being merged.
        node->setObjectId(ownClass, node->objectId());
    }
    // The definition has a separate object in each drawing, so it has to be looked up through the
    // class node of the drawing in question.
    const auto definition = [&](OxDbDatabase& in) {
        return SmartObject<VyreDbClassNode>(VyreDbClassNode::getClassNode(&in, Parcel::desc()))
            ->findDefinition(usualStyle);
    };
    SmartObject<Parcel>(addParcel(drawing, u"A"), OxDb::kForWrite)
        ->setObjectId(kGeneralObjectHardPointerId, definition(drawing));
    ASSERT_EQ(drawing.saveAs(u"C:\\parcels.dwg"), Quarn::eOk);
    OxDbObjectId block;
    ASSERT_EQ(target.attachXref(u"C:\\parcels.dwg", u"Parcels", block), Quarn::eOk);
    ASSERT_EQ(target.bindXref(block), Quarn::eOk);
    const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(&target, Parcel::desc()));
    // The style and the class node existed in the target before. The values that came with the
    // file have to refer to those objects and not to second copies of them.
    EXPECT_EQ(node->getObjectId(usualStyle), style);
    EXPECT_EQ(node->getObjectId(ownClass), node->objectId());
    const SmartObject<Parcel> parcel(kivObjectsOfClass(&target, Parcel::desc()).at(0));
    // The parcel referred to the definition in its own file and now has to refer to the one in the
    // target's class node.
    EXPECT_EQ(parcel->getObjectId(kGeneralObjectHardPointerId), definition(target));
}

TEST_F(WblockCleanupTest, DrawingsKeepTheirUnitIfAnotherDrawingIsInserted) {
    // The source uses feet while the three new drawings use metres. A unit taken over by any of
    // the three ways would therefore show up below.
    KivVarsScope(&drawing, OxDb::kForWrite)->setLinearUnit(kFoot);
    ASSERT_EQ(drawing.saveAs(u"C:\\feet.dwg"), Quarn::eOk);
    OxDbObjectId block;
    OxDbDatabase inserted(true, true), asBlock(true, true), bound(true, true);
    EXPECT_EQ(inserted.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eOk);
    EXPECT_EQ(asBlock.insert(block, u"Feet", &drawing), Quarn::eOk);
    EXPECT_EQ(bound.attachXref(u"C:\\feet.dwg", u"Feet", block), Quarn::eOk);
    EXPECT_EQ(bound.bindXref(block), Quarn::eOk);
    for (OxDbDatabase* const target : {&inserted, &asBlock, &bound})
        EXPECT_EQ(VyreUnitConverter::getDrawingLinearUnit(target, false), kMetre);
}

TEST_F(WblockCleanupTest, WrittenObjectsKeepTheirUnitAndScale) {
    const auto parcel = list(addParcel(drawing, u"A"));
    // The marks before and after make the change of unit and scale one step, which the end of the
    // test takes back.
    undoMark(&drawing);
    {
        // The scope closes the variables before the drawing is written.
        const KivVarsScope vars(&drawing, OxDb::kForWrite);
        vars->setLinearUnit(kFoot);
        vars->setDrawingScale(40);
    }
    undoMark(&drawing);
    // The first round writes only the selected parcel and the second the whole drawing. Either way
    // the new drawing has to take over the unit and the scale.
    for (const bool isWhole : {false, true}) {
        OxDbDatabase* made = nullptr;
        ASSERT_EQ(isWhole ? drawing.wblock(made) : drawing.wblock(made, parcel, {}), Quarn::eOk);
        const std::unique_ptr<OxDbDatabase> written(made);
        EXPECT_EQ(VyreUnitConverter::getDrawingLinearUnit(made, false), kFoot);
        EXPECT_EQ(KivVarsScope(made, OxDb::kForRead)->drawingScale(), 40);
    }
    // One undo has to lead back to metres. If writing had added a step, this undo would take back
    // that step and the unit would still be feet.
    EXPECT_TRUE(undo(&drawing));
    EXPECT_EQ(VyreUnitConverter::getDrawingLinearUnit(&drawing, false), kMetre) << "writing must not add an undo step";
}

// Objects of missing modules refer to names by the numbers of their file. If the target already contains such objects,
// its own numbers have priority.
TEST_F(WblockCleanupTest, CopiedProxiesKeepTheIdsOfTheirFile) {
    // The number filed stands for "Length" in the source. Width is just another id, which gives
    // the same number a different meaning in the target.
    const std::uint32_t length = VyreAtom::findOrCreate(u"Length", VyreAttribute::kDOUBLE).id(),
                        filed = length + 0x9999, width = length + 1;
    // Without a proxy nothing in the drawing would depend on the old numbers.
    addMissing(drawing);
    VyreDatabaseDataVyreBase::addIdRemapFor(&drawing, filed, length);
    // Looks up the map in reverse: the result is the number under which a file refers to "Length".
    const auto numberIn = [&](OxDbDatabase& target) {
        return VyreDatabaseDataVyreBase::of(&target)->fileIdMap().numberOf(length);
    };

    OxDbDatabase* made = nullptr;
    ASSERT_EQ(drawing.wblock(made), Quarn::eOk);
    EXPECT_EQ(numberIn(*std::unique_ptr<OxDbDatabase>(made)), filed);
    for (const bool hasOthers : {false, true}) {
        OxDbDatabase target(true, true);
        // Now the two drawings disagree about one number: it means "Length" in the source and
        // width in the target.
        VyreDatabaseDataVyreBase::addIdRemapFor(&target, filed, width);
        if (hasOthers) addMissing(target);
        ASSERT_EQ(target.insert(OxGeMatrix3d::kIdentity, &drawing), Quarn::eOk);
        // Without proxies of its own the target can give up its meaning of the number, so "Length"
        // gets it. With such proxies their records still use the number for width, so "Length"
        // must not have it.
        EXPECT_EQ(numberIn(target) == filed, !hasOthers);
    }
}

// Text refers to the paths of property sets by numbers, which are different in each drawing.
TEST_F(WblockCleanupTest, CopiedTextShowsTheSameProperties) {
    for (const char16_t* const path : {u"Signs:Maker", u"Signs:Owner (city)", u"Signs:Gone"})
        findOrAddPropertySetPath(&drawing, path);
    // The paths are numbered from 1 in the order above, so this leaves number 3 in the text below
    // without a path.
    SmartObject<PathHost>(PathHost::getHostId(&drawing, false), OxDb::kForWrite)->removePath(u"Signs:Gone");
    // Text from older versions also refers to user-defined attributes by the numbers of the file from which it was
    // read.
    const std::uint32_t width = VyreAtom::findOrCreate(u"Width", VyreAttribute::kDOUBLE).id(),
                        height = VyreAtom::findOrCreate(u"Height", VyreAttribute::kDOUBLE).id();
    FileIdMap& numbers = VyreDatabaseDataVyreBase::of(&drawing)->fileIdMap();
    for (const std::uint32_t filed : {width, height}) numbers.addUnknownNumberInText(filed);
    // The file number that equals the id of "Height" stands for "Width". The file number that
    // equals the id of "Width" has no meaning at all, though it looks like a valid id in this
    // process. Taking a number from the text as a current id would thus give a wrong result in
    // both cases.
    numbers.add(height, width);
    CString text;
    // The five codes are a path that exists, one that was removed, something typed that only looks
    // like a code, a file number with a meaning and one without.
    text.Format(u"Owner: <[PS:2]>, gone: <[PS:3(2098)]>, typed: <[PS:Signs]>, width: <[%u]>, gone: <[%u]>", height,
                width);

    constexpr auto kind = VyreAttribute::kMTEXTWITHPROPERTIES;
    const OxDbObjectId style = VyreDbTreeNode::addNode(VyreDbTreeNode::getStyleRootNode(&drawing, true),
                                                       std::make_unique<VyreDbTreeNode>(key(u"Style")));
    const OxArray<OxDbObjectId> parcels = list(addParcel(drawing, u"A"));
    std::uint32_t label = 0, ofClass = 0;
    {
        const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(&drawing, Parcel::desc(), true),
                                                OxDb::kForWrite);
        const auto* const info = VyreAttribute::getTypeInfo(kind, &drawing);
        label = node->createUserDefinedAttribute(VyreAtom(kind), u"Label", {}, info);
        ofClass = node->createUserDefinedAttribute(VyreAtom(kind), u"Label of all", {}, info);
        // The parcel has no value of its own for this attribute and gets the text from its class.
        // The other attribute is set directly on the style and the parcel, so three different
        // holders of text are copied.
        node->setString(ofClass, text);
        SmartObject<VyreDbTreeNode>(style, OxDb::kForWrite)->setString(label, text);
        const SmartObject<Parcel> parcel(parcels[0], OxDb::kForWrite);
        parcel->setString(label, text);
        parcel->setObjectId(kGeneralObjectHardPointerId, style);
    }
    // The file is needed for binding. The other ways copy from the open drawing.
    ASSERT_EQ(drawing.saveAs(u"C:\\parcels.dwg"), Quarn::eOk);

    // Reads the text from the parcel, its class and its style in the copy and parses the codes
    // with the copy's own numbers. A failed assertion ends only this call, so the other
    // combinations still run.
    const auto expectSame = [&](OxDbDatabase& copy, const char* way) {
        const SmartObject<Parcel> parcel(kivObjectsOfClass(&copy, Parcel::desc()).at(0));
        const SmartObject<VyreDbTreeNode> styleThere(parcel->getObjectId(kGeneralObjectHardPointerId));
        ASSERT_TRUE(styleThere) << way;
        for (const CString& there :
             {parcel->getString(label), parcel->getString(ofClass), styleThere->getString(label)}) {
            const auto fields = parseFieldCodes(there, VyrePropertyField::kNumbers, {&copy});
            ASSERT_EQ(fields.size(), 5u) << way;
            // The path is compared by name because its number may differ in the copy.
            EXPECT_EQ(fields[0].name(), u"Signs:Owner (city)") << way;
            // The number of a removed path must stay without a meaning. It must not be taken for
            // whatever path has that number in the target.
            EXPECT_FALSE(fields[1].isValid()) << way;
            EXPECT_EQ(fields[2].text(), u"<[PS:Signs]>") << way;
            EXPECT_EQ(fields[3].id(), width) << way;
            EXPECT_FALSE(fields[4].isValid()) << way;
        }
    };
    using Way = Quarn::ErrorStatus (*)(OxDbDatabase & from, const OxArray<OxDbObjectId>& ids, OxDbDatabase& to);
    const std::pair<const char*, Way> ways[] = {
        {"objects",
         [](auto& from, auto& ids, auto& to) {
             OxDbIdMapping map;
             return from.wblockCloneObjects(ids, to.modelSpaceId(), map, OxDb::kKeepPresent);
         }},
        {"inserted", [](auto& from, auto&, auto& to) { return to.insert(OxGeMatrix3d::kIdentity, &from); }},
        {"bound",
         [](auto&, auto&, auto& to) {
             // This way ignores the source and the ids that it is given and reads the saved file.
             // Binding takes place only if attaching succeeded.
             OxDbObjectId block;
             const auto status = to.attachXref(u"C:\\parcels.dwg", u"Parcels", block);
             return status ? status : to.bindXref(block);
         }},
    };
    // Three ways, each with and without paths and with and without a class node in the target,
    // make twelve new drawings.
    for (const auto& [name, copy] : ways)
        for (const bool hasPaths : {false, true})
            for (const bool hasClass : {false, true}) {
                OxDbDatabase target(true, true);
                // These paths take the numbers 1 to 3, so the codes can't be copied as they are:
                // number 2 would show "Signs:Lamp" instead of "Signs:Owner (city)".
                if (hasPaths)
                    for (const char16_t* const path : {u"Posts:Height", u"Signs:Lamp", u"Posts:Width"})
                        findOrAddPropertySetPath(&target, path);
                // With a class node already in the target, the attributes and the text of the
                // copied node have to be merged into it.
                if (hasClass) VyreDbClassNode::getClassNode(&target, Parcel::desc(), true);
                ASSERT_EQ(copy(drawing, parcels, target), Quarn::eOk) << name;
                expectSame(target, name);
            }
    for (const bool isWhole : {false, true}) {
        OxDbDatabase* made = nullptr;
        ASSERT_EQ(isWhole ? drawing.wblock(made) : drawing.wblock(made, parcels, {}), Quarn::eOk);
        expectSame(*std::unique_ptr<OxDbDatabase>(made), "written");
    }
}

// The format of records of missing modules isn't known, so nothing except field codes may be changed in them.
TEST_F(WblockCleanupTest, OnlyFieldCodesInProxiesAreChanged) {
    OxDbDatabase target(true, true);
    findOrAddPropertySetPath(&drawing, u"Signs:Owner");
    // The nine paths take the numbers 1 to 9, so the path with number 1 in the source gets number
    // 10 here. The text becomes one character longer, which shows whether lengths in the record
    // are adjusted too.
    for (const char16_t* const path : {u"A:1", u"A:2", u"A:3", u"A:4", u"A:5", u"A:6", u"A:7", u"A:8", u"A:9"})
        findOrAddPropertySetPath(&target, path);
    // A block is a number followed by that many bytes. If the bytes are a text whose codes change,
    // the number before them has to change as well.
    const auto block = [](std::string content) {
        return std::vector{DwgValue(static_cast<std::uint32_t>(content.size())),
                           DwgValue(DwgKind::Bytes, content.data(), content.size())};
    };
    const auto bytesOf = [](const CString& text) { return DwgValue(text).content(); };
    const CString code = u"Owner: <[PS:1]>", codeThere = u"Owner: <[PS:10]>", typed = u"<[PS:Signs]> <[33554433]>";
    // Each pair holds the values before and after copying. Codes are renumbered in a text value
    // and in a block that is exactly one text. Typed text that only looks like a code stays, as do
    // blocks with other characters around the text and bytes without a length before them.
    const std::pair<std::vector<DwgValue>, std::vector<DwgValue>> parts[] = {
        {{code}, {codeThere}},
        {block(bytesOf(code)), block(bytesOf(codeThere))},
        {{typed}, {typed}},
        {block(bytesOf(typed)), block(bytesOf(typed))},
        {block("odd"), block("odd")},
        {block(bytesOf(code) + "!"), block(bytesOf(code) + "!")},
        {block("!" + bytesOf(code) + "!"), block("!" + bytesOf(code) + "!")},
        {{DwgValue(DwgKind::Bytes, "odd", 3)}, {DwgValue(DwgKind::Bytes, "odd", 3)}},
    };
    // All parts go into one record, so a wrong length in one part would also spoil the parts
    // behind it.
    std::vector<DwgValue> own, expected;
    for (const auto& [before, after] : parts) {
        own.insert(own.end(), before.begin(), before.end());
        expected.insert(expected.end(), after.begin(), after.end());
    }
    const OxDbObjectId missing = addMissing(drawing, own);
    OxDbIdMapping map;
    ASSERT_EQ(drawing.wblockCloneObjects(list(missing), target.modelSpaceId(), map, OxDb::kKeepPresent), Quarn::eOk);
    OxDbIdPair pair{missing, {}};
    ASSERT_TRUE(map.compute(pair));
    // The record holds just the values behind the common entity fields, so it can be compared with
    // the expected parts as a whole.
    EXPECT_EQ(OxDbProxy::of(SmartObject<OxDbObject>(pair.target).get())->record().values(), expected);
}

// A class node stores the attributes that users have added to the class.
TEST_F(WblockCleanupTest, WrittenProxiesKeepTheirClassNodeNextToOthers) {
    // The key equals the class name given to the proxy below. That name is the only link between
    // the proxy and its class node.
    const VyreAtom trees = key(u"VyreDbTree");
    VyreDbClassNode::getClassNode(&drawing, Parcel::desc(), true);
    VyreDbTreeNode::addNode(VyreDbClassNode::getContainer(&drawing),
                            std::make_unique<VyreDbClassNode>(trees, u"VyreDbTree"));
    OxArray<OxDbObjectId> ids = list(addParcel(drawing, u"A"));
    ids.append(addMissing(drawing, {}, u"VyreDbTree"));
    OxDbDatabase* made = nullptr;
    // The class node isn't among the ids, so it reaches the new drawing only if writing finds it
    // for the proxy's class. The parcel brings a second class node into the same container.
    ASSERT_EQ(drawing.wblock(made, ids, {}), Quarn::eOk);
    const std::unique_ptr<OxDbDatabase> written(made);
    EXPECT_FALSE(findChildByKey(VyreDbClassNode::getContainer(made), trees).isNull());
}

// A later release has written the paths to which the text refers.
TEST_F(WblockCleanupTest, WrittenTextKeepsTheNumbersOfPathsThatCannotBeRead) {
    const CString text = u"Owner: <[PS:1]>";
    addMissing(drawing, {text});
    {
        const auto later = std::make_shared<FiledClass>();
        later->proxyFlags = OxDb::kCloningAllowed;
        // A proxy is stored under the entry where the drawing's paths are expected, so the paths
        // exist but can't be read.
        NewObject paths(std::unique_ptr<OxDbObject>(OxDbProxy::make(later, false)));
        OxDbObjectId id;
        const SmartObject<OxDbDictionary> named(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
        ASSERT_EQ(named->setAt(PathHost::entryName, paths.get(), id), Quarn::eOk);
        ASSERT_EQ(paths.keep(), Quarn::eOk);
    }
    OxDbDatabase* made = nullptr;
    ASSERT_EQ(drawing.wblock(made), Quarn::eOk);
    const std::unique_ptr<OxDbDatabase> written(made);
    const SmartObject<OxDbBlockTableRecord> space(made->modelSpaceId());
    const SmartObject<OxDbObject> copy(*space->entities().begin());
    // Nothing tells what number 1 refers to, so the text has to arrive unchanged. It must not be
    // treated as a reference to a removed path.
    EXPECT_EQ(OxDbProxy::of(copy.get())->record().values(), std::vector<DwgValue>{text});
}
