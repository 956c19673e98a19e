/*
 * Checks a tree of settings nodes that are addressed by backslash-separated paths and take a value
 * they don't store from a node above them. The tests create nodes with make, reopen them by id
 * with open, and compare ids, values or notification counts. The nodes live in the fixture's
 * drawing, so a value set on the root or a parent shows when a child is asked later. Some tests
 * also take the drawing through undo, redo or saving. Counters used by callbacks are static and
 * are reset before they are measured.
 */
#include "settings/tree/VyreDbSettingsNode.h"

#include <chrono>

#include "attributes/GeneralAttributes.h"
#include "dbobject/base/VyreDbObject.h"
#include "runtime/ScopedValue.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreSettingsNodeInitializer.h"
#include "support/DrawingTest.h"
#include "text/Encodings.h"

using Node = VyreDbSettingsNode;
using Mode = Node::PathMode;
using Part = VyreFormatPart;

namespace {

// An id combines a settings group with a part of the format, so distanceUnit and angleUnit share a
// part but are separate settings.
constexpr std::uint32_t distanceUnit = kDistanceSettings | Part::Unit,
                        distancePrecision = kDistanceSettings | Part::Precision,
                        angleUnit = kAngleSettings | Part::Unit, angleFormat = kAngleSettings | Part::Format;

class SettingsNodeTest : public DrawingTest {
protected:
    // Mode::Create adds missing nodes along the path: "Roads\\Signs" also creates Roads, which
    // tests then reach as the parent of the returned id.
    OxDbObjectId make(const char16_t* path) { return Node::findSettingsNodeByPath(&drawing, path, Mode::Create); }
    static SmartObject<Node> open(OxDbObjectId id) { return SmartObject<Node>(id, OxDb::kForWrite); }

    const OxDbObjectId root = Node::getRootSettingsNode(&drawing, true);
};

// An object that counts how often it is notified of a change.
class Watcher : public VyreDbObject, public VyreAttributeBin {
public:
    using VyreDbObject::database;
    bool getAttribute(VyreAttribute&, const Key&) const override { return false; }
    bool setAttribute(const VyreAttribute&, const Key&) override { return false; }
    Quarn::ErrorStatus audit(OxDbAuditInfo*) override { return Quarn::eOk; }
    void attributeChanged(const VyreAttributeChange&) override { ++told; }
    // Shared by all watchers, as the test knows its watcher by id and has no pointer to it.
    static inline int told = 0;
};

}  // namespace

TEST_F(SettingsNodeTest, NodesAreFoundByTheirPath) {
    const OxDbObjectId signs = make(u"Roads\\Signs"), roads = getTreeParentId(signs);
    EXPECT_EQ(getTreeParentId(roads), root);
    // Deepest stops at the last node that exists: Lanes is missing, so "Roads\\Lanes\\Widths"
    // gives Roads. A ".." steps to the parent. An empty path gives a null id even with Create.
    const struct {
        const char16_t* path;
        Mode mode;
        OxDbObjectId expected;
    } cases[] = {
        {u"Roads", Mode::Find, roads},
        {u"Roads\\Lanes", Mode::Find, {}},
        {u"Roads\\Lanes\\Widths", Mode::Deepest, roads},
        {u"Roads\\Signs\\..", Mode::Find, roads},
        {u"..\\..", Mode::Find, Node::getRootNode(&drawing, false)},
        {u"", Mode::Create, {}},
    };
    for (const auto& [path, mode, expected] : cases)
        EXPECT_EQ(Node::findSettingsNodeByPath(&drawing, path, mode), expected) << utf8Of(CString(path));
    // With a fourth argument the path starts at that node and not at the root settings node.
    EXPECT_EQ(Node::findSettingsNodeByPath(&drawing, u"Signs", Mode::Find, roads), signs);
    // If a node is erased, a new one is created when its path is used again.
    open(signs)->erase();
    const OxDbObjectId again = make(u"Roads\\Signs");
    EXPECT_FALSE(again.isNull());
    EXPECT_NE(again, signs);
}

TEST_F(SettingsNodeTest, NodesInheritSettingsThatTheyDontStore) {
    const OxDbObjectId id = make(u"Roads\\Signs");
    // The root stores the precision, the middle node has just a lock flag for it, and Signs has
    // nothing. The lookup must pass the entry without a value and reach the 5 in the root.
    open(root)->setInt(distancePrecision, 5);
    open(getTreeParentId(id))->setEntryFlag(distancePrecision, true);
    EXPECT_TRUE(open(id)->isLockedByParent(distancePrecision)) << "even if the parent has no value";
    open(getTreeParentId(id))->setInt(distanceUnit, 25);
    const auto signs = open(id);
    EXPECT_EQ(signs->getInt(distancePrecision), 5);
    EXPECT_EQ(signs->getInt(distanceUnit), 25);
    // Reading an inherited value must not store it in the node that was asked.
    EXPECT_FALSE(signs->hasAttribute(distanceUnit));
    signs->setInt(distanceUnit, 25);
    EXPECT_TRUE(signs->hasAttribute(distanceUnit)) << "stored even if it equals the inherited value";
    EXPECT_EQ(signs->getInt(kSettingsDrawingUnit), 2) << "inherited from outside the tree";

    // The last id has no value anywhere, so two of the three are found.
    KivULongList ids{distanceUnit, distancePrecision, 0x01004242};
    std::vector<VyreAttribute> found;
    EXPECT_EQ(signs->getAttributes(ids, found), 2u);

    EXPECT_EQ(signs->getString(kGeneralDisplayName), u"Signs");
    // This id shares the low 24 bits with the display name but has another kind above them. Both
    // ids must address the same text, so the loop writes through one at a time and reads through
    // both.
    constexpr std::uint32_t asMText = VyreAttribute::kMTEXTWITHPROPERTIES | (kGeneralDisplayName & 0xFFFFFF);
    for (const auto& [id, name] : {std::pair{asMText, u"Signs on roads"}, {kGeneralDisplayName, u"Road signs"}}) {
        signs->setString(id, name);
        EXPECT_EQ(signs->getString(kGeneralDisplayName), name);
        EXPECT_EQ(signs->getString(asMText), name);
    }

    // If a setting refers to an erased object, the value of the parent node is used instead.
    constexpr std::uint32_t surface = 0x0F004242;
    const OxDbObjectId first = add(new VyreDbObject), second = add(new VyreDbObject);
    open(root)->setObjectId(surface, first);
    signs->setObjectId(surface, second);
    EXPECT_EQ(signs->getObjectId(surface), second);
    const ScopedMark isDrawing(Node::m_bCanUseCache);  // nodes now remember inherited values
    // With the cache on, a remembered value must be given up when the object is erased, and second
    // must count again after erase(false) has brought it back.
    OpenedObject<OxDbObject>(second, OxDb::kForWrite)->erase();
    EXPECT_EQ(signs->getObjectId(surface), first);
    SmartObject<OxDbObject>(second, OxDb::kForWrite, true)->erase(false);
    EXPECT_EQ(signs->getObjectId(surface), second);
}

TEST_F(SettingsNodeTest, QueriesEndEvenIfOwnersFormARing) {
    const OxDbObjectId signs = make(u"Roads\\Signs"), roads = getTreeParentId(signs), top = getTreeParentId(roads);
    // Signs is still owned by Roads, so a walk upwards goes Signs, Roads, Signs and doesn't reach
    // the root. The attribute asked for is stored nowhere, because a hit would end the walk early.
    open(roads)->setOwnerId(signs);
    VyreAttribute missing(0x01004242);
    KivULongList ids;
    EXPECT_FALSE(open(signs)->getAttribute(missing));
    open(signs)->getAttrIds(ids);
    // Removes the ring, so that the drawing has a proper tree again when it is destroyed.
    open(roads)->setOwnerId(top);
}

TEST_F(SettingsNodeTest, ChangingASettingMayChangeTheOtherOneOfAPair) {
    const auto node = open(make(u"Roads"));
    // The steps share one node and build on each other: format 2469 forces unit 179, unit 178 then
    // moves the format to 2468, and 2469 brings back 179.
    const struct {
        std::uint32_t id;
        std::int32_t value;
        std::uint32_t partner;
        std::int32_t expected;
    } steps[] = {
        {angleFormat, 2469, angleUnit, 179},
        {angleUnit, 178, angleFormat, 2468},
        {angleFormat, 2469, angleUnit, 179},
        {kSettingsLandXMLExportDesc, 2, kSettingsLandXMLExportCode, 0},
        {kSettingsLandXMLExportCode, 2, kSettingsLandXMLExportDesc, 1},
        {kSettingsLandXMLExportCode, 1, kSettingsLandXMLExportDesc, 2},
        {kSettingsLandXMLExportCode, 0, kSettingsLandXMLExportDesc, 2},
    };
    for (const auto& [id, value, partner, expected] : steps) {
        node->setInt(id, value);
        EXPECT_EQ(node->getInt(id), value);
        EXPECT_EQ(node->getInt(partner), expected) << std::hex << id << " = " << value;
    }
    constexpr std::uint32_t directionUnit = kDirectionSettings | Part::Unit;
    node->setInt(kDirectionSettings | Part::Format, 2469);
    // The parent's unit changes after the node got its format, and must not break the pair in the
    // node.
    open(root)->setInt(directionUnit, 180);
    EXPECT_EQ(node->getInt(directionUnit), 179) << "grads can't be shown with minutes";
    // Flags and removal also apply to the pair: a lock set through the unit shows on the format,
    // and removing the format takes the unit with it.
    node->setEntryFlag(angleUnit, true);
    EXPECT_TRUE(node->getEntryFlag(angleFormat));
    EXPECT_TRUE(node->removeAttribute(angleFormat));
    EXPECT_FALSE(node->hasAttribute(angleUnit));
}

TEST_F(SettingsNodeTest, SettingsAreSavedAndCanBeUndone) {
    const OxDbObjectId id = make(u"Roads\\Signs");
    // This mark separates the creation of the nodes from the changes, so the undo takes back the
    // two values but leaves the node.
    undoMark(&drawing);
    open(id)->setInt(distanceUnit, 25);
    open(id)->setString(kGeneralDisplayName, u"Road signs");
    undoMark(&drawing);
    ASSERT_TRUE(undo(&drawing));
    EXPECT_EQ(open(id)->getInt(distanceUnit), 2);
    EXPECT_EQ(open(id)->getString(kGeneralDisplayName), u"Signs");
    ASSERT_TRUE(redo(&drawing));

    const auto again = savedAndRead();
    const OxDbObjectId read = Node::findSettingsNodeByPath(again.get(), u"Roads\\Signs");
    ASSERT_EQ(read, in(*again, id));
    EXPECT_EQ(open(read)->getInt(distanceUnit), 25);
    EXPECT_EQ(open(read)->getString(kGeneralDisplayName), u"Road signs");
    // The argument true would create a missing root, so a root that isn't recognized after loading
    // would show up here as a second one with another id.
    EXPECT_EQ(Node::getRootSettingsNode(again.get(), true), in(*again, root))
        << "there must be only one root settings node";
}

TEST_F(SettingsNodeTest, WatchersAreNotifiedOnceOfEachChange) {
    const OxDbObjectId watcher = add(new Watcher);
    // Returns the number of notifications caused by one change. The kind of the id selects the
    // setter, as the ids needn't be of the same kind.
    const auto change = [&](std::uint32_t id, double value) {
        Watcher::told = 0;
        if (VyreAttribute::kindOf(id) == VyreAttribute::kDOUBLE)
            open(root)->setDouble(id, value);
        else
            open(root)->setInt(id, static_cast<std::int32_t>(value));
        return Watcher::told;
    };
    const std::uint32_t ids[] = {distancePrecision, kSettingsDrawingScale, kSettingsCoordScaleFactor};
    // The watcher is registered twice for each id, yet one change must be reported once.
    for (const std::uint32_t id : ids)
        for (int i = 0; i < 2; ++i) SmartObject<Node>(root)->addWatcher(id, watcher);
    for (const std::uint32_t id : ids) {
        undoMark(&drawing);
        EXPECT_EQ(change(id, 7), 1) << std::hex << id;
        // Setting 7 again changes nothing, so nothing is reported.
        EXPECT_EQ(change(id, 7), 0) << std::hex << id;
        undoMark(&drawing);
        ASSERT_TRUE(undo(&drawing));
        EXPECT_EQ(change(id, 5), 1) << "after an undo " << std::hex << id;
    }
}

TEST_F(SettingsNodeTest, NewNodesGetDefaultsFromTheirInitializer) {
    static int calls;
    static std::uint32_t enabled;
    calls = 0, enabled = 1;
    using NodeInitializer = VyreSettingsNodeInitializer;
    const auto isEnabled = [] { return enabled; };
    const auto fill = [](Node* node) { return ++calls, node->setInt(0x01004242, 3) == Quarn::eOk; };
    // Both initializers are for a node named Widths. The second is gone at the end of its block,
    // before nodes are created.
    const NodeInitializer first(u"a", u"Lanes\\Widths", u"Widths", isEnabled, fill);
    { const NodeInitializer second(u"b", u"", u"Widths", nullptr, nullptr); }
    NodeInitializer::createRegisteredNodes(&drawing);
    // The second run finds the node in place and must not fill it again.
    NodeInitializer::createRegisteredNodes(&drawing);
    EXPECT_EQ(calls, 1) << "removing a later initializer keeps the first one";
    const auto node = open(make(u"Lanes\\Widths"));
    EXPECT_EQ(node->getInt(0x01004242), 3);
    enabled = 0;
    EXPECT_FALSE(NodeInitializer::runFor(node.get()));
    EXPECT_FALSE(NodeInitializer::runFor(nullptr));
}

TEST_F(SettingsNodeTest, NodesAreCreatedAgainIfTheirInitializerHasFailed) {
    static int tries;
    tries = 0;
    const VyreSettingsNodeInitializer announced(
        u"a", u"", u"Kerbs", [] { return 1u; },
        [](Node* node) {
            if (!tries++) throw std::bad_alloc();
            return node->setInt(0x01004242, 3) == Quarn::eOk;
        });
    EXPECT_THROW(make(u"Kerbs"), std::bad_alloc);
    // The first try throws while the node is being made. If an unfilled node stayed in the tree,
    // the next make would find it and skip the initializer, and the 3 below would be missing.
    EXPECT_TRUE(Node::findSettingsNodeByPath(&drawing, u"Kerbs").isNull());
    EXPECT_EQ(open(make(u"Kerbs"))->getInt(0x01004242), 3);
}

TEST_F(SettingsNodeTest, TheExportCanBeSwitchedOff) {
    EXPECT_TRUE(checkExportRondalDrawingSetting(&drawing));
    open(make(u"VyreMultipurposeStyles\\VyreExportRondalDrawing"))->setBool(0x030A5001, true);
    EXPECT_FALSE(checkExportRondalDrawingSetting(&drawing));
    // The root and the two nodes of the path exist by now, and together they must be reported as
    // more than 272.
    EXPECT_GT(settingsNodesMemoryUsage(), 2 * 136);
}
