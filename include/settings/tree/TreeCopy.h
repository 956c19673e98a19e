#pragma once

#include <span>
#include <vector>

#include "database/OxDbIdMapping.h"
#include "runtime/ScopedValue.h"
#include "settings/tree/TreeWithProxies.h"
#include "settings/tree/VyreNameConflictRecord.h"

class VyreDbClassNode;

// Copies nodes of the settings tree into another drawing: the styles and settings that copied objects need there.
//
// The copy gets the same path in the target's tree as its source, so missing parents are copied too. If the target
// already has a node with this path, that node is used instead of a copy. A VyreNameConflictRecord can change this.
//
//     TreeCopy copy(target, map);
//     const OxDbObjectId style = copy.copyToTarget(sourceStyle);
//
// Create one TreeCopy for each copy operation of the host. The id map must belong to this operation, which must still
// be running. For each source node, the map then contains the node that is used in the target.
class TreeCopy {
public:
    TreeCopy(OxDbDatabase& target, OxDbIdMapping& map, VyreNameConflictRecord* conflicts = nullptr)
        : target_(target), map_(map), conflicts_(conflicts) {}

    // Returns the node that the target uses for `source`, and copies `source` if necessary. Returns the null id if
    // `source` isn't in a settings tree or can't be copied. If the target already has a node with the same path, this
    // node is used. But if `mayAsk` is set, a VyreNameConflictRecord can decide otherwise.
    OxDbObjectId copyToTarget(OxDbObjectId source, bool mayAsk = true);
    // Copies several nodes. Skips erased nodes and objects that aren't nodes. If the target already has a node with the
    // same path, always keeps that node.
    void copyToTarget(std::span<const OxDbObjectId> sources);
    // Must be called when the host has cloned nodes. The host clones a node and its children separately, so the new
    // node doesn't list its children. This function adds them to the new node.
    void restoreChildEntries();
    // Copies a class node (VyreDbClassNode), which stores the attributes that users have added to a class. If the
    // target already has a node for the class, only adds the attributes and values that this node lacks.
    void copyClassNode(OxDbObjectId source);
    // Copies the folder (VyreDbClassFolderNode) in which users have put the entity, and the folders above it. Call
    // `copyClassNode` first.
    void copyFolder(OxDbObjectId entity);
    // A node can list nodes from other parts of the tree in its attribute kGeneralNestedItems. If a copied node has
    // such a list, this function copies the listed nodes too.
    void copyNestedItems();
    // Copies the settings nodes that other copied objects refer to.
    void copyReferencedNodes();
    // Copies the settings nodes that an object refers to.
    void copyNodesReferencedBy(OxDbObjectId id);
    // Must be called for nodes whose module isn't loaded. If the target already has such a node, the node itself isn't
    // copied. This function then copies everything below it.
    void copyBranchesOfProxies(std::vector<OxDbObjectId> nodes);

    bool isLiveNode(OxDbObjectId source) { return tree_.isLiveNode(source); }

private:
    OxDbObjectId targetOf(OxDbObjectId source) const;
    OxDbObjectId copyWithParents(OxDbObjectId source, bool mayAsk);
    OxDbObjectId copyBelow(OxDbObjectId parent, OxDbObjectId source, bool mayAsk);
    OxDbObjectId copyRootFolder(VyreDbClassNode& classNode, OxDbObjectId source);

    OxDbDatabase& target_;
    OxDbIdMapping& map_;
    VyreNameConflictRecord* const conflicts_;
    TreeWithProxies tree_;
};

// Copies settings nodes into another drawing. Skips objects that aren't nodes, and nodes that have already been copied
// in this operation. The existing copies of these nodes are appended to `targets`.
//
// If the target already has one of the nodes, `conflicts` decides what to do. If the source drawing contains a helper
// object (VyreDbTreeNodeCloneHelper), this applies only to nodes that the helper lists. If the decision is `kStop`, the
// remaining nodes aren't copied, and references to them are removed.
void cloneTreeNodesForWblock(const std::vector<OxDbObjectId>& sources, OxDbDatabase& target, OxDbIdMapping& map,
                             VyreNameConflictRecord* conflicts = nullptr, std::vector<OxDbObjectId>* targets = nullptr);
// Copies all settings nodes that an entity of the product refers to, such as its style.
void cloneEntityTreeReferencesForWblock(OxDbObjectId entity, OxDbDatabase& target, OxDbIdMapping& map);

// Until the end of the scope, `record` is used when a drawing is inserted into another one. If the target already has
// one of the inserted settings nodes, `record` decides what to do. If `record` is null, the target's nodes are kept.
class TreeCopyConflicts : ScopedValue<VyreNameConflictRecord*> {
public:
    explicit TreeCopyConflicts(VyreNameConflictRecord* record) : ScopedValue(current, record) {}

    static VyreNameConflictRecord* current;
};
