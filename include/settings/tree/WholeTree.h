#pragma once

#include <unordered_map>
#include <vector>

#include "settings/tree/TreeChildren.h"

// The settings tree for those who copy it: nodes whose module is missing have keys, parents and children like others.
//
// They can't tell them. So their parents are asked, and their own records (MissingNode.h), each once: every copy makes
// one of these.
class WholeTree {
public:
    using Child = TreeChildren::Child;

    // 0 and null for what hangs in no tree.
    VyreAtom keyOf(OxDbObjectId object);
    OxDbObjectId parentOf(OxDbObjectId object);
    // Whether it hangs in the tree as a node, and isn't erased.
    bool isLiveNode(OxDbObjectId object);

    // `owned`: the node is its parent, be it an entity's. Else the node only refers to it.
    static std::vector<Child> childrenOf(OxDbObjectId node);
    OxDbObjectId findChild(OxDbObjectId node, VyreAtom key, bool includeErased = false);
    // Where the node's module is missing, its record has the child after `enterAdded`: many cost little more than one.
    void addChild(OxDbObjectId node, OxDbObjectId clone, VyreAtom key);
    void enterAdded();

private:
    using Children = std::unordered_map<std::uint32_t, OxDbObjectId>;  // by key

    const Children& noteChildren(OxDbObjectId node);

    std::unordered_map<OxDbObjectId, VyreAtom> keys_;      // of those whose module is missing
    std::unordered_map<OxDbObjectId, Children> children_;  // as they were when a copy first asked, and what it added
    std::unordered_map<OxDbObjectId, std::vector<Child>> added_;
};
