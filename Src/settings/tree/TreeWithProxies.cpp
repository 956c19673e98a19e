/*
 * Lets callers walk and extend the tree even where some of its objects are proxies, whose own
 * class isn't loaded. Questions about ordinary nodes go to the nodes themselves, while the
 * children of proxies are read through `ProxyNode` and cached. New children of proxies are first
 * collected in memory, and `writeAddedChildren` must be called to store them.
 */
#include "settings/tree/TreeWithProxies.h"

#include "settings/tree/ProxyNode.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"

static bool isMissing(OxDbObjectId object) {
    return isProxyClass(object.objectClass());
}

// Returns the parent of an object. If the object's module isn't loaded, its parent isn't known, so its owner is
// returned.
static OxDbObjectId placeOf(OxDbObjectId object) {
    // For an ordinary object a null id is passed, so nothing is opened and the tree parent is
    // used.
    const SmartObject<OxDbObject> missing(isMissing(object) ? object : OxDbObjectId());
    return missing ? missing->ownerId() : getTreeParentId(object);
}

std::vector<TreeWithProxies::Child> TreeWithProxies::childrenOf(OxDbObjectId id) {
    if (isMissing(id)) return ProxyNode(id).children();
    std::vector<Child> children;
    const SmartObject<VyreDbTreeNode> node(id);
    KivULongList keys;
    if (node) node->getChildKeys(keys, false, {});
    for (const std::uint32_t key : keys) {
        OxDbObjectId child;
        node->findChildByKey(key, child, false);
        children.push_back({key, child, placeOf(child) == id});
    }
    return children;
}

const TreeWithProxies::Children& TreeWithProxies::cacheChildren(OxDbObjectId node) {
    // The children are read only on the first call for a node.
    const auto [noted, isNew] = children_.try_emplace(node);
    if (!isNew) return noted->second;
    for (const Child& child : childrenOf(node)) {
        noted->second[child.key.id()] = child.id;
        if (child.owned && isMissing(child.id)) keys_[child.id] = child.key;
    }
    return noted->second;
}

// A proxy's key is taken from its parent's list of children, and only if the parent owns it.
// Otherwise the key is null.
VyreAtom TreeWithProxies::keyOf(OxDbObjectId object) {
    if (!isMissing(object)) return getTreeNodeKey(object);
    cacheChildren(placeOf(object));
    const auto found = keys_.find(object);
    return found == keys_.end() ? VyreAtom() : found->second;
}

OxDbObjectId TreeWithProxies::parentOf(OxDbObjectId object) {
    // A proxy without a key isn't a child in the tree, so its owner doesn't count as its parent.
    return isMissing(object) && keyOf(object).isNull() ? OxDbObjectId() : placeOf(object);
}

bool TreeWithProxies::isLiveNode(OxDbObjectId object) {
    const bool isNode = isMissing(object) ? !keyOf(object).isNull() : object.isKindOf(VyreDbTreeNode::desc());
    return isNode && !object.isEffectivelyErased();
}

OxDbObjectId TreeWithProxies::findChild(OxDbObjectId node, VyreAtom key, bool includeErased) {
    if (!isMissing(node)) return findChildByKey(node, key, includeErased);
    const Children& children = cacheChildren(node);
    const auto found = key.isNull() ? children.end() : children.find(key.id());
    return found == children.end() || (!includeErased && found->second.isErased()) ? OxDbObjectId() : found->second;
}

void TreeWithProxies::addChild(OxDbObjectId id, OxDbObjectId clone, VyreAtom key) {
    if (const SmartObject<VyreDbTreeNode> node(id, OxDb::kForWrite); node) {
        freeKeyOfErased(*node, key);
        node->addChildReference(clone, true, key);
        return;
    }
    if (const SmartObject<OxDbObject> object(clone, OxDb::kForWrite); object && object->ownerId().isNull())
        object->setOwnerId(id);
    // If the parent is a new clone, its record still lists the original child. The host will replace the id of this
    // child by that of `clone`, so `clone` needn't be added here.
    if (const OxDbObjectId listed = findChild(id, key, true); !listed.isNull() && listed.database() != id.database())
        return;
    // For a proxy, `findChild` above has already cached the existing children. Without that, this
    // entry would make `cacheChildren` believe they had been read.
    children_[id][key.id()] = clone;
    added_[id].push_back({key, clone});
}

void TreeWithProxies::writeAddedChildren() {
    // `added_` is emptied first, so a second call doesn't write the same children again.
    for (const auto& [node, children] : std::exchange(added_, {})) ProxyNode(node).add(children);
}
