#pragma once

#include <span>
#include <vector>

#include "database/OxDbIdMapping.h"
#include "runtime/ScopedValue.h"
#include "settings/tree/VyreNameConflictRecord.h"
#include "settings/tree/WholeTree.h"

class VyreDbClassNode;

// Brings nodes of the settings tree along when objects are copied into another drawing: styles, settings, class nodes.
//
// Each copy makes one of these. A node goes to the place that its keys lead to, and what is missing on the way comes
// with it. A node that the target has already stays as it is there, and the copied objects get that one, unless the
// conflict record says otherwise.
//
//     TreeCopy copy(target, map);
//     const OxDbObjectId style = copy.bring(sourceStyle);
//
// The id map belongs to a copy that is under way; it knows afterwards where each node went.
class TreeCopy {
public:
    TreeCopy(OxDbDatabase& target, OxDbIdMapping& map, VyreNameConflictRecord* conflicts = nullptr)
        : target_(target), map_(map), conflicts_(conflicts) {}

    // The node's counterpart. Null for what hangs in no tree, and where the target can't have one. `mayAsk`: the
    // conflict record about this one.
    OxDbObjectId bring(OxDbObjectId source, bool mayAsk = true);
    // Those that are live nodes. Asks nothing.
    void bring(std::span<const OxDbObjectId> sources);
    // Clones of nodes list what came along of their sources' children.
    void reenterChildren();
    // The node of a class (VyreDbClassNode) with the attributes that users have added. Where the target has one for the
    // class, that one gets what it lacks.
    void bringClassNode(OxDbObjectId source);
    // The entity's folder, under the same names. Its class node has come already.
    void bringFolder(OxDbObjectId entity);
    // What belongs with nodes that came along (GeneralNestedItems).
    void bringNestedItems();
    // The nodes that clones of nodes point to.
    void bringReferences();
    // The nodes that an entity points to.
    void bringReferencesOf(OxDbObjectId entity);
    // What is below those of the nodes whose module is missing, and which the target has already.
    void bringBranchesOfMissing(std::vector<OxDbObjectId> nodes);

    bool isLiveNode(OxDbObjectId source) { return tree_.isLiveNode(source); }

private:
    OxDbObjectId targetOf(OxDbObjectId source) const;
    OxDbObjectId bringOne(OxDbObjectId source, bool mayAsk);
    OxDbObjectId bringBelow(OxDbObjectId parent, OxDbObjectId source, bool mayAsk);
    OxDbObjectId bringTopFolder(VyreDbClassNode& classNode, OxDbObjectId source);

    OxDbDatabase& target_;
    OxDbIdMapping& map_;
    VyreNameConflictRecord* const conflicts_;
    WholeTree tree_;
};

// Brings those of the objects that are nodes. `targets` gets the counterparts of those that were there before. The
// record is asked about the objects that the source's clone helper lists, or about all where there is none; its answer
// `kStop` leaves the others behind, with references to them.
void cloneTreeNodesForWblock(const std::vector<OxDbObjectId>& sources, OxDbDatabase& target, OxDbIdMapping& map,
                             VyreNameConflictRecord* conflicts = nullptr, std::vector<OxDbObjectId>* targets = nullptr);
// All nodes that a product entity points to.
void cloneEntityTreeReferencesForWblock(OxDbObjectId entity, OxDbDatabase& target, OxDbIdMapping& map);

// While the scope lasts, drawings are inserted with that record. Null asks nothing.
class TreeCopyConflicts : ScopedValue<VyreNameConflictRecord*> {
public:
    explicit TreeCopyConflicts(VyreNameConflictRecord* record) : ScopedValue(current, record) {}

    static VyreNameConflictRecord* current;
};
