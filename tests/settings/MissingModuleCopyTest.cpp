/*
 * Saves drawings that use the classes ForeignSign and ForeignStyle, removes these classes from the
 * registry, reads the files again and copies their objects into other drawings. The registry is
 * shared by all drawings, so the order matters: the classes must be gone before the source is
 * read. The first two tests go through all ways of copying, save the result, and register the
 * classes again before they read it, so that they can check objects of the real classes. The last
 * test does without the classes to the end and compares only names.
 */
#include "StyleCopyTest.h"

// Copies objects whose module isn't loaded. Their styles, their folders and the attributes of their class must be
// copied with them.

namespace {

class ForeignSign : public VyreDbEntity {
    VYRE_DECLARE_CLASS(ForeignSign);
};
// The proxy flags state what may be done with a sign while its class isn't registered.
VYRE_DEFINE_CLASS(ForeignSign, VyreDbEntity, .creator = oxrxCreate<ForeignSign>, .dxfName = u"FOREIGN_SIGN",
                  .proxyFlags = VyreProxyFlags::everything)
class ForeignStyle : public VyreDbStyle {
    VYRE_DECLARE_CLASS(ForeignStyle);
    using VyreDbStyle::VyreDbStyle;
};
VYRE_DEFINE_CLASS(ForeignStyle, VyreDbStyle, .creator = oxrxCreate<ForeignStyle>, .dxfName = u"FOREIGN_STYLE")

}  // namespace

class MissingModuleCopyTest : public StyleCopyTest {
protected:
    // Adds binding to the shared ways of copying. It ignores the source that is passed in and
    // attaches the file C:\signs.dwg, so a test must have saved its source there before.
    static std::vector<Way> waysWithBind() {
        std::vector<Way> all(std::begin(ways), std::end(ways));
        all.push_back({"bind", [](OxDbDatabase&, OxDbObjectId, Target& to) {
                           static int count = 0;
                           // The counter gives each attached drawing its own block name, such as
                           // "Signs 1" and "Signs 2". This is needed because a test may copy twice
                           // into the same target.
                           OxDbObjectId block;
                           CString name;
                           name.Format(u"Signs %d", ++count);
                           ASSERT_EQ(to->attachXref(u"C:\\signs.dwg", name, block), Quarn::eOk);
                           EXPECT_EQ(to->bindXref(block), Quarn::eOk);
                       }});
        return all;
    }
};

TEST_F(MissingModuleCopyTest, ObjectsKeepTheirStyleAndClassNode) {
    // The hierarchy must be built after the classes are registered. This is called once for the
    // set-up and again after each removal.
    const auto load = [] { ForeignSign::rxInit(), ForeignStyle::rxInit(), oxrxBuildClassHierarchy(); };
    load();
    const VyreAttributeTypeInfoString info;
    std::uint32_t remark = 0;
    {
        // The scope closes the class node before the drawing is saved.
        const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(&drawing, ForeignSign::desc(), true),
                                                OxDb::kForWrite);
        remark = node->createUserDefinedAttribute(VyreAtom(VyreAttribute::kSTRING), u"Remark", {}, &info);
        node->setString(remark, u"None");
    }
    const OxDbObjectId special = addNode<ForeignStyle>(source.roads, u"Special");
    // The classes alternate on the way down: "Special" and "Detail" are foreign styles, "Part" and
    // "Bolt" are not, and "Head" is foreign again. Known nodes thus lie below unknown ones and the
    // other way round. The values 5 and 6 show later whether the data came along.
    const OxDbObjectId part = addNode(addNode<ForeignStyle>(special, u"Detail"), u"Part");
    write(part)->setDouble(kGeneralDouble, 5);
    write(addNode<ForeignStyle>(addNode(part, u"Bolt"), u"Head"))->setDouble(kGeneralDouble, 6);
    OxDbObjectId sign;
    {
        const SmartObject<OxDbBlockTableRecord> space(drawing.modelSpaceId(), OxDb::kForWrite);
        // The drawing owns the sign once it is appended, but the sign stays open through this
        // plain pointer until close() is called below.
        auto* const made = new ForeignSign;
        EXPECT_EQ(space->appendEntity(sign, made), Quarn::eOk);
        made->setObjectId(styleOfEntity, special);
        const SmartObject<VyreDbClassFolderNode> folders(
            VyreDbClassFolderNode::getClassFolderNode(&drawing, ForeignSign::desc(), true), OxDb::kForWrite);
        EXPECT_TRUE(folders->createSubFolder(u"South"));
        EXPECT_TRUE(made->setParentFolderId(findChildByKey(folders->objectId(), key(u"South"))));
        made->close();
    }
    ASSERT_EQ(drawing.saveAs(u"C:\\signs.dwg"), Quarn::eOk);

    for (const auto& [name, copy] : waysWithBind())
        for (const bool hasTree : {false, true}) {
            SCOPED_TRACE(testing::Message() << name << (hasTree ? ", the target has styles" : ""));
            // The previous round registered the classes again, so they are removed in each round,
            // before the source is read.
            deleteOxRxClass(ForeignSign::desc());
            deleteOxRxClass(ForeignStyle::desc());
            {
                // A database that is to be filled by readDwgFile() is created without the default
                // content. The target below is a complete new drawing instead.
                OxDbDatabase without(false, true);
                ASSERT_EQ(without.readDwgFile(u"C:\\signs.dwg"), Quarn::eOk);
                // The target is passed as a pointer that can be replaced, since some ways of
                // copying produce a new drawing.
                auto to = std::make_unique<OxDbDatabase>(true, true);
                // The variable ends at once. Only the styles that its constructor adds to the
                // drawing matter.
                if (hasTree) const Styles present(*to, 2);
                // `sign` is an id of `drawing`, so in() looks up the matching object in the
                // drawing that was read.
                copy(without, in(without, sign), to);
                ASSERT_EQ(to->saveAs(u"C:\\copy.dwg"), Quarn::eOk);
            }
            // Both drawings that were used without the classes are gone by now. The classes must
            // be back before the copy is read, or its objects couldn't be opened as ForeignStyle
            // and ForeignSign below.
            load();
            OxDbDatabase target(false, true);
            ASSERT_EQ(target.readDwgFile(u"C:\\copy.dwg"), Quarn::eOk);
            const OxDbObjectId style = styleNamed(target, u"Special");
            ASSERT_TRUE(SmartObject<ForeignStyle>(style));
            int signs = 0;
            for (std::size_t i = 0; i < target.objects().size(); ++i) {
                // Opening an object as ForeignSign gives null for objects of other classes. The
                // count then shows that the sign was neither lost nor copied twice.
                const SmartObject<ForeignSign> clone(target.objects().idAt(i));
                if (!clone) continue;
                ++signs;
                EXPECT_EQ(clone->getObjectId(styleOfEntity), style);
                EXPECT_EQ(getTreeNodeKey(clone->getParentFolderId()), key(u"South"));
            }
            EXPECT_EQ(signs, 1);
            const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(&target, ForeignSign::desc()));
            ASSERT_TRUE(node);
            // `remark` is the id from the source drawing. The copied definition must be found
            // under the same id, as the value is stored under it.
            EXPECT_FALSE(node->findDefinition(remark).isNull());
            EXPECT_EQ(node->getString(remark), u"None");
            const OxDbObjectId there = findChildByKey(style, key(u"Detail"));
            ASSERT_FALSE(there.isNull());
            const OxDbObjectId partThere = findChildByKey(there, key(u"Part"));
            EXPECT_EQ(valueOf(partThere), 5);
            const OxDbObjectId head = findChildByKey(findChildByKey(partThere, key(u"Bolt")), key(u"Head"));
            EXPECT_TRUE(SmartObject<ForeignStyle>(head) && valueOf(head) == 6);
            EXPECT_EQ(lostNodesIn(target), u"");
        }
}

// The source and the target drawing have some styles in common. The source has further styles below them, which must be
// copied.
TEST_F(MissingModuleCopyTest, StylesBelowAnExistingStyleAreCopied) {
    const auto load = [] { ForeignStyle::rxInit(), oxrxBuildClassHierarchy(); };
    load();
    const OxDbObjectId signs = addNode<ForeignStyle>(source.roads, u"Signs");
    addNode<ForeignStyle>(signs, u"Small");
    // The template is saved at this point on purpose: it has "Signs" with "Small", but not yet
    // "Large" and "Board", which only the source gets.
    ASSERT_EQ(drawing.saveAs(u"C:\\template.dwg"), Quarn::eOk);
    const OxDbObjectId large = addNode<ForeignStyle>(signs, u"Large"), board = addNode<VyreDbStyle>(large, u"Board");
    write(board)->setDouble(kGeneralDouble, 7);
    // The entity refers to the lowest style. A copy must therefore bring "Large" too, and put it
    // below the "Signs" that the target already has.
    SmartObject<VyreDbEntity>(entity, OxDb::kForWrite)->setObjectId(styleOfEntity, board);
    ASSERT_EQ(drawing.saveAs(u"C:\\signs.dwg"), Quarn::eOk);

    for (const auto& [name, copy] : waysWithBind()) {
        if (std::string_view(name) == "write-block of objects" ||
            std::string_view(name) == "write-block of the drawing")
            continue;  // the target is a new drawing, which has no styles yet
        SCOPED_TRACE(name);
        deleteOxRxClass(ForeignStyle::desc());
        {
            OxDbDatabase without(false, true);
            ASSERT_EQ(without.readDwgFile(u"C:\\signs.dwg"), Quarn::eOk);
            auto to = std::make_unique<OxDbDatabase>(false, true);
            ASSERT_EQ(to->readDwgFile(u"C:\\template.dwg"), Quarn::eOk);
            // The second copy finds "Large" and "Board" in place and must use them instead of
            // adding others.
            for (int again = 0; again < 2; ++again) copy(without, in(without, entity), to);
            ASSERT_EQ(to->saveAs(u"C:\\copy.dwg"), Quarn::eOk);
        }
        load();
        OxDbDatabase target(false, true);
        ASSERT_EQ(target.readDwgFile(u"C:\\copy.dwg"), Quarn::eOk);
        const OxDbObjectId there = styleNamed(target, u"Signs");
        EXPECT_EQ(childrenOf(there), u"Small Large");
        const OxDbObjectId boardThere = findChildByKey(findChildByKey(there, key(u"Large")), key(u"Board"));
        EXPECT_EQ(valueOf(boardThere), 7);
        int users = 0;
        for (std::size_t i = 0; i < target.objects().size(); ++i)
            if (const SmartObject<VyreDbEntity> clone(target.objects().idAt(i)); clone)
                users += clone->getObjectId(styleOfEntity) == boardThere;
        // Both copies of the entity must share one "Board". If the second copy had brought its
        // own, only one user would be counted. The entity in the template was saved before it got
        // this style, so it doesn't count.
        EXPECT_EQ(users, 2);
        EXPECT_EQ(lostNodesIn(target), u"");
    }
}

TEST_F(MissingModuleCopyTest, StylesKeepTheirNameIfReferencesUseAnotherOne) {
    ForeignStyle::rxInit(), oxrxBuildClassHierarchy();
    addNode<ForeignStyle>(source.roads, u"First");
    const OxDbObjectId group = addNode<VyreDbStyle>(source.roads, u"Group");
    addNode<ForeignStyle>(group, u"Signs");
    const OxDbObjectId signs = addNode<ForeignStyle>(source.roads, u"Signs");
    // "Group" now lists the style "Signs" of `source.roads` under the key "Other", next to a
    // "Signs" of its own. The copy must take the name from the owner, not from this reference.
    write(group)->addChildEntry(signs, false, key(u"Other"), VyreITreeoidObject::Ownership::Referenced);
    ASSERT_EQ(drawing.saveAs(u"C:\\signs.dwg"), Quarn::eOk);
    deleteOxRxClass(ForeignStyle::desc());
    OxDbDatabase without(false, true), target(true, true);
    const Styles present(target, 2);
    ASSERT_EQ(without.readDwgFile(u"C:\\signs.dwg"), Quarn::eOk);
    EXPECT_EQ(target.insert(OxGeMatrix3d::kIdentity, &without), Quarn::eOk);
    // "Signs" must appear under its own name, neither as "Other" nor renamed because of the style
    // with the same name in "Group".
    EXPECT_EQ(childrenOf(present.roads), u"Main First Group Signs");
}
