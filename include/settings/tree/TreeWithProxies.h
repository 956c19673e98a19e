#pragma once

#include <unordered_map>
#include <vector>

#include "settings/tree/TreeChildren.h"

// Access to the settings tree for code that copies it. This also finds the keys, parents and children of nodes whose
// module isn't loaded.
//
// Such nodes can't return them, so they are read from the parent's entries and from the node's record (ProxyNode.h).
// The results are cached, so create one TreeWithProxies for each copy operation.
class TreeWithProxies {
public:
    using Child = TreeChildren::Child;

    // These return 0 and the null id if the object isn't part of a tree.
    VyreAtom keyOf(OxDbObjectId object);
    OxDbObjectId parentOf(OxDbObjectId object);
    // Returns whether the object is a node of the tree and not erased.
    bool isLiveNode(OxDbObjectId object);

    // `Child::owned` is set if the node is the child's parent, even if the child is an entity. Otherwise, the node only
    // refers to the child.
    static std::vector<Child> childrenOf(OxDbObjectId node);
    OxDbObjectId findChild(OxDbObjectId node, VyreAtom key, bool includeErased = false);
    // Adds a child to a node. If the node's module isn't loaded, the child is added to its record only when
    // `writeAddedChildren` is called, so that the record is written only once.
    void addChild(OxDbObjectId node, OxDbObjectId clone, VyreAtom key);
    void writeAddedChildren();

private:
    using Children = std::unordered_map<std::uint32_t, OxDbObjectId>;  // by key

    const Children& cacheChildren(OxDbObjectId node);

    std::unordered_map<OxDbObjectId, VyreAtom> keys_;      // of nodes whose module isn't loaded
    std::unordered_map<OxDbObjectId, Children> children_;  // as they were at the first look-up, and those added since
    std::unordered_map<OxDbObjectId, std::vector<Child>> added_;
};
