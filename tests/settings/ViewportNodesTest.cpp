/*
 * Puts viewports in named groups with settings, ties them to editors, and checks what is found
 * after repeated calls, undo, erasing and saving. The fixture gives each test two viewport
 * records, numbered 11 and 12. Settings are a bucket with one integer, so the number that is read
 * back tells which call stored it. A node such as "Plans" belongs to one viewport, its owner,
 * while its groups can hold settings for others; lookups through a view start from the owner. The
 * last tests cover the editor data of viewports and the search for viewport records and linetypes.
 */
#include "TreeTest.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbSymbolTable.h"
#include "framework/KivView.h"
#include "settings/ViewportEditor.h"
#include "settings/VyreDbViewPortNode.h"

using Group = VyreDbVpGroupNode;
using Node = VyreDbViewPortNode;
using Data = VyreViewportEditorData;
using Manager = VyreViewportEditorManager;

namespace {

class ViewportNodesTest : public TreeTest {
protected:
    OxDbObjectId addViewport(const char16_t* name, std::int16_t number) {
        const SmartObject<OxDbSymbolTable> table(drawing.viewportTableId(), OxDb::kForWrite);
        auto* const record = new OxDbViewportTableRecord;
        record->setName(name);
        record->setNumber(number);
        OxDbObjectId id;
        EXPECT_EQ(table->add(record, id), Quarn::eOk);
        // Once added, the record belongs to the drawing, so it is closed here and not deleted.
        // Left open for writing, it couldn't be opened again by the tests.
        record->close();
        return id;
    }
    static VyreAttributeBucket settings(int value) {
        VyreAttributeBucket bucket;
        bucket.setInt(kGeneralInt, value);
        return bucket;
    }

    // These initializers run after the base class is constructed, so the drawing already exists
    // when the records are added.
    const OxDbObjectId one = addViewport(u"One", 11), two = addViewport(u"Two", 12);
};

}  // namespace

TEST_F(ViewportNodesTest, GroupsStoreTheAttributesOfTheirViewports) {
    Quarn::ErrorStatus status = Quarn::eOk;
    const auto put = [&](OxDbObjectId viewport, const char16_t* group, int value) {
        Node::putViewportInGroup(status, u"Plans", root, group, viewport, settings(value));
        return status;
    };
    EXPECT_EQ(put(one, u"A", 1), Quarn::eOk);
    // Putting a viewport in its group again isn't an error but replaces its settings, so 2 is read
    // below and not 1.
    EXPECT_EQ(put(one, u"A", 2), Quarn::eOk);  // the viewport is already in the group
    EXPECT_EQ(put(two, u"B", 3), Quarn::eOk);
    // Without an owner the call is refused, and it must not store its settings either: the value
    // for this viewport is still 2 below.
    Node::putViewportInGroup(status, u"Plans", {}, u"A", one, settings(1));
    EXPECT_EQ(status, Quarn::eInvalidInput);

    const OxDbObjectId plans = findChildByKey(Node::getViewportRoot(&drawing, false), key(u"Plans"));
    EXPECT_EQ(Node::getGroupAttributes(plans, one).getInt(kGeneralInt), 2);
    EXPECT_EQ(Node::getGroupAttributes(plans, two).getInt(kGeneralInt), 3);
    EXPECT_TRUE(Node::getGroupAttributes(plans, root).isEmpty());
    // The node was made for `root`, so only the view of `root` leads to its groups. The view of
    // `one` finds nothing, although `one` is a member of a group.
    const KivView view(root, &drawing), otherView(one, &drawing);
    EXPECT_EQ(Node::getGroupAttributesForView(&drawing, &view, two).getInt(kGeneralInt), 3);
    EXPECT_TRUE(Node::getGroupAttributesForView(&drawing, &otherView, two).isEmpty());

    CString name, second;
    Node::getGroupName(status, plans, name, second);
    EXPECT_EQ(name, u"B");
    std::vector<CString> names, seconds;
    // Groups A and B were both used, but a single name is expected for the node, that of the
    // latest successful call.
    Node::getAllGroupNames(status, names, seconds);
    EXPECT_EQ(names, std::vector<CString>{u"B"});
    Node::getGroupName(status, Node::getViewportRoot(&drawing, false), name, second);
    EXPECT_EQ(status, Quarn::eNotThatKindOfClass) << "its children aren't groups";

    const auto again = savedAndRead();
    // Ids belong to one drawing, so each one has to be translated to the drawing that was read
    // before it is used there.
    EXPECT_EQ(Node::getGroupAttributes(in(*again, plans), in(*again, one)).getInt(kGeneralInt), 2);
    const SmartObject<Node> there(in(*again, plans));
    EXPECT_EQ(there->getName(), u"Plans");
    EXPECT_EQ(there->getViewportId(), in(*again, root));

    OxDbObjectId block;
    ASSERT_EQ(drawing.attachXref(u"C:\\drawing.dwg", u"Site", block), Quarn::eOk);
    OxDbDatabase* const attached = SmartObject<OxDbBlockTableRecord>(block)->xrefDatabase();
    EXPECT_EQ(Node::getGroupAttributesForView(attached, &view, two).getInt(kGeneralInt), 3)
        << "this drawing's viewports also show the attached one";
}

TEST_F(ViewportNodesTest, ANodeGetsAnotherOwnerOnlyIfItsOwnerIsErased) {
    // Tries to make the given viewport the owner of "Plans" and tells whether its view then finds
    // the settings. The name is the same in each call, so the second owner competes with the
    // first.
    const auto put = [&](OxDbObjectId owner) {
        Quarn::ErrorStatus status = Quarn::eOk;
        Node::putViewportInGroup(status, u"Plans", owner, u"A", owner, settings(1));
        const KivView view(owner, &drawing);
        return !Node::getGroupAttributesForView(&drawing, &view, owner).isEmpty();
    };
    EXPECT_TRUE(put(one));
    EXPECT_FALSE(put(two));
    SmartObject<OxDbObject>(one, OxDb::kForWrite)->erase();
    EXPECT_TRUE(put(two));
}

TEST_F(ViewportNodesTest, AViewportGetsItsSettingsBackByUndo) {
    Quarn::ErrorStatus status = Quarn::eOk;
    Node::putViewportInGroup(status, u"Plans", one, u"A", one, settings(1));
    const OxDbObjectId plans = findChildByKey(Node::getViewportRoot(&drawing, false), key(u"Plans"));
    undoMark(&drawing);
    // The new viewport is also added between the two marks, so a single undo takes back both the
    // viewport and the change of the node.
    SmartObject<Node>(plans, OxDb::kForWrite)->setViewportId(addViewport(u"Three", 13));
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    // Asking through a view, instead of reading the stored id, shows that undo also restores the
    // way from the viewport to its node.
    const KivView view(one, &drawing);
    EXPECT_EQ(Node::getGroupAttributesForView(&drawing, &view, one).getInt(kGeneralInt), 1);
}

TEST_F(ViewportNodesTest, AGroupListsEachViewportOnce) {
    auto made = std::make_unique<Group>(u"Group");
    made->setOwnKey(key(u"Group"));
    const OxDbObjectId id = VyreDbTreeNode::addNewChildById(root, std::move(made));
    const SmartObject<Group> group(id, OxDb::kForWrite);
    for (const OxDbObjectId viewport : {one, two, root})
        EXPECT_EQ(group->addViewport(viewport, settings(1)), Quarn::eOk);
    // A refused duplicate must not change the settings: the loop below expects 1 for the remaining
    // viewports, not 2.
    EXPECT_EQ(group->addViewport(one, settings(2)), Quarn::eAlreadyInGroup);
    EXPECT_EQ(group->addViewport({}, settings(2)), Quarn::eInvalidInput);
    EXPECT_EQ(group->removeViewport(two), Quarn::eOk);
    EXPECT_EQ(group->removeViewport(two), Quarn::eNotInGroup);
    EXPECT_EQ(group->setViewportSettings(two, settings(2)), Quarn::eNotInGroup);
    EXPECT_EQ(group->viewports(), (std::vector<OxDbSoftPointerId>{OxDbSoftPointerId(one), OxDbSoftPointerId(root)}));

    VyreAttributeBucket taken;
    int count = 0;
    // eOk is zero, so the loop runs until a call returns another status, which marks the end of
    // the list.
    for (auto status = group->takeFirstSettings(taken); !status; status = group->takeNextSettings(taken)) {
        EXPECT_EQ(taken.getInt(kGeneralInt), 1);
        // Ends the test if the list yields more settings than the two viewports left, so a list
        // that never ends can't hang it.
        ASSERT_LE(++count, 2);
    }
    EXPECT_EQ(count, 2);
}

TEST_F(ViewportNodesTest, AGroupGetsItsFormerNameBackByUndo) {
    auto made = std::make_unique<Group>(u"Plans");
    made->setOwnKey(key(u"Group"));
    const OxDbObjectId id = VyreDbTreeNode::addNewChildById(root, std::move(made));
    undoMark(&drawing);
    Quarn::ErrorStatus status = Quarn::eOk;
    SmartObject<Group>(id, OxDb::kForWrite)->setName(status, u"Sections");
    undoMark(&drawing);
    EXPECT_TRUE(undo(&drawing));
    // Opening the node must succeed before its name is read. The first mark was set after the node
    // was added, so undo takes back only the name.
    const SmartObject<Group> group(id);
    EXPECT_TRUE(group && group->getName() == u"Plans");
}

TEST_F(ViewportNodesTest, ChangedViewportsOfEditorsAreReported) {
    const OxDbObjectId first = addNode<Data>(root, u"First"), second = addNode<Data>(root, u"Second");
    EXPECT_EQ(Manager::addEditorData(one, first), Quarn::eOk);
    // A viewport can have only one editor, so the second one is refused and the first one stays
    // registered.
    EXPECT_EQ(Manager::addEditorData(one, second), Quarn::eInvalidKey);
    EXPECT_EQ(Manager::addEditorData(two, second), Quarn::eOk);
    EXPECT_EQ(Manager::addEditorData(two, {}), Quarn::eNullObjectId);
    OxDbObjectId found;
    EXPECT_EQ(Manager::findEditorData(one, found), Quarn::eOk);
    EXPECT_EQ(found, first);
    // A failed search also resets the result, which still held `first` from the call before.
    EXPECT_EQ(Manager::findEditorData({}, found), Quarn::eNullObjectPointer);
    EXPECT_TRUE(found.isNull());

    SmartObject<Data>(first, OxDb::kForWrite)->setViewportRecord(one);
    SmartObject<Data>(second, OxDb::kForWrite)->setViewportRecord(two);
    EXPECT_EQ(SmartObject<Data>(first)->getViewportNumber(), 11);
    using Ids = std::set<OxDbObjectId>;
    const auto changed = [] {
        Ids deleted, renumbered;
        EXPECT_EQ(Manager::collectFromDatabase(nullptr, deleted, renumbered), Quarn::eOk);
        return std::pair(deleted, renumbered);
    };
    EXPECT_EQ(changed(), std::pair(Ids(), Ids()));
    // The editor data was tied to this viewport when its number was 11. Now the record has 13, so
    // the viewport is reported as renumbered, while the erased one is reported as deleted.
    SmartObject<OxDbViewportTableRecord>(one, OxDb::kForWrite)->setNumber(13);
    SmartObject<OxDbObject>(two, OxDb::kForWrite)->erase();
    EXPECT_EQ(changed(), std::pair(Ids{two}, Ids{one}));

    // The first entry is the one with the smallest viewport id, not the one that was added first.
    EXPECT_EQ(Manager::getFirstViewportEditorId(&drawing), std::min(one, two));
    EXPECT_EQ(Manager::removeEditorData(one), Quarn::eOk);
    EXPECT_EQ(Manager::removeEditorData(one), Quarn::eInvalidKey);

    // Undo can erase the data of an editor. The viewport can then get another editor.
    erase(second);
    // Only the entry of `two` is left, and its data is erased, so it no longer counts.
    EXPECT_TRUE(Manager::getFirstViewportEditorId(&drawing).isNull());
    EXPECT_EQ(Manager::findEditorData(two, found), Quarn::eInvalidKey);
    EXPECT_EQ(Manager::addEditorData(two, first), Quarn::eOk);

    // This node stores in which viewport an editor works. Unlike other nodes, it can't store attributes.
    const SmartObject<Data> data(first, OxDb::kForWrite);
    EXPECT_FALSE(data->setAttribute(VyreAttribute(kGeneralInt)));
}

TEST_F(ViewportNodesTest, ViewportRecordsAndLinetypesAreFound) {
    OxDbObjectId id;
    EXPECT_EQ(findViewportRecordByNumber(&drawing, 12, id), Quarn::eOk);
    EXPECT_EQ(id, two);
    // An unknown number isn't an error: the status is eOk and the id is null. Callers have to
    // check the id.
    EXPECT_EQ(findViewportRecordByNumber(&drawing, 99, id), Quarn::eOk);
    EXPECT_TRUE(id.isNull());
    bool searched = false;
    VyreDatabaseDataVyreBase::of(&drawing)->setViewportNumber(11);
    EXPECT_EQ(getCurrentViewport(id, searched), 11u);
    EXPECT_EQ(id, one);
    EXPECT_TRUE(searched);
    EXPECT_TRUE(getLinetypeId(u"Nobody's", &drawing, true).isNull());
    // With false, DASHED isn't found in this drawing; with true, the same name is. An unknown name
    // gives null even with true.
    EXPECT_TRUE(getLinetypeId(u"DASHED", &drawing, false).isNull());
    EXPECT_FALSE(getLinetypeId(u"DASHED", &drawing, true).isNull());
}
