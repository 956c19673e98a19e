#include "settings/tree/TreeCopy.h"

#include <unordered_set>

#include "attributes/GeneralAttributes.h"
#include "database/CloneOperation.h"
#include "database/GuardedCall.h"
#include "database/OxDbProxy.h"
#include "dbobject/VyreDbEntity.h"  // the styles of copied entities are copied too
#include "filers/DwgIdCollector.h"
#include "framework/KivRelations.h"
#include "runtime/UnloadingModule.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/AttributesById.h"
#include "settings/tree/ProxyNode.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNodeCloneHelper.h"
#include "settings/tree/VyreDbXTreeNode.h"

// --- one node ---

namespace {

// Closes a clone when its pointer is destroyed. The host returns new clones open for write.
struct CloseClone {
    void operator()(OxDbObject* clone) const noexcept {
        quietly([&] { clone->close(); });
    }
};
using OpenClone = std::unique_ptr<VyreDbTreeNode, CloseClone>;

std::vector<OxDbObjectId> nestedItemsOf(OxDbObjectId id) {
    std::vector<OxDbObjectId> items;
    for (const std::uint64_t item : getObjectAttributeULongPtrList(id, kGeneralNestedItems)) items.emplace_back(item);
    return items;
}

std::vector<OxDbObjectId>::iterator findByKey(std::vector<OxDbObjectId>& items, VyreAtom key) {
    return std::ranges::find_if(items, [&](OxDbObjectId item) { return getTreeNodeKey(item) == key; });
}

// The node `clone` is a copy of `source` with another parent: `place`. If `source` inherits a value that `place`
// doesn't have, stores this value in `clone`. Otherwise, the value would be lost.
void keepInherited(VyreDbTreeNode& clone, const VyreDbTreeNode& source, OxDbObjectId place) {
    KivULongList ids;
    clone.getAttrIds(ids);
    for (const std::uint32_t id : ids) {
        VyreAttribute inherited(id), there(id);
        const bool isOwn = source.ownAttributes() && source.ownAttributes()->hasAttribute(id);
        if (!isOwn && !getObjectAttribute(place, there) && source.getAttribute(inherited)) clone.setOwn(inherited);
    }
}

// Copies the nested item `id`: a node that belongs to another node, but is elsewhere in the tree. `place` is the copy
// of that other node. The item's copy becomes a child of the first of these nodes that exists:
//     - the clone of the item's parent
//     - a nested item of the parent of `place`, with the same key as the item's parent
//     - the node at the same path in the target's tree as the item's parent
//     - `place` itself
void copyNestedItem(OxDbObjectId id, OxDbObjectId place, OxDbIdMapping& map) {
    // The item may already have been copied.
    if (OxDbIdPair pair{id, {}}; map.compute(pair) && !pair.target.isNull()) return;
    const SmartObject<VyreDbTreeNode> source(id);
    if (!source) return;
    const VyreAtom key = getTreeNodeKey(id);
    const OxDbObjectId parent = source->getParentId();
    const bool isListed = findChildByKey(parent, key) == id;
    OxDbIdPair above{parent, {}};
    if (!map.compute(above) || !above.isCloned) {
        std::vector<OxDbObjectId> there = nestedItemsOf(getTreeParentId(place));
        const auto found = findByKey(there, getTreeNodeKey(parent));
        if (found == there.end() && isListed) {
            TreeCopy(*place.database(), map).copyToTarget(id);
            if (OxDbIdPair brought{id, {}}; !map.compute(brought) || brought.isCloned) return;
        }
        above = {parent, found == there.end() ? OxDbObjectId() : *found, false, true};
        if (found != there.end()) map.assign(above);
    }
    const OpenClone clone(source->cloneFor(map));
    if (!clone) return;
    const SmartObject<VyreDbTreeNode> node(above.target, OxDb::kForWrite);
    if (node && isListed) freeKeyOfErased(*node, key);
    const bool isBelow = node && (!isListed || node->addChildReference(clone->objectId(), false, key));
    clone->setOwnerId(isBelow ? above.target : place);
    if (!isBelow) keepInherited(*clone, *source, place);
    map.assign({id, clone->objectId(), true, true});
}

}  // namespace

// Clones an object. If this fails, the whole copy operation fails, because other copied objects might lose their style.
// There is one exception: if an object's module isn't loaded and the object doesn't allow copies, only this object is
// left out.
static OxDbObject* cloneOf(const OxDbObject& source, OxDbIdMapping& map, OxDbObjectId present = {}) {
    CloneOperation* const operation = map.operation();
    if (!operation) return nullptr;
    OxDbObject* clone = nullptr;
    const auto status = guardedCall([&] { return operation->cloneObject(source, {}, false, clone, present); });
    if (status && status != Quarn::eNotApplicable) operation->failWith(status);
    return clone;
}

VyreDbTreeNode* VyreDbTreeNode::cloneFor(OxDbIdMapping& map, OxDbObjectId present) const {
    TreeChildren children;
    std::set<AttributeWatchers::Watcher> watchers;
    const OxDbObjectId currentChild = getDefaultChildId(present, false);
    if (!present.isNull()) {
        const SmartObject<VyreDbTreeNode> former(present);
        if (!former) return nullptr;
        children = TreeChildren(former->children_);
        watchers = former->watchers_.all();
    }
    OpenClone clone(cast(cloneOf(*this, map, present)));
    if (!clone) return nullptr;
    // If the clone replaces a node, keep the children of the replaced node, and also the current one. Also keep the
    // objects that watch its attributes, because they must be notified of the new values.
    for (const Child& child : clone->children_) children.add(child);
    clone->children_ = std::move(children);
    for (const auto& [id, watcher] : watchers) clone->addWatcher(id, watcher);
    if (auto* const parent = VyreDbXTreeNode::cast(clone.get()); parent && !currentChild.isNull())
        parent->setDefaultChildId(currentChild);
    return clone.release();
}

OxDbObjectId VyreDbTreeNode::cloneInto(OxDbDatabase* target, OxDbObjectId parent, bool newCopy, CString name,
                                       OxDbIdMapping& map, OxDbObjectId existing) {
    if (newCopy) existing.setNull();
    if (!target || (existing.isNull() && parent.isNull())) return {};
    std::vector<OxDbObjectId> nested = nestedItemsOf(objectId());
    const std::vector<OxDbObjectId> replaced = nestedItemsOf(existing);

    const OpenClone clone(cloneFor(map, existing));
    if (!clone) return {};
    const OxDbObjectId id = clone->objectId();
    if (existing.isNull()) {
        if (!name.IsEmpty()) name += u".";
        if (newCopy) clone->setOwnKey(clone->makeUniqueChildName(name, parent, key_.name(true)));
        clone->setOwnerId(parent);
        const SmartObject<VyreDbTreeNode> place(parent, OxDb::kForWrite);
        if (place) {
            freeKeyOfErased(*place, clone->key_);
            place->addChild(id, true, clone->key_, Ownership::ByOwner, clone.get());
        }
    }
    map.assign({objectId(), id, true, true});

    for (const OxDbObjectId item : replaced) {
        const auto by = findByKey(nested, getTreeNodeKey(item));
        const SmartObject<VyreDbTreeNode> source(by == nested.end() ? OxDbObjectId() : *by);
        if (const OpenClone successor(source ? source->cloneFor(map, item) : nullptr); successor)
            nested.erase(by);
        else if (const SmartObject<VyreDbTreeNode> unwanted(item, OxDb::kForWrite); unwanted)
            unwanted->erase();
    }
    for (const OxDbObjectId item : nested) copyNestedItem(item, id, map);
    return id;
}

static OxDbObjectId cloneProxy(OxDbObjectId source, OxDbObjectId parent, OxDbIdMapping& map) {
    const SmartObject<OxDbProxyObject> proxy(source);
    const std::unique_ptr<OxDbObject, CloseClone> clone(proxy ? cloneOf(*proxy, map) : nullptr);
    if (!clone) return {};
    clone->setOwnerId(parent);
    map.assign({source, clone->objectId(), true, true});
    return clone->objectId();
}

// --- the path to a node ---

OxDbObjectId TreeCopy::targetOf(OxDbObjectId source) const {
    OxDbIdPair pair{source, {}};
    return map_.compute(pair) ? pair.target : OxDbObjectId();
}

OxDbObjectId TreeCopy::copyToTarget(OxDbObjectId source, bool mayAsk) {
    const OxDbObjectId place = copyWithParents(source, mayAsk);
    tree_.writeAddedChildren();
    return place;
}

void TreeCopy::copyToTarget(std::span<const OxDbObjectId> sources) {
    for (const OxDbObjectId source : sources)
        if (isLiveNode(source)) copyWithParents(source, false);
    tree_.writeAddedChildren();
}

OxDbObjectId TreeCopy::copyWithParents(OxDbObjectId source, bool mayAsk) {
    // The target's class may have the same user's attribute in another category, which means at another path.
    if (const SmartObject<VyreDbUserDefinedAttribute> definition(source); definition && targetOf(source).isNull()) {
        const SmartObject<VyreDbClassNode> classNode(copyWithParents(definition->findClassNode(), false));
        const OxDbObjectId present = classNode ? classNode->findDefinition(definition->attributeId()) : OxDbObjectId();
        if (present.database() == &target_) {
            map_.assign({source, present, false, true});
            return present;
        }
    }
    // Collect the source node and the nodes above it, up to the first one that already has a counterpart in the target
    // drawing.
    std::vector<OxDbObjectId> way;
    OxDbObjectId place;
    const OxDbObjectId root = VyreDbTreeNode::getRootNode(source.database(), false);
    for (OxDbObjectId id = source; place.isNull(); id = tree_.parentOf(id)) {
        if (place = targetOf(id); !place.isNull()) break;
        if (id.isNull() || way.size() > source.database()->objects().size()) return {};
        if (id == root) {
            place = VyreDbTreeNode::getRootNode(&target_, true);
            if (place.isNull()) return {};
            map_.assign({id, place, false, true});
            break;
        }
        way.push_back(id);
    }
    for (; !way.empty() && !place.isNull(); way.pop_back())
        place = copyBelow(place, way.back(), mayAsk && way.size() == 1);
    return place;
}

OxDbObjectId TreeCopy::copyBelow(OxDbObjectId parent, OxDbObjectId source, bool mayAsk) {
    if (source.objectClass() == VyreDbClassFolderNode::desc())
        if (const SmartObject<VyreDbClassNode> classNode(parent, OxDb::kForWrite); classNode)
            return copyRootFolder(*classNode, source);
    const VyreAtom key = tree_.keyOf(source);
    OxDbObjectId present = tree_.findChild(parent, key, true);
    // Replace `present` if it is an erased node. Also replace it if it is a node of the source drawing. This happens if
    // `parent` is a new clone, which still lists the original children.
    if (!present.isNull() && (present.isErased() || present.database() != &target_)) {
        if (!isLiveNode(source)) return {};  // an erased node must not replace anything
        removeChildByKey(parent, key);
        present.setNull();
    }
    const SmartObject<VyreDbTreeNode> node(source);
    const bool isUsual = node && !isProxyClass(parent.objectClass());  // the modules of both nodes are loaded
    CString text;
    std::uint32_t answer = VyreNameConflictRecord::kKeepPresent;
    if (!present.isNull() && mayAsk && conflicts_ && isUsual) answer = conflicts_->decide(key.name(true), source, text);
    const bool isCopied = answer == VyreNameConflictRecord::kAddRenamed || answer == VyreNameConflictRecord::kReplace;
    if (!present.isNull() && !isCopied) {
        map_.assign({source, present, false, true});
        return present;
    }
    const bool isNamedAnew = answer == VyreNameConflictRecord::kAddRenamed;
    const OxDbObjectId clone =
        node ? node->cloneInto(&target_, parent, isNamedAnew, text, map_, present) : cloneProxy(source, parent, map_);
    if (!clone.isNull() && !isUsual) tree_.addChild(parent, clone, key);  // otherwise, `cloneInto` has added the clone
    return clone;
}

void TreeCopy::restoreChildEntries() {
    for (std::size_t i = 0; i < map_.size(); ++i) {
        const OxDbObjectId source = map_[i].source, parent = tree_.parentOf(source);
        OxDbIdPair place{parent, {}};
        if (parent.isNull() || !map_.compute(place) || !place.isCloned) continue;
        const VyreAtom key = tree_.keyOf(source);
        const SmartObject<VyreDbTreeNode> clone(place.target, OxDb::kForWrite);
        // If the parent's clone is new, add the original child to it. The host then replaces the child's id by that of
        // the child's clone.
        if (clone && clone->isObjectIdsInFlux() && findChildByKey(parent, key) == source)
            clone->addChildReference(source, false, key);
    }
}

void TreeCopy::copyClassNode(OxDbObjectId source) {
    const SmartObject<VyreDbClassNode> node(source);
    if (!node) return;
    OxDbIdPair pair{source, {}};
    const bool cameAlong = map_.compute(pair) && pair.isCloned;
    // Find the target's node for the class by its name. `getClassNode` couldn't find it if the class isn't loaded.
    const OxDbObjectId container = findChildByKey(VyreDbTreeNode::getRootNode(&target_, false), kClassNodesKey);
    const OxDbObjectId there = findChildByKey(container, getTreeNodeKey(source));
    // If the container is a new clone, it still lists the class nodes of the source drawing.
    const bool isPresent = !cameAlong && there.database() == &target_;
    const SmartObject<VyreDbClassNode> present(isPresent ? there : OxDbObjectId(), OxDb::kForWrite);
    if (present) {
        present->OnCopyUserAttributes(node.get(), &map_);
        map_.assign({source, present->objectId(), false, true});
        return;
    }
    copyToTarget(source);
    std::vector<OxDbObjectId> below;
    node->getAllDescendantIds(below, false);
    copyToTarget(below);
}

void TreeCopy::copyBranchesOfProxies(std::vector<OxDbObjectId> nodes) {
    std::unordered_set<OxDbObjectId> met;
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        // If `nodes[i]` itself was copied, everything below it was copied too.
        if (OxDbIdPair pair{nodes[i], {}}; !map_.compute(pair) || pair.isCloned) continue;
        const std::size_t first = nodes.size();
        for (const auto& child : ProxyNode(nodes[i]).children()) {
            if (!met.insert(child.id).second) continue;
            nodes.push_back(child.id);
            getAllDescendantIdsById(child.id, nodes);
        }
        copyToTarget(std::span(nodes).subspan(first));
    }
}

// Returns the ids that the object's record contains.
static DwgIdCollector idsIn(OxDbObjectId id) {
    DwgIdCollector filed;
    if (const SmartObject<OxDbObject> object(id); object) object->dwgOutFields(&filed);
    return filed;
}

void TreeCopy::copyFolder(OxDbObjectId id) {
    if (const SmartObject<VyreDbEntity> entity(id); entity) {
        if (const OxDbObjectId folder = entity->getParentFolderId(); !folder.isNull()) copyToTarget(folder);
    } else {
        for (const OxDbObjectId each : idsIn(id).softPointerIds)
            if (each.isKindOf(VyreDbClassFolderNode::desc()) && isLiveNode(each)) copyToTarget(each);
    }
}

// Copies the top folder in which users group the objects of a class. `classNode` stores the id of this folder
// separately, because the folder isn't one of its children.
OxDbObjectId TreeCopy::copyRootFolder(VyreDbClassNode& classNode, OxDbObjectId source) {
    OxDbObjectId there = classNode.folderId();
    if (there.database() == &target_) {
        map_.assign({source, there, false, true});
        return there;
    }
    const SmartObject<VyreDbTreeNode> folder(source);
    const OpenClone clone(folder ? folder->cloneFor(map_) : nullptr);
    if (!clone) return {};
    clone->setOwnerId(classNode.objectId());
    // If `classNode` is a new clone, it already stores the id of the source's folder. The host will replace it by the
    // id of the folder's clone.
    if (there.isNull()) classNode.setFolderId(clone->objectId());
    map_.assign({source, clone->objectId(), true, true});
    return clone->objectId();
}

void TreeCopy::copyNestedItems() {
    for (std::size_t i = 0; i < map_.size(); ++i) {
        if (!map_[i].isCloned || !SmartObject<VyreDbTreeNode>(map_[i].source)) continue;
        for (const OxDbObjectId item : nestedItemsOf(map_[i].source)) copyToTarget(item);
    }
}

void TreeCopy::copyReferencedNodes() {
    const CloneOperation* const operation = map_.operation();
    // Stop if cloning has failed. Otherwise, a node that refers to itself would be added to `waitingPointers` again and
    // again.
    for (std::size_t i = 0; operation && !operation->hasFailed() && i < operation->waitingPointers().size(); ++i) {
        const OxDbObjectId id = operation->waitingPointers()[i];
        if (OxDbIdPair pair{id, {}}; isLiveNode(id) && !map_.compute(pair)) copyToTarget(id);
    }
}

void TreeCopy::copyNodesReferencedBy(OxDbObjectId id) {
    if (id.isKindOf(VyreDbTreeNode::desc())) return;  // `copyReferencedNodes` copies what nodes refer to
    if (const SmartObject<VyreDbEntity> entity(id); entity) {
        KivReferenceCollector references(2, entity.get(), &map_);
        references.fill();
        copyToTarget(references.ids);
    } else {
        // Other modules' objects, such as those in the extension dictionary of an entity, may refer to nodes too.
        copyToTarget(idsIn(id).hardPointerIds);
    }
}

// --- several nodes ---

VyreNameConflictRecord* TreeCopyConflicts::current = nullptr;
static const OnModuleUnload forget([](const UnloadingModule& module) {
    if (module.holds(TreeCopyConflicts::current)) TreeCopyConflicts::current = nullptr;
});

void cloneTreeNodesForWblock(const std::vector<OxDbObjectId>& sources, OxDbDatabase& target, OxDbIdMapping& map,
                             VyreNameConflictRecord* conflicts, std::vector<OxDbObjectId>* targets) {
    if (sources.empty() || !sources.front().database()) return;
    const OxArray<OxDbObjectId> listed = VyreDbTreeNodeCloneHelper::idsOf(*sources.front().database());
    const std::unordered_set<OxDbObjectId> mayBeAskedAbout(listed.begin(), listed.end());
    TreeCopy copy(target, map, conflicts);
    bool isStopped = false;
    for (const OxDbObjectId source : sources) {
        if (OxDbIdPair pair{source, {}}; map.compute(pair) && !pair.target.isNull()) {
            if (targets) targets->push_back(pair.target);
            continue;
        }
        if (!copy.isLiveNode(source)) continue;
        if (isStopped) {
            // The user has stopped the operation, so don't copy this node. The entry in `map` prevents a later copy, in
            // case a copied object refers to the node.
            map.assign({source, {}, false, true});
            continue;
        }
        const bool mayAsk = conflicts && (mayBeAskedAbout.empty() || mayBeAskedAbout.contains(source));
        copy.copyToTarget(source, mayAsk);
        isStopped = mayAsk && conflicts->getLastAnswer() == VyreNameConflictRecord::kStop;
    }
}

void cloneEntityTreeReferencesForWblock(OxDbObjectId id, OxDbDatabase& target, OxDbIdMapping& map) {
    TreeCopy(target, map).copyNodesReferencedBy(id);
}
