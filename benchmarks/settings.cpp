// Measures the settings tree: how fast it is read from a file, and whether the time of common operations grows faster
// than the number of nodes.
#include "Pair.h"
#include "PlainFile.h"
#include "attributes/GeneralAttributes.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"
#include "frame/VyreDataPurger.h"
#include "host/HostSession.h"
#include "machine/Paths.h"
#include "settings/base/SettingIds.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/styles/StyleEnumMaps.h"
#include "settings/styles/VyreDbStyle.h"
#include "settings/tree/AttributesById.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "support/BuiltFile.h"
#include "typeinfo/TextTypeInfos.h"

namespace {

// The program times five areas of the settings tree: reading single settings, opening files,
// changing the tree with undo, copying styles and lists of them, and purging. Nodes come from
// addNode, which turns a number into a name and an atom and passes the new node to its parent.
// Each area builds its own drawings, so the areas don't depend on each other's results, only on
// the host session and the base module that main sets up first. Two kinds of reference are used:
// plain structs or direct look-ups that do the least possible work, and the same operation on
// fewer nodes, which shows how the time grows.
template <class Node = VyreDbTreeNode>
OxDbObjectId addNode(OxDbObjectId parent, int number) {
    CString name;
    name.Format(u"Command %d", number);
    auto node = std::make_unique<Node>(VyreAtom::findOrCreate(name, VyreAttribute::kATOM));
    return VyreDbTreeNode::addNewChildById(parent, std::move(node));
}

// The reference for a settings node: its entry in the parent's list of children, and its own values, which are a unit,
// a precision, a scale and a layer.
struct PlainNode {
    // Writing and reading both go through this function, so the order of the calls is the layout
    // of the file. The comma operator guarantees that they run from left to right.
    template <class Record>
    void file(Record record) {
        record.value(id), record.value(childKey), record.value(childName);
        record.value(owner), record.value(key), record.value(name), record.value(description);
        record.value(unit), record.value(precision), record.value(scale), record.value(layer);
    }

    // Sets the strings before writing. Structs that are read start with empty ones.
    void fill() {
        childName = name = u"Command 1000";
        description = u"Of a command";
        layer = u"C-ROAD";
    }

    OxDbSoftOwnershipId id;
    OxDbSoftPointerId owner;
    std::uint32_t childKey = 1, key = 1;
    CString childName, name, description, layer;
    std::int32_t unit = 2, precision = 3;
    double scale = 500;
};

// The reference for a style: a node that also stores who created and changed it and when, and how a component is drawn.
struct PlainStyle : PlainNode {
    // The part of the node comes first, followed by what only a style has.
    template <class Record>
    void file(Record record) {
        PlainNode::file(record);
        record.value(usesDefault), record.value(defaultChild);
        record.value(createdBy), record.value(modifiedBy), record.value(created), record.value(modified);
        record.value(componentKey), record.value(componentLayer), record.value(linetype), record.value(plotStyle);
        record.value(isVisible), record.value(color), record.value(lineWeight), record.value(linetypeScale);
    }

    // This hides the function of the base and isn't virtual. It has to be called through a
    // PlainStyle, otherwise the two user names stay empty.
    void fill() {
        PlainNode::fill();
        createdBy = modifiedBy = u"somebody";
    }

    std::uint32_t usesDefault = 1;
    OxDbSoftPointerId defaultChild;
    CString createdBy, modifiedBy;
    std::uint64_t created = 1, modified = 1;
    std::int32_t componentKey = 1, color = 256, lineWeight = -1;
    OxDbHardPointerId componentLayer, linetype, plotStyle;
    bool isVisible = true;
    double linetypeScale = 1;
};

// Within this function, PlainNode is the template parameter and hides the struct of that name. For
// styles it means PlainStyle.
template <class Node, class PlainNode>
void measureFiles(const char* name) {
    // The names that main passes mention this number, so both have to change together.
    constexpr int count = 5'000;
    OxDbDatabase drawing;
    drawing.disableUndoRecording(true);
    const OxDbObjectId root = VyreDbTreeNode::getRootNode(&drawing, true);
    for (int i = 0; i < count; ++i) {
        const SmartObject<Node> node(addNode<Node>(root, i), OxDb::kForWrite);
        // For plain tree nodes the compiler discards this branch, so they don't need to have
        // addComponentA.
        if constexpr (std::is_same_v<Node, VyreDbStyle>) node->addComponentA(1, 0);
        // These are the same values that PlainNode holds: unit 2, precision 3, scale 500, and the
        // same description and layer. Both files thus carry comparable content.
        node->setString(kGeneralDescription, u"Of a command");
        node->setInt(kDistanceSettings | VyreFormatPart::Unit, 2);
        node->setInt(kDistanceSettings | VyreFormatPart::Precision, 3);
        node->setDouble(kGeneralDouble, 500);
        node->setString(kGeneralLayerName, u"C-ROAD");
    }
    const char16_t* const path = u"C:\\settings.dwg";
    const CString plainPath = u"C:\\settings.bin";
    bench::keep(drawing.saveAs(path));

    // The plain file is prepared here, outside the timing, like the drawing above. Only opening
    // and reading are measured.
    const auto written = bench::makePlain<PlainNode>(count);
    for (const auto& each : written) each->fill();
    bench::writePlain(written, plainPath, drawing);
    bench::pair(
        name, 50,
        [&] {
            // Each pass reads into a new database, so its creation and destruction are part of the
            // time.
            OxDbDatabase read(false);
            bench::keep(read.readDwgFile(path));
        },
        [&] { bench::readPlain<PlainNode>(count, plainPath, drawing); }, bench::Clock::Wall);
}

// Measures changes of the tree. Undo is on, as it is when users work.
void measureGrowth() {
    // Each child gets its own undo mark, as if the user had added them one by one.
    const auto addChildren = [](int count) {
        OxDbDatabase drawing;
        const OxDbObjectId root = VyreDbTreeNode::getRootNode(&drawing, true);
        for (int i = 0; i < count; ++i) addNode(root, i), undoMark(&drawing);
    };
    // Both sides add 10,000 nodes. If the time of adding a node doesn't depend on the number of
    // its siblings, the ratio is near 1. If it grew in proportion to them, the ratio would
    // approach 10,000² / (10 * 1,000²) = 10.
    bench::pair(
        "add 10,000 child nodes / ten times 1,000", 5, [&] { addChildren(10'000); },
        [&] {
            for (int i = 0; i < 10; ++i) addChildren(1'000);
        });

    struct Children {
        explicit Children(int count) : root(VyreDbTreeNode::getRootNode(&drawing, true)) {
            for (int i = 0; i < count; ++i) addNode(root, i);
            // This mark separates the building of the tree from the measured steps, so undoing the
            // removal stops before the children themselves.
            undoMark(&drawing);
            // The keys are collected once in advance, because the removal empties the list in the
            // node.
            SmartObject<VyreDbTreeNode>(root)->getChildKeys(keys, false, {});
        }
        // The drawing has to be declared before root. Members are initialized in the order of
        // their declaration, and root is taken from the drawing.
        OxDbDatabase drawing;
        const OxDbObjectId root;
        KivULongList keys;
    };
    bench::growth<Children>({{"erase and restore 100,000 child nodes",
                              [](Children& children) {
                                  // The ids are looked up before anything is erased, and both
                                  // passes below use them.
                                  std::vector<OxDbObjectId> ids;
                                  for (const std::uint32_t key : children.keys)
                                      ids.push_back(findChildByKey(children.root, key));
                                  // The first pass erases the nodes and the second restores them.
                                  // The last argument of SmartObject lets the second pass open
                                  // nodes that are erased. Afterwards all children are present
                                  // again for the removal.
                                  for (const bool erasing : {true, false})
                                      for (const OxDbObjectId id : ids)
                                          SmartObject<OxDbObject>(id, OxDb::kForWrite, true)->erase(erasing);
                                  undoMark(&children.drawing);
                              }},
                             {"remove 100,000 child nodes",
                              [](Children& children) {
                                  // All removals lie before a single mark, so one call of undo
                                  // brings every child back.
                                  for (const std::uint32_t key : children.keys) removeChildByKey(children.root, key);
                                  undoMark(&children.drawing);
                              }},
                             {"undo the removal", [](Children& children) { undo(&children.drawing); }}});

    // Define attributes of a class. Names stay registered as atoms until the program ends, so each drawing uses new
    // ones.
    int defined = 0;
    // Creates a drawing and its class node anew for each call, so the number of attributes in the
    // class starts afresh, while the counter for the names goes on.
    const auto define = [&](int count) {
        OxDbDatabase drawing;
        const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(&drawing, VyreDbEntity::desc(), true),
                                                OxDb::kForWrite);
        const VyreAttributeTypeInfoString info;
        for (int i = 0; i < count; ++i) {
            CString name;
            name.Format(u"Remark %d", ++defined);
            bench::keep(node->createUserDefinedAttribute(VyreAtom(VyreAttribute::kSTRING), name, {}, &info));
        }
    };
    // Ten times as many attributes may take at most 12 times as long. If each definition examined
    // all earlier ones, the factor would tend towards 100.
    bench::pair(
        "define 3,000 user attributes of a class / 300 (at most 12)", 3, [&] { define(3'000); }, [&] { define(300); });

    OxDbDatabase drawing;
    const OxDbObjectId root = VyreDbTreeNode::getRootNode(&drawing, true);
    std::vector<OxDbObjectId> nodes;
    for (int i = 0; i < 20'000; ++i) nodes.push_back(addNode(root, i));
    // Adds the watchers, changes the watched value once and removes them again, so the next call
    // starts without any. The watched node is itself the first watcher, since both use nodes[0].
    const auto watch = [&](int count) {
        const SmartObject<VyreDbTreeNode> node(nodes[0], OxDb::kForWrite);
        for (int i = 0; i < count; ++i) node->addWatcher(kGeneralDouble, nodes[i]);
        // Adding 1 makes the value differ from the previous one in each pass, so there is a real
        // change to report.
        node->setDouble(kGeneralDouble, node->getDouble(kGeneralDouble) + 1);
        for (int i = 0; i < count; ++i) node->removeWatcher(kGeneralDouble, nodes[i]);
    };
    // Both sides notify 20,000 watchers in total, so the ratio stays near 1 if the time for each
    // watcher doesn't depend on their number.
    bench::pair(
        "notify 20,000 watchers of a change / ten times 2,000", 20, [&] { watch(20'000); },
        [&] {
            for (int i = 0; i < 10; ++i) watch(2'000);
        });
}

// The reference for reading a setting: opens one node and looks only there.
bool readAt(OxDbObjectId id, VyreAttribute& value) {
    // The result is false if the node can't be opened, has no attributes of its own or lacks this
    // one. Callers can therefore chain the calls from the leaf up to the root.
    const SmartObject<VyreDbSettingsNode> node(id);
    return node && node->ownAttributes() && node->ownAttributes()->getAttribute(value);
}

void measureReading() {
    constexpr int times = 1000;
    constexpr std::uint32_t precision = kDistanceSettings | VyreFormatPart::Precision;
    using Node = VyreDbSettingsNode;
    OxDbDatabase drawing;
    const OxDbObjectId root = Node::getRootSettingsNode(&drawing, true);
    // Creating the leaf also creates the level Roads above it, which the next line only looks up.
    // Neither gets a value of its own here, so a search from the leaf has to climb.
    const OxDbObjectId leaf = Node::findSettingsNodeByPath(&drawing, u"Roads\\Signs", Node::PathMode::Create);
    const OxDbObjectId middle = Node::findSettingsNodeByPath(&drawing, u"Roads");
    bench::pair(
        "read a root setting by id / from its opened node", 1000,
        [&] {
            for (int i = 0; i < times; ++i) bench::keep(getObjectAttributeInt(root, precision));
        },
        [&] {
            for (int i = 0; i < times; ++i) {
                // The value is made anew in each pass, because reading writes its result into it.
                VyreAttribute value(precision);
                bench::keep(readAt(root, value));
            }
        });
    bench::pair(
        "read a value inherited through three levels / by hand", 1000,
        [&] {
            for (int i = 0; i < times; ++i) bench::keep(getObjectAttributeInt(leaf, precision));
        },
        [&] {
            for (int i = 0; i < times; ++i) {
                VyreAttribute value(precision);
                // The chain stops at the first node that has the value, the same order in which a
                // setting is inherited: leaf, middle, root.
                bench::keep(readAt(leaf, value) || readAt(middle, value) || readAt(root, value));
            }
        });
}

struct StyledDrawing {
    // Undo recording is off, so building up to 100,000 styles leaves no records behind that a
    // later step would carry along.
    explicit StyledDrawing(int count) {
        drawing.disableUndoRecording(true);
        const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(&drawing, true);
        for (int i = 0; i < count; ++i) ids.append(addNode<VyreDbStyle>(styles, i));
    }

    OxDbDatabase drawing;
    OxArray<OxDbObjectId> ids;
};

// A list of styles to choose from. The palette copies it for each object whose style it shows.
struct Choices : VyreEnumListStyleIdToStringDynamic {
    // The list is read from the drawing once, on construction. clone then copies the finished
    // object and doesn't go back to the drawing.
    explicit Choices(StyledDrawing& styles) { bench::keep(getValues(&styles.drawing)); }
    std::unique_ptr<VyreEnumMap> clone() const override { return std::make_unique<Choices>(*this); }
    // Names the node whose children form the list. It need not be created here, because
    // StyledDrawing has already done so.
    void getCollectionId(OxDbObjectId& id, OxDbDatabase* drawing) const override {
        id = VyreDbTreeNode::getStyleRootNode(drawing, false);
    }
};

void measureCopies() {
    StyledDrawing few(1'000), many(10'000);
    const auto copyChoices = [](const Choices& choices) {
        for (int i = 0; i < 1'000; ++i) bench::keep(choices.clone());
    };
    const Choices ofFew(few), ofMany(many);
    // Both sides make 1,000 copies, and only the length of the list differs. A copy that
    // duplicated each entry would take nearly ten times as long for the longer list, so the limit
    // of 2 demands that copying hardly depends on the length.
    bench::pair(
        "copy a list of 10,000 styles to choose from / 1,000 (at most 2)", 10, [&] { copyChoices(ofMany); },
        [&] { copyChoices(ofFew); });
    const auto copy = [](const StyledDrawing& styles) {
        // Each pass exports into an empty drawing, so no style meets one of the same name from an
        // earlier pass.
        OxDbDatabase target;
        bench::keep(VyreDbStyle::exportToDatabase(styles.ids, &target));
    };
    bench::pair(
        "copy 10,000 styles into another drawing / 1,000 (at most 12)", 5, [&] { copy(many); }, [&] { copy(few); });

    // Half-way, erase the first node, so that its number becomes free again.
    const auto addNumbered = [](int count) {
        OxDbDatabase drawing;
        const OxDbObjectId root = VyreDbTreeNode::getRootNode(&drawing, true);
        const VyreAtom name = VyreAtom::findOrCreate(u"Style", VyreAttribute::kATOM);
        OxDbObjectId first;
        for (int i = 0; i < count; ++i) {
            // The key starts as the plain name each time, and getUniqueChildKey replaces it with
            // one that no child of the node uses.
            VyreAtom key = name;
            const SmartObject<VyreDbTreeNode> node(root, OxDb::kForWrite);
            node->getUniqueChildKey(key);
            // With 10,000 nodes this happens in pass 5,000. The key of that pass has already been
            // chosen, so the freed name can be given out from the next pass on.
            if (i == count / 2) {
                SmartObject<VyreDbTreeNode>(first, OxDb::kForWrite)->erase();
                node->removeChildByKey(name);
            }
            const OxDbObjectId id = node->addNewChild(std::make_unique<VyreDbTreeNode>(key));
            // Remembers the node of pass 0, which is the one erased half-way.
            if (!i) first = id;
        }
    };
    bench::pair(
        "add 10,000 child nodes with unique keys / ten times 1,000", 5, [&] { addNumbered(10'000); },
        [&] {
            for (int i = 0; i < 10; ++i) addNumbered(1'000);
        });
}

void measurePurge() {
    // The start value is larger than any real time, so the first round replaces it. The smallest
    // of three rounds is the one least disturbed by other activity.
    double purge = 1e300, erase = 1e300;
    for (int round = 0; round < 3; ++round) {
        // Both operations use up their nodes, so each round needs two new drawings. Building them
        // lies outside the timed parts.
        StyledDrawing purged(100'000), erased(100'000);
        purge = std::min(purge, bench::seconds([&] { bench::keep(purgeNamedObjects(&purged.drawing, false)); }));
        erase = std::min(erase, bench::seconds([&] {
                             for (const OxDbObjectId id : erased.ids)
                                 SmartObject<OxDbObject>(id, OxDb::kForWrite)->erase();
                         }));
    }
    bench::print("purge 100,000 owned objects / erase them", purge, erase);
}

}  // namespace

// Stands outside the unnamed namespace, because code in other translation units has to be able to
// link to it.
void* moduleInstanceHandle = nullptr;

int main() {
    HostSession host;
    // A result other than zero means that the module couldn't be loaded. The program then ends
    // before any measurement creates a node.
    if (host.loadModule(fromMachinePath(builtFile("VyrevBase.mox")))) return 1;
    measureReading();
    measureFiles<VyreDbTreeNode, PlainNode>("open a drawing with 5,000 nodes / plain structs");
    measureFiles<VyreDbStyle, PlainStyle>("open a drawing with 5,000 styles / plain structs");
    measureGrowth();
    measureCopies();
    measurePurge();
}
