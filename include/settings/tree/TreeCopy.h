#pragma once

#include <span>
#include <vector>

#include "database/OxDbIdMapping.h"
#include "runtime/ScopedValue.h"
#include "settings/tree/TreeWithProxies.h"
#include "settings/tree/VyreNameConflictRecord.h"

class VyreDbClassNode;

// When objects are copied into another drawing, this class copies the nodes of the settings tree that they need:
// styles, settings and class nodes.
//
// Each copy operation creates one TreeCopy. A node is copied to the same path of keys that it has in the source.
// Parents that the target lacks are copied too. If the target already has a node with this path, that node is kept and
// used instead of the copy, unless the conflict record (VyreNameConflictRecord.h) says otherwise.
//
//     TreeCopy copy(target, map);
//     const OxDbObjectId style = copy.copyToTarget(sourceStyle);
//
// The id map must belong to a copy operation that is still running. Afterwards, it contains the target of each node.
class TreeCopy {
public:
    TreeCopy(OxDbDatabase& target, OxDbIdMapping& map, VyreNameConflictRecord* conflicts = nullptr)
        : target_(target), map_(map), conflicts_(conflicts) {}

    // Copies a node if necessary. Returns the copy, or the node that is used instead of it. Returns the null id if the
    // source isn't part of a tree or the node can't be copied. If `mayAsk` is set, the conflict record decides what to
    // do about an existing node.
    OxDbObjectId copyToTarget(OxDbObjectId source, bool mayAsk = true);
    // Copies the given objects, except erased ones and those that aren't nodes. If the target already has a node, it is
    // always kept, whatever the conflict record says.
    void copyToTarget(std::span<const OxDbObjectId> sources);
    // When the host clones a node, the clone has no entries for the children that its source owns. This adds entries
    // for the children that were cloned too.
    void restoreChildEntries();
    // Copies a class node (VyreDbClassNode) with the attributes defined by users. If the target has a node for this
    // class, only missing attributes and values are added to it.
    void copyClassNode(OxDbObjectId source);
    // Copies the class folder that contains the entity, with the folders above it. Call `copyClassNode` first.
    void copyFolder(OxDbObjectId entity);
    // Copies the nested items of all nodes that were copied. These are nodes elsewhere in the tree that belong to a
    // node and are listed in its attribute kGeneralNestedItems.
    void copyNestedItems();
    // Copies the nodes that copied objects refer to.
    void copyReferencedNodes();
    // Copies the nodes that an entity refers to.
    void copyNodesReferencedBy(OxDbObjectId entity);
    // For nodes whose module isn't loaded and which the target already has: copies everything below them.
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

// Copies those of the objects that are nodes. If an object is already in the id map, it isn't copied again, and its
// target is appended to `targets`.
//
// The conflict record is used only for objects that the source's clone helper lists, or for all objects if there is no
// helper. If it returns `kStop`, the remaining objects aren't copied, and references to them are removed.
void cloneTreeNodesForWblock(const std::vector<OxDbObjectId>& sources, OxDbDatabase& target, OxDbIdMapping& map,
                             VyreNameConflictRecord* conflicts = nullptr, std::vector<OxDbObjectId>* targets = nullptr);
// Copies all nodes that a product entity refers to.
void cloneEntityTreeReferencesForWblock(OxDbObjectId entity, OxDbDatabase& target, OxDbIdMapping& map);

// Sets the conflict record that is used when drawings are inserted, until the end of the scope. If it is null, existing
// nodes are kept.
class TreeCopyConflicts : ScopedValue<VyreNameConflictRecord*> {
public:
    explicit TreeCopyConflicts(VyreNameConflictRecord* record) : ScopedValue(current, record) {}

    static VyreNameConflictRecord* current;
};
