#include "settings/tree/CopiedBranches.h"

#include <map>

#include "attributes/GeneralAttributes.h"
#include "database/OxDbIdMapping.h"
#include "dbobject/VyreDbEntity.h"  // parcels are entities
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/AttributesById.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/TreeWithProxies.h"
#include "settings/tree/VyreDbTreeNode.h"

// --- parcels ---

static bool isParcelsNode(OxDbObjectId node) {
    return getTreeNodeKey(node) == kParcelsKey && getTreeNodeKey(getTreeParentId(node)) == kTreeRootKey;
}

bool isParcel(OxDbObjectId object) {
    const OxDbObjectId parent = getTreeParentId(object);
    return !parent.isNull() && isParcelsNode(parent);
}

// Changes the name that the object itself stores, but not the name under which its parent lists it. A new copy still
// refers to the parent in the source drawing, and that parent must not be changed.
static void setOwnKey(OxDbObjectId id, VyreAtom key) {
    const SmartObject<OxDbObject> object(id);
    if (!object) return;
    const accessOxDbObjectForWrite writing(object.get());
    if (auto* const entity = VyreDbEntity::cast(object.get()))
        entity->setName(key);
    else if (auto* const node = VyreDbTreeNode::cast(object.get()))
        node->setOwnKey(key);
}

static int attachUnderUniqueKey(VyreDbTreeNode& node, OxDbObjectId object) {
    const VyreAtom key = node.getNumberedChildKey(getTreeNodeKey(object));
    setOwnKey(object, key);
    freeKeyOfErased(node, key);
    return node.addChildEntry(object, false, key, VyreITreeoidObject::Ownership::Referenced);
}

// Returns the parent to which the clone refers now (`source`), and the parent that it will have (`target`). A new clone
// still refers to the parent of the original object, until the host replaces the ids in the clone.
static OxDbIdPair placeOf(OxDbObjectId clone, const OxDbIdMapping& map) {
    const OxDbObjectId parent = getTreeParentId(clone);
    OxDbIdPair place{parent, {}};
    return map.compute(place) ? place : OxDbIdPair{parent, parent, false};
}

void fixCopiedParcelKeys(OxDbIdMapping& map) {
    std::map<OxDbObjectId, std::vector<OxDbObjectId>> clones;
    for (std::size_t i = 0; i < map.size(); ++i) {
        const OxDbIdPair pair = map[i];
        if (!pair.isCloned || !isParcel(pair.source)) continue;
        // Skip a clone whose parent was cloned too: the parent's clone already lists it as a child.
        if (const OxDbIdPair place = placeOf(pair.target, map); !place.isCloned)
            clones[place.target].push_back(pair.target);
    }
    for (const auto& [parent, children] : clones) {
        const SmartObject<VyreDbTreeNode> node(isParcelsNode(parent) ? parent : OxDbObjectId(), OxDb::kForWrite);
        for (const OxDbObjectId child : children)
            if (node && !node->addChildReference(child, false, getTreeNodeKey(child)))
                attachUnderUniqueKey(*node, child);
    }
}

void freeKeysOfFailedCopies(const OxDbIdMapping& map) {
    for (std::size_t i = 0; i < map.size(); ++i) {
        const OxDbObjectId clone = map[i].target;
        if (!map[i].isCloned || !clone.isErased()) continue;
        const VyreAtom key = getTreeNodeKey(clone);
        const OxDbObjectId parent = placeOf(clone, map).target;
        if (findChildByKey(parent, key, true) == clone) removeChildByKey(parent, key);
    }
}

void renameInsertedParcels(const std::vector<OxDbObjectId>& parcels) {
    for (const OxDbObjectId id : parcels) {
        if (id.isErased() || !isParcel(id)) continue;
        const VyreAtom key = getTreeNodeKey(id);
        const bool isListed = findChildByKey(getTreeParentId(id), key) == id;
        // Setting the name fails if the parcel is on a locked layer. In this case, the parcel keeps its name, unless
        // another parcel is already listed under this name.
        if (setObjectAttributeAtom(id, kGeneralName, key) && isListed) continue;
        const SmartObject<VyreDbTreeNode> parent(getTreeParentId(id), OxDb::kForWrite);
        if (!parent) continue;
        if (isListed) parent->removeChildByKey(key);
        attachUnderUniqueKey(*parent, id);
    }
}

// --- bound drawings ---

namespace {

class BranchMerge {
public:
    explicit BranchMerge(OxDbIdMapping& map) : map_(map) {}

    // Merges the tree of the source drawing into the tree of the target drawing. Branches that the target lacks are
    // added as a whole.
    void mergeRoots(OxDbObjectId source, OxDbObjectId present) {
        if (cloneOf(source) == present) return;  // the target had no tree, so it has got the whole tree of the source
        OxDbIdPair classNodes;
        for (const auto& [key, child] : childrenOf(source, present)) {
            const OxDbObjectId there = findChildByKey(present, key);
            if (there.isNull())
                move(source, child, present, key);
            else if (key == kClassNodesKey)
                classNodes = {child, there};
            else
                merge(child, there);
        }
        // Merge the class nodes last, because their attributes may refer to nodes in the other branches.
        if (!classNodes.source.isNull()) mergeClassNodes(classNodes.source, classNodes.target);
        map_.assign({source, present, false, true});
        tree_.writeAddedChildren();
        // A node can also list nodes that belong to another parent. Add these references last, when the counterparts of
        // all nodes in the target drawing are known.
        for (const auto& [from, key, to] : references_) {
            const SmartObject<VyreDbTreeNode> node(from, OxDb::kForWrite);
            if (OxDbIdPair pair{to, {}}; node && map_.compute(pair))
                node->addChildEntry(pair.target, false, key, VyreITreeoidObject::Ownership::Referenced);
        }
    }

private:
    // Returns the children of `source` that the host has cloned: the key and the id of each original child, not of its
    // clone. `present` is the node of the target drawing with which `source` is merged.
    //
    // Children that `source` doesn't own aren't returned, but stored in `references_`. `mergeRoots` adds them to
    // `present` at the end.
    std::vector<std::pair<VyreAtom, OxDbObjectId>> childrenOf(OxDbObjectId source, OxDbObjectId present) {
        std::vector<std::pair<VyreAtom, OxDbObjectId>> children;
        for (const TreeWithProxies::Child& child : TreeWithProxies::childrenOf(source)) {
            if (cloneOf(child.id).isNull()) continue;
            if (child.owned)
                children.emplace_back(child.key, child.id);
            else
                references_.push_back({present, child.key, child.id});
        }
        return children;
    }

    // The host has cloned `source`, but the target drawing already has a node for it: `present`. Moves the clone's
    // children to `present`, which then replaces the clone.
    void merge(OxDbObjectId source, OxDbObjectId present, int depth = 0) {
        constexpr int deepest = 1000;  // limits the recursion, because the drawing may be damaged
        if (depth > deepest || addSeparatelyIfDifferent(source, present)) return;
        for (const auto& [key, child] : childrenOf(source, present)) {
            if (key == kPointsKey) continue;
            const OxDbObjectId there = tree_.findChild(present, key);
            if (there.isNull())
                move(source, child, present, key);
            else if (const SmartObject<VyreDbEntity> entity(cloneOf(child)); entity)
                attach(child, present);
            else
                merge(child, there, depth + 1);
        }
        if (OxDbIdPair pair{source, {}}; map_.compute(pair)) map_.assign({source, present, false, true});
    }

    // Merges the nodes that store what the objects of a class share. If the target drawing already has a node for a
    // class, only the attributes and folders that users have added to the class are copied to that node.
    void mergeClassNodes(OxDbObjectId source, OxDbObjectId present) {
        VyreDbTreeOidList below;
        for (const auto& [key, child] : childrenOf(source, present)) {
            const SmartObject<VyreDbClassNode> from(child);
            const OxDbObjectId there = findChildByKey(present, key);
            const SmartObject<VyreDbClassNode> to(there, OxDb::kForWrite);
            if (!to) {
                there.isNull() ? move(source, child, present, key) : merge(child, there);
                continue;
            }
            // The values that are copied below may refer to the folders or to the class node itself.
            if (from) mergeFolders(from->folderId(), *to);
            map_.assign({child, to->objectId(), false, true});
            to->OnCopyUserAttributes(from.get(), &map_);
            below.clear();
            getAllDescendants(child, below);
            for (const OxDbObjectId id : below)
                map_.assign({id, to->findDefinition(getTreeNodeKey(id).id()), false, true});
        }
        map_.assign({source, present, false, true});
    }

    // Merges the folders in which users have grouped the objects of a class. Each object remains in the folder with the
    // same name.
    void mergeFolders(OxDbObjectId source, VyreDbClassNode& present) {
        const OxDbObjectId clone = cloneOf(source);
        if (clone.isNull()) return;
        if (!present.folderId().isNull()) return merge(source, present.folderId());
        if (const SmartObject<OxDbObject> folder(clone, OxDb::kForWrite); folder)
            folder->setOwnerId(present.objectId());
        present.setFolderId(clone);
        map_.assign({source, clone, true, true});
    }

    // Returns the clone of an object, or the null id if the object wasn't cloned.
    OxDbObjectId cloneOf(OxDbObjectId source) const {
        OxDbIdPair pair{source, {}};
        return map_.compute(pair) && pair.isCloned ? pair.target : OxDbObjectId();
    }

    void move(OxDbObjectId parent, OxDbObjectId child, OxDbObjectId to, VyreAtom key) {
        const OxDbObjectId clone = cloneOf(child);
        detachClone(parent, child, key);
        tree_.addChild(to, clone, key);
        map_.assign({child, clone, true, true});
    }
    // Removes the clone of `child` from the clone of `parent`. If the child is an entity, its clone still belongs to
    // its block.
    void detachClone(OxDbObjectId parent, OxDbObjectId child, VyreAtom key) {
        removeChildByKey(cloneOf(parent), key);
        if (const SmartObject<OxDbObject> clone(cloneOf(child), OxDb::kForWrite); clone && !clone->asEntity())
            clone->setOwnerId({});
    }
    void attach(OxDbObjectId source, OxDbObjectId to) {
        const OxDbObjectId clone = cloneOf(source);
        if (const SmartObject<VyreDbTreeNode> node(to, OxDb::kForWrite); node) attachUnderUniqueKey(*node, clone);
        map_.assign({source, clone, true, true});
    }

    static bool containsBranch(OxDbObjectId present, OxDbObjectId source, int depth = 0) {
        VyreDbTreeOidList children;
        getChildrenByFilter(source, children);
        for (const OxDbObjectId child : children) {
            const OxDbObjectId there = findChildByKey(present, getTreeNodeKey(child));
            if (there.isNull() || depth > 1000 || !containsBranch(there, child, depth + 1)) return false;
        }
        return true;
    }

    // Handles a special case: `source` is a collection of label styles, and `present` lacks some of these styles. Adds
    // the clone of `source` next to `present`, under a new name. In all other cases, returns false, so that the caller
    // merges the two nodes.
    bool addSeparatelyIfDifferent(OxDbObjectId source, OxDbObjectId present) {
        constexpr std::uint32_t copiesStyles = 0x0300B211;
        const OxRxClass* const oxClass = source.objectClass();
        const OxDbObjectId parent = getTreeParentId(source);
        if (!oxClass || TextView(oxClass->name()) != u"VyreDbLabelStyleCollector") return false;
        if (!getObjectAttributeBool(parent, copiesStyles) || getObjectAttributeBool(source, copiesStyles)) return false;
        if (cloneOf(source).isNull() || cloneOf(parent).isNull() || containsBranch(present, source)) return false;
        detachClone(parent, source, getTreeNodeKey(source));
        const SmartObject<VyreDbTreeNode> place(getTreeParentId(present), OxDb::kForWrite);
        if (!place) return false;
        const VyreAtom key = place->getNumberedChildKey(getTreeNodeKey(source));
        setOwnKey(cloneOf(source), key);
        place->addChildReference(cloneOf(source), true, key);
        map_.assign({source, cloneOf(source), true, true});
        return true;
    }

    struct Reference {
        OxDbObjectId from;
        VyreAtom key;
        OxDbObjectId to;
    };

    OxDbIdMapping& map_;
    TreeWithProxies tree_;
    std::vector<Reference> references_;
};

}  // namespace

void fixXrefTreeCloning(OxDbIdMapping& map, std::vector<OxDbObjectId>& parcels) {
    OxDbDatabase* target = nullptr;
    if (!map.size() || map.destination(target)) return;
    const OxDbObjectId source = VyreDbTreeNode::getRootNode(map[0].source.database(), false);
    const OxDbObjectId root = VyreDbTreeNode::getRootNode(target, true);
    if (source.isNull() || root.isNull()) return;
    for (std::size_t i = 0; i < map.size(); ++i)
        if (const OxDbIdPair pair = map[i]; pair.isCloned && isParcel(pair.source)) parcels.push_back(pair.target);
    BranchMerge(map).mergeRoots(source, root);
}
