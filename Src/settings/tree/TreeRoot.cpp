/*
 * Keeps one entry for the tree's root in a drawing's named objects dictionary and gives out the
 * ids of the root and of the styles node below it. Looking up the root may also create it, but
 * only after the host's state and the drawing's state have been checked. Storing a new root, by
 * creating or installing one, ends by dropping the ids cached for the drawing, since they may
 * belong to the former root.
 */
#include "Utils/CommandState.h"
#include "Utils/EditorClassIds.h"
#include "Utils/HostEnvironment.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "editor/KivDocument.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "frame/base/VyreUndoDisabler.h"
#include "framework/KivDrawingState.h"
#include "settings/tree/DrawingSettingsData.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "units/VyreUnitConverter.h"

// Finds and creates the root of a drawing's settings tree. The host stores it among the drawing's named objects.

static const char16_t* rootName() {
    // Looking up, creating and installing the root all take the entry's name from here, so they
    // agree on it.
    return VyreAtom(kTreeRootKey).name(true);
}

// Creation can be suppressed only while `isUiModuleNotLoaded()` holds and the host is one of the
// two programs named here, in upper or lower case. There, a document being set up still gets a
// tree, and so do certain commands: "WBLOCK" must match exactly, but "INSERT" may be a part, so
// "-INSERT" is found at 1 and allows creation.
bool isTreeCreationSuppressed() {
    if (!isUiModuleNotLoaded()) return false;
    const CString program = getHostExecutablePath().fileName();
    if (program.CompareNoCase(u"quarn.exe") != 0 && program.CompareNoCase(u"quarnlt.exe") != 0) return false;
    const KivDocumentManager* const documents = KivDocumentManager::instance();
    if (!documents) return true;
    if (documents->isDocumentBeingSetUp()) return false;
    const CString command = getCurrentCommandName();
    return command != u"WBLOCK" && command.Find(u"INSERT") < 0;
}

// Returns whether nodes may be added to the drawing. This isn't allowed while the drawing is being saved.
static bool mayGrow(OxDbDatabase* drawing) {
    VyreBaseServices* const services = getVyreBaseServices();
    const KivDrawingState* const state = KivDrawingState::of(drawing);
    return !(services && services->isSaving(drawing)) && !(state && state->updatesOff);
}

bool mayCreateTreeIn(OxDbDatabase* drawing) {
    return !isTreeCreationSuppressed() && mayGrow(drawing);
}

// `root` is null after the early returns.
Quarn::ErrorStatus createTreeRoot(OxDbDatabase* drawing, OxDbObjectId& root) {
    root.setNull();
    if (!drawing) return Quarn::eNoDatabase;
    const SmartObject<OxDbDictionary> named(drawing->namedObjectsDictionaryId(), OxDb::kForWrite);
    if (!named) return named.status();
    NewObject node(std::make_unique<VyreDbTreeNode>(kTreeRootKey));
    if (const auto status = named->setAt(rootName(), node.get(), root)) return status;
    DrawingSettingsData::forget(drawing);
    // `keep()` is reached only once the dictionary has accepted the node.
    return node.keep();
}

OxDbObjectId VyreDbTreeNode::getRootNode(OxDbDatabase* drawing, bool create) {
    OxDbObjectId root;
    if (!drawing) return root;
    const SmartObject<OxDbDictionary> named(drawing->namedObjectsDictionaryId());
    if (!named) return root;
    // A look-up may create the tree. That isn't a change made by the user, so it must not become an undo step.
    const VyreUndoDisabler undisturbed(drawing);
    // A status other than zero means that no entry was found.
    if (named->getAt(rootName(), root)) {
        if (create && mayCreateTreeIn(drawing)) createTreeRoot(drawing, root);
        return root;
    }
    const SmartObject<VyreDbTreeNode> node(root);
    if (node.status() == Quarn::eNotAllowedForThisProxy) {
        VyreDatabaseDataVyreBase::setHasNewerObjects(drawing);
    } else if (create && node && node->key_ != kTreeRootKey) {
        SmartObject<VyreDbTreeNode>(root, OxDb::kForWrite)->setOwnKey(kTreeRootKey);
    }
    return root;
}

OxDbObjectId VyreDbTreeNode::installRoot(OxDbDatabase* drawing, VyreDbTreeNode* node) {
    OxDbObjectId id;
    if (!drawing || !node) return id;
    const SmartObject<OxDbDictionary> named(drawing->namedObjectsDictionaryId(), OxDb::kForWrite);
    if (!named) return id;
    node->setOwnerId({});
    // A failed `setAt` gives the caller a null id.
    if (named->setAt(rootName(), node, id)) id.setNull();
    DrawingSettingsData::forget(drawing);
    return id;
}

OxDbObjectId VyreDbTreeNode::getStyleRootNode(OxDbDatabase* drawing, bool create) {
    // An existing root can get its styles node even while tree creation is suppressed, because
    // only `mayGrow` is checked here.
    create = create && mayGrow(drawing);
    const OxDbObjectId root = getRootNode(drawing, create);
    const OxDbObjectId styles = ::findChildByKey(root, kStylesKey);
    if (!styles.isNull() || root.isNull() || !create) return styles;
    const VyreUndoDisabler undisturbed(drawing);
    return addNode(root, std::make_unique<VyreDbTreeNode>(kStylesKey));
}

// --- cached ids ---

DrawingSettingsData* DrawingSettingsData::of(OxDbDatabase* drawing) {
    auto* const data = VyreDatabaseDataVyreBase::of(drawing);
    return data ? &data->parts.get<DrawingSettingsData>() : nullptr;
}

void DrawingSettingsData::forget(OxDbDatabase* drawing) {
    if (DrawingSettingsData* const data = of(drawing)) data->root.setNull(), data->classNodes.clear();
    // Runs even if the drawing has no data.
    forgetDrawingUnits(drawing);
}
