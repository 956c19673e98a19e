/*
 * Resolves paths of settings to nodes, starting at a given node or at the drawing's root settings
 * node. The root's id is cached in the drawing's settings data, and is looked up again when the
 * cached node is erased. A path is split into atoms, which are then followed from child to child;
 * the mode decides what happens when a child is missing. Nodes are created with undo recording
 * disabled.
 */
#include "database/OxDbDatabase.h"
#include "editor/OxAxDocLock.h"
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreUndoDisabler.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/VyreFilename.h"
#include "settings/tree/DrawingSettingsData.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbRootSettingsNode.h"
#include "settings/tree/VyreSettingsNodeInitializer.h"

// Finding and creating settings nodes.

using Node = VyreDbSettingsNode;

OxDbObjectId Node::getRootSettingsNode(OxDbDatabase* drawing, bool create) {
    DrawingSettingsData* const data = DrawingSettingsData::of(drawing);
    if (!data) return {};
    if (data->root.isValid() && !data->root.isEffectivelyErased()) return data->root;
    // This also caches a null id if there is no root yet. That does no harm, because the test
    // above rejects it and the next call searches again.
    data->root = ::findChildByKey(getRootNode(drawing, false), kRootSettingsKey);
    if (!data->root.isNull() || !create || !mayCreateTreeIn(drawing)) return data->root;

    const VyreUndoDisabler undisturbed(drawing);
    const OxDbObjectId tree = getRootNode(drawing, true);
    if (tree.isNull()) return {};
    const OxDbObjectId made = addNode(tree, std::make_unique<VyreDbRootSettingsNode>(kRootSettingsKey));
    return data->root = made;
}

OxDbObjectId Node::getRootSettingsNodeOrWorking(OxDbDatabase* drawing, bool create) {
    OxDbDatabase* const working = oxdbWorkingDatabase();
    VyreBaseServices* const services = getVyreBaseServices();
    if (create && drawing != working && services && services->isSaving(drawing)) {
        const OxDbObjectId own = getRootSettingsNode(drawing, false);
        // While a drawing other than the working one is being saved, an existing root is preferred
        // to a new one: first its own, then the working drawing's. If neither exists, the call
        // below may still create one.
        if (const OxDbObjectId id = own.isNull() ? getRootSettingsNode(working, false) : own; id.isValid()) return id;
    }
    return getRootSettingsNode(drawing, create);
}

Quarn::ErrorStatus Node::splitSettingsPath(const CString& path, std::vector<VyreAtom>& atoms) {
    const std::vector<CString> names = VyreFilename(path).split();
    // The atoms are appended, so the caller must pass an empty vector to get this path alone.
    for (const CString& name : names) atoms.push_back(VyreAtom::findOrCreate(name, {}));
    return names.empty() ? Quarn::eUnknownFailure : Quarn::eOk;
}

OxDbObjectId Node::findSettingsNodeByPath(OxDbDatabase* drawing, const CString& path, PathMode mode,
                                          OxDbObjectId start) {
    std::vector<VyreAtom> atoms;
    if (splitSettingsPath(path, atoms)) return {};
    return findSettingsNodeByAtoms(drawing, atoms, mode, start);
}

namespace {

// A node that sets its default values while it is being added to the tree. If this fails, the node isn't added.
class NewNode : public Node {
public:
    using Node::Node;
    void afterAddNew() override { VyreSettingsNodeInitializer::runFor(this); }
};

}  // namespace

// Creates a settings node. This can happen when the user merely selects an object. No command has locked the document
// in this case, so lock it here. Selecting an object must not add an undo step.
static OxDbObjectId makeNode(OxDbObjectId parent, VyreAtom key) {
    const OxAxDocLock lock(parent.database());
    // Destroyed in reverse order, so the document is still locked when the undo disabler ends.
    const VyreUndoDisabler undisturbed(parent.database());
    return VyreDbTreeNode::addNode(parent, std::make_unique<NewNode>(key));
}

OxDbObjectId Node::findSettingsNodeByAtoms(OxDbDatabase* drawing, std::span<const VyreAtom> path, PathMode mode,
                                           OxDbObjectId start) {
    constexpr VyreAtom upwards = 80;  // the name ".."
    OxDbObjectId at = start.isNull() ? getRootSettingsNode(drawing, mode == PathMode::Create) : start;
    for (const VyreAtom key : path) {
        if (at.isNull()) return at;
        if (key == upwards) {
            // At the top of the tree, ".." has no effect.
            if (at != getRootNode(drawing, false)) at = getTreeParentId(at);
            continue;
        }
        const OxDbObjectId child = ::findChildByKey(at, key);
        if (child.isNull() && mode == PathMode::Deepest) return at;
        // If the path is A, B, C and only A exists, `Deepest` has returned A above and `Create`
        // makes B and then C. Otherwise `at` becomes null, which ends the search at the next key.
        at = child.isNull() && mode == PathMode::Create ? makeNode(at, key) : child;
    }
    return at;
}
