#pragma once

#include <unordered_map>
#include <vector>

#include "settings/tree/TreeChildren.h"

// Finds the keys, parents and children of settings nodes, even of nodes whose module isn't loaded. Used by the code
// that copies the settings tree.
//
// If the module of a node isn't loaded, the host keeps the node as a proxy without functions. The key is then read from
// the node's parent, and the children from the data that the proxy contains (ProxyNode.h). Since the results are
// cached, create a new object of this class for each copy operation.
class TreeWithProxies {
public:
    using Child = TreeChildren::Child;

    // Return the key and the parent of an object, or 0 and the null id if the object isn't in the settings tree.
    VyreAtom keyOf(OxDbObjectId object);
    OxDbObjectId parentOf(OxDbObjectId object);
    // Returns whether the object is a node of the settings tree that isn't erased.
    bool isLiveNode(OxDbObjectId object);

    // Returns the children of a node. `Child::owned` is set if `node` is the child's parent in the tree, even if the
    // child is an entity. Otherwise, `node` only refers to the child.
    static std::vector<Child> childrenOf(OxDbObjectId node);
    OxDbObjectId findChild(OxDbObjectId node, VyreAtom key, bool includeErased = false);
    // Adds a child to a node. If the node's module isn't loaded, the change is made only when `writeAddedChildren` is
    // called. This way, the node's data are written only once for all new children.
    void addChild(OxDbObjectId node, OxDbObjectId clone, VyreAtom key);
    void writeAddedChildren();

private:
    using Children = std::unordered_map<std::uint32_t, OxDbObjectId>;  // the ids of a node's children, by their keys

    const Children& cacheChildren(OxDbObjectId node);

    std::unordered_map<OxDbObjectId, VyreAtom> keys_;      // the keys of nodes whose module isn't loaded
    std::unordered_map<OxDbObjectId, Children> children_;  // the children of each parent, including added ones
    std::unordered_map<OxDbObjectId, std::vector<Child>> added_;
};
