/*
 * Drives one drawing through a sequence of changes, from settings and signs to copies, references,
 * undo, saving and purging. The constructor creates the drawing and a separate source file, whose
 * sign is later shown as a reference. The steps share the ids of a line and three signs, so the
 * steps that create these have to run before those that open, clone or change them. Many of the
 * library calls report success as zero, which is why their results are negated, and the && chains
 * stop at the first failure.
 */
#include "Story.h"

#include "Utils/TransactionHelpers.h"
#include "WidthFollower.h"
#include "attributes/GeneralAttributes.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbIdMapping.h"
#include "database/OxDbLine.h"
#include "database/OxDbSymbolTable.h"
#include "database/OxTransactionManager.h"
#include "editor/OxEdGripSession.h"
#include "editor/PropertyPalette.h"
#include "frame/VyreDataPurger.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreCommandEndedCallbackMgr.h"
#include "framework/KivAnchor.h"
#include "framework/KivObjectLists.h"
#include "machine/Files.h"
#include "projects/VyreDataShortcuts.h"
#include "properties/VyrePropertySetDefSpec.h"
#include "references/GlobalCaches.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/styles/VyreDbStyle.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbSettingsNode.h"
#include "support/DrawingTest.h"
#include "typeinfo/TextTypeInfos.h"
#include "units/KivVarsScope.h"

namespace {

// The constructor writes this file, and showReference, synchronize and attachAndBind depend on it.
constexpr char16_t sourceFile[] = u"C:\\Story\\source.dwg";

template <class T>
SmartObject<T> write(OxDbObjectId id) {
    // Used as a temporary, the pointer is destroyed at the end of the statement, so the next
    // statement can open the same object again.
    return SmartObject<T>(id, OxDb::kForWrite);
}

// Returns a null id if the object can't be added. Only after a success is keep called; until then,
// the local owner remains responsible for the new object.
template <class T, class... Arguments>
OxDbObjectId addTo(OxDbDatabase* drawing, Arguments&&... arguments) {
    NewObject made(std::make_unique<T>(std::forward<Arguments>(arguments)...));
    OxDbObjectId id;
    if (transAddToModelSpace(id, made.get(), drawing)) return {};
    made.keep();
    return id;
}

OxArray<OxDbObjectId> arrayOf(std::initializer_list<OxDbObjectId> ids) {
    OxArray<OxDbObjectId> array;
    for (const OxDbObjectId id : ids) array.append(id);
    return array;
}

}  // namespace

// The order matters: addSigns supplies the ids for many later steps, showReference comes before
// synchronize and the copies, and save comes before the two steps that open plan.dwg. The changes
// wrapped in withUndoAndRedo have the same signature as the plain steps, so a caller can take them
// all alike.
const std::vector<Story::Step> Story::steps = {
    {"settings", &Story::askForSettings, false},
    {"signs", &Story::addSigns},
    {"users' attributes", &Story::defineAttributes},
    {"styles", &Story::makeStyles},
    {"anchor", &Story::anchorSign},
    {"action", &Story::followWidth},
    {"property sets", &Story::writePropertySets},
    {"palette", &Story::editInPalette},
    {"grip", &Story::dragGrip},
    {"reference", &Story::showReference},
    {"synchronise", &Story::synchronize, false},
    {"copy", &Story::copy},
    {"copy there and back", &Story::takeThereAndBack},
    {"insert", &Story::insertBlock},
    {"attach and bind", &Story::attachAndBind},
    {"undo and redo", &Story::withUndoAndRedo<&Story::changeValues>},
    {"swapped ids", &Story::withUndoAndRedo<&Story::tradePlaces>},
    {"folders", &Story::withUndoAndRedo<&Story::arrangeFolders>},
    {"replaced layer", &Story::withUndoAndRedo<&Story::replaceLayer>},
    {"command end", &Story::withUndoAndRedo<&Story::endCommand>},
    {"abort", &Story::abort},
    {"save", &Story::save, false},
    {"read", &Story::read, false},
    {"documents", &Story::openDocuments},
    {"purge", &Story::purge},
};

Story::Story() : drawing(host().newDocument()) {
    createFolderTree(u"C:\\Story");
    OxDbDatabase source(true, true);
    // The handle is kept instead of the id, because source is destroyed at the end of this
    // constructor, while the sign lives on in the file. Stop is the text that synchronize expects
    // to find later.
    published = addTo<VyreDbRoadSign>(&source, u"Stop", RoadSignKind::Warning, OxGePoint3d()).handle();
    EXPECT_EQ(source.saveAs(sourceFile), Quarn::eOk);
}

Story::~Story() {
    // The drawing must still be open here. StoryTest closes it in tryStep too, but in processes
    // that end with std::_Exit and so don't run this destructor.
    host().closeDocument(drawing);
}

bool Story::askForSettings() {
    using Node = VyreDbSettingsNode;
    // The calls for nodes create what is missing, so a repetition finds what an earlier run has
    // made.
    return !Node::getRootSettingsNode(drawing, true).isNull() &&
           !Node::findSettingsNodeByPath(drawing, u"North\\Hill", Node::PathMode::Create).isNull() &&
           !KivVarsScope(drawing, OxDb::kForRead).status() &&
           !VyreDbClassFolderNode::getClassFolderNode(drawing, VyreDbRoadSign::desc(), true).isNull();
}

// Running this again adds further objects and directs the ids to them, while the earlier ones stay
// in the drawing.
bool Story::addSigns() {
    road = addTo<OxDbLine>(drawing, OxGePoint3d(0, 0, 0), OxGePoint3d(100, 0, 0));
    sign = addTo<VyreDbRoadSign>(drawing, u"Bridge", RoadSignKind::Information, OxGePoint3d(20, 3, 0));
    other = addTo<VyreDbRoadSign>(drawing, u"Ferry", RoadSignKind::Warning, OxGePoint3d(40, 3, 0));
    const auto opened = write<VyreDbRoadSign>(sign);
    opened->setDescription(u"At the old bridge");
    opened->setName(VyreAtom::findOrCreate(u"Bridge", VyreAttribute::kATOM));
    opened->setDouble(kBoardHeight, 0.75);
    // 0.75 has an exact binary representation, so it can be compared without a tolerance.
    return opened->getDouble(kBoardHeight) == 0.75 && !road.isNull() && !other.isNull();
}

bool Story::defineAttributes() {
    const auto node = write<VyreDbClassNode>(VyreDbClassNode::getClassNode(drawing, VyreDbRoadSign::desc(), true));
    const VyreAttributeTypeInfoString info;
    const std::uint32_t owner = node->createUserDefinedAttribute(VyreAtom(VyreAttribute::kSTRING), u"Owner", {}, &info);
    if (!owner) return false;
    // The present parent of the new definition is looked up, because the move needs both the old
    // and the new place.
    const auto from = write<VyreDbTreeNode>(getTreeParentId(node->findDefinition(owner)));
    const auto to =
        write<VyreDbTreeNode>(node->getClassification(VyreAtom::findOrCreate(u"People", VyreAttribute::kATOM)));
    if (!from || !to || !node->moveUserDefinedAttribute(owner, &*from, &*to, &*node)) return false;
    node->setString(owner, u"City");
    write<VyreDbRoadSign>(sign)->setString(owner, u"State");
    // The class node holds City and the sign holds State, so this succeeds only if the sign's own
    // value takes precedence.
    return SmartObject<VyreDbRoadSign>(sign)->getString(owner) == u"State";
}

bool Story::makeStyles() {
    const VyreAtom key = VyreAtom::findOrCreate(u"Wooden", VyreAttribute::kATOM);
    const OxDbObjectId styles = VyreDbTreeNode::getStyleRootNode(drawing, true);
    OxDbObjectId id = findChildByKey(styles, key);
    // Adds a style only if no child has this key. A repetition continues with the style of the
    // earlier run.
    if (id.isNull()) id = VyreDbTreeNode::addNewChildById(styles, std::make_unique<VyreDbStyle>(key));
    if (id.isNull()) return false;
    const auto style = write<VyreDbStyle>(id);
    style->addComponentA(2, VyreDbStyle::kPlanView);
    style->getComponentA(2, VyreDbStyle::kPlanView)->color = 3;
    style->setDouble(kGeneralDouble, 2);
    write<VyreDbRoadSign>(sign)->setObjectId(kGeneralObjectHardPointerId, id);
    return !style->copyAsSibling(key, false).isNull();
}

bool Story::anchorSign() {
    auto anchor = std::make_unique<KivObjectAnchor>();
    anchor->addReference(road, 0);
    if (write<VyreDbRoadSign>(sign)->attachAnchor(anchor.get())) return false;
    // Attaching has succeeded, so the anchor must no longer be deleted here. After a failure, the
    // unique_ptr still deletes it.
    anchor.release();
    const auto line = write<OxDbLine>(road);
    // Moves the line that the sign is anchored to. The shift is relative, so each repetition moves
    // it by another 1 along x.
    return !line->transformBy(OxGeMatrix3d().setToTranslation({1, 0, 0}));
}

// The sign's width follows the text of the other one, so that text is changed once they are
// connected. The temporary pointer is gone before the network is evaluated, and the status of the
// evaluation decides the result.
bool Story::followWidth() {
    if (!WidthFollower::follow(sign, other)) return false;
    write<VyreDbRoadSign>(other)->setString(kSignText, u"A longer text");
    return !VyreDbAssocManager::evaluateTopLevelNetwork({}, drawing, nullptr, {});
}

bool Story::writePropertySets() {
    VyrePropertySetDefSpec signs{.name = u"Signs", .formatObject = other};
    signs.addAppliesTo(VyreDbRoadSign::desc());
    signs.addTextProperty(u"Maker", u"Alder");
    signs.addDistanceProperty(u"Height", 0.5);
    signs.writePropertySet(sign);
    // One text and one distance property make the two names.
    return GetPropertyNames(sign, u"Signs").size() == 2;
}

bool Story::editInPalette() {
    PropertyPalette palette;
    palette.select(std::vector{sign, other});
    const PropertyPalette::Row* const row = palette.row(u"Sign Text");
    // The row belongs to a selection of two signs. If it doesn't exist, the null pointer ends the
    // step before the edit.
    return row && palette.edit(*row, u"Tunnel") == S_OK;
}

bool Story::dragGrip() {
    OxGiRecorder sink;
    OxEdGripSession session(sink);
    // An object without grips ends the step here, because the calls below refer to grip 0.
    if (session.open(other) || !session.count()) return false;
    session.hover(0);
    session.pick(0);
    session.moveTo({7, 3, 0});
    session.type(2);
    return !session.drop();
}

// Adds a sign that refers to the one in the source file, identified by the path and the handle
// from the constructor. It starts with a question mark as its text, so synchronize can tell
// whether the text of the source has arrived.
bool Story::showReference() {
    VyreDataShortcutKey key;
    key.shortcutFile = CString(sourceFile) + u":";
    key.objectType = u"VyreDbRoadSign";
    key.handle = published;
    key.sourceDrawing = sourceFile;
    NewObject made(std::make_unique<VyreDbRoadSign>(u"?", RoadSignKind::Information, OxGePoint3d(5, 0, 0)));
    made->setDataReferenceFlags(true, false, false);
    // This also fills shown, on which synchronize and the copying steps depend.
    if (transAddToModelSpace(shown, made.get(), drawing)) return false;
    made->setDataShortcutKey(key, false);
    return !made.keep();
}

bool Story::synchronize() {
    // The cached source is released first, so that the synchronization doesn't rely on a database
    // loaded earlier.
    VyreDwgCacheReader::getInstance().releaseDatabase(sourceFile);
    VyreDataShortcuts::synchronizeReferences(drawing);
    return SmartObject<VyreDbRoadSign>(shown)->getString(kSignText) == u"Stop";
}

bool Story::copy() {
    OxDbIdMapping map;
    // One call with one map clones all four objects, so that connections between them, such as a
    // sign following the other, can lead to the copies.
    return !drawing->deepCloneObjects(arrayOf({road, sign, other, shown}), drawing->modelSpaceId(), map);
}

bool Story::takeThereAndBack() {
    // This database has to live until the end of the method, as the insertion reads from it.
    OxDbDatabase there(true, true);
    OxDbIdMapping map;
    return !drawing->wblockCloneObjects(arrayOf({road, sign, other, shown}), there.modelSpaceId(), map,
                                        OxDb::kReplacePresent) &&
           !drawing->insert(OxGeMatrix3d().setToTranslation({1, 0, 0}), &there);
}

bool Story::insertBlock() {
    OxDbDatabase* made = nullptr;
    if (drawing->wblock(made)) return false;
    // The new database belongs to this method, also after the insertion. From here on, it is
    // deleted on every path.
    const std::unique_ptr<OxDbDatabase> whole(made);
    CString name;
    // The counter is shared with attachAndBind and changeValues and never goes back, so a repeated
    // step gets a new name. In a single pass through the steps, this is Block 1, then comes Site
    // 2, and changeValues writes 3 and 4.
    name.Format(u"Block %d", ++names);
    OxDbObjectId block;
    return !drawing->insert(block, name, made);
}

bool Story::attachAndBind() {
    CString name;
    name.Format(u"Site %d", ++names);
    OxDbObjectId block;
    // Binding needs the block id that attaching returns, so it is skipped if attaching fails.
    return !drawing->attachXref(sourceFile, name, block) && !drawing->bindXref(block);
}

bool Story::changeValues() {
    const auto opened = write<VyreDbRoadSign>(sign);
    opened->setString(kSignText, u"A longer text than before");
    opened->transformBy(OxGeMatrix3d().setToTranslation({1, 2, 3}));
    for (const char16_t* const application : {u"Surveying", u"Lighting"}) {
        ResbufChain groups;
        // Group 1001 names the application, and 1070 holds a 16-bit integer. The counter gives
        // every run different values, so a repetition changes the data again.
        groups.add(1001, application).add(1070, ++names);
        if (opened->setXData(groups.get())) return false;
    }
    // 5 is the length of the text without its terminating zero. The data of Surveying is read
    // after that of Lighting has been written, so it must have survived this.
    return !opened->setBinaryData(u"Photo", "photo", 5) && ResbufChain(opened->xData(u"Surveying"));
}

bool Story::tradePlaces() {
    // The members keep their ids, but afterwards each id leads to the object that the other one
    // had.
    return !write<VyreDbRoadSign>(sign)->swapIdWith(other, true, true);
}

// Builds Hill within Hill, puts the sign into the inner folder and removes the outer one. The
// inner folder then has to take its place under the same key. A repetition finds that folder as
// the outer one and creates a new inner one.
bool Story::arrangeFolders() {
    using Folder = VyreDbClassFolderNode;
    const VyreAtom hill = VyreAtom::findOrCreate(u"Hill", VyreAttribute::kATOM);
    const auto top = write<Folder>(Folder::getClassFolderNode(drawing, VyreDbRoadSign::desc(), true));
    if (!top) return false;
    if (!top->hasChildWithKey(hill, false) && !top->createSubFolder(u"Hill")) return false;
    const auto folder = write<Folder>(findChildByKey(top->objectId(), hill));
    if (!folder->hasChildWithKey(hill, false) && !folder->createSubFolder(u"Hill")) return false;
    const OxDbObjectId inner = findChildByKey(folder->objectId(), hill);
    write<VyreDbRoadSign>(sign)->setParentFolderId(inner);
    return top->removeSubFolder(u"Hill", 0) && findChildByKey(top->objectId(), hill) == inner;
}

bool Story::replaceLayer() {
    const auto enter = [](OxDbDatabase& to, std::uint16_t index) {
        OxDbObjectId id;
        // The table is open until the lambda returns, and so no longer during the cloning below.
        const auto table = write<OxDbSymbolTable>(to.layerTableId());
        // Zero means that the layer exists. It is returned with the color it has, so index applies
        // only to a new layer.
        if (!table->getAt(u"Road", id)) return id;
        NewObject layer(std::make_unique<OxDbLayerTableRecord>());
        layer->setName(u"Road");
        OxCmColor color;
        color.setColorIndex(index);
        layer->setColor(color);
        if (table->add(layer.get(), id)) return OxDbObjectId();
        layer.keep();
        return id;
    };
    OxDbDatabase from(true, true);
    OxDbIdMapping map;
    const OxDbObjectId layer = enter(from, 2), present = enter(*drawing, 1);
    // In the first run, the layer changes from color 1 to 2. The color is read through the id from
    // before the cloning, which must still be valid.
    return !layer.isNull() && !present.isNull() &&
           !from.wblockCloneObjects(arrayOf({layer}), drawing->layerTableId(), map, OxDb::kReplacePresent) &&
           SmartObject<OxDbLayerTableRecord>(present)->color().colorIndex() == 2;
}

// The step and its callback write different texts to the same sign. The final check finds the
// callback's text only if the callback has run by the time transaction.end returns.
bool Story::endCommand() {
    struct Renaming : VyreCommandEndedUpdateCallback {
        explicit Renaming(Story& story) : story(story) {}
        bool call(const std::uint64_t&, bool) override {
            write<VyreDbRoadSign>(story.other)->setString(kSignText, u"At the end");
            return false;
        }
        // The callback finds the sign through this reference, so the story has to outlive it.
        Story& story;
    };
    TransactionScope transaction(drawing->transactions());
    write<VyreDbRoadSign>(other)->setString(kSignText, u"Meanwhile");
    VyreBaseServices& services = *getVyreBaseServices();
    services.addUpdateObject(sign, 1);
    auto renaming = std::make_unique<Renaming>(*this);
    // The callback is given away only if the manager accepts it. Otherwise the unique_ptr deletes
    // it.
    if (getCommandEndedCallbackMgr()->addUpdateCallback(drawing, renaming.get())) renaming.release();
    return !transaction.end() && SmartObject<VyreDbRoadSign>(other)->getString(kSignText) == u"At the end";
}

// Erases one sign through a pointer of its own and another through the transaction, adds a line,
// and then leaves without calling end. The result is computed before the scope is destroyed, so it
// tells whether the changes succeeded, not how they were reverted.
bool Story::abort() {
    const TransactionScope transaction(drawing->transactions());
    OxDbObject* object = nullptr;
    if (drawing->transactions().getObject(object, other, OxDb::kForWrite)) return false;
    write<VyreDbRoadSign>(sign)->erase();
    return !object->erase() && !addTo<OxDbLine>(drawing).isNull();
}

bool Story::save() {
    return !host().saveDocumentAs(drawing, folder + u"plan.dwg");
}

bool Story::read() {
    OxDbDatabase again(false);
    // This path is fixed, while save uses folder. A story with a different folder therefore still
    // reads the plan saved with the default one, which must exist by then.
    return !again.readDwgFile(u"C:\\Story\\plan.dwg");
}

bool Story::openDocuments() {
    host().closeDocument(host().newDocument());
    OxDbDatabase* opened = nullptr;
    // Needs the same saved plan. After a failure, there is no opened document to close.
    if (host().openDocument(u"C:\\Story\\plan.dwg", opened)) return false;
    host().closeDocument(opened);
    return true;
}

bool Story::purge() {
    return !VyreDataPurger().purgeDrawing(drawing, 0, false);
}
