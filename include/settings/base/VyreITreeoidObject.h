#pragma once

#include <vector>

#include "attributes/VyreAttributeBin.h"

class VyreDbTreeOidList;
class VyreTreeoidFilter;

// An object that can be part of the settings tree. This is either a node of the tree or an entity of the product, so
// searches through the tree find entities too. The object also gives access to its own attributes (VyreAttributeBin).
//
// A parent finds each child by a key, which is an atom. The functions of this base class return the results for an
// object that has no parent and no children.
class VyreITreeoidObject : public VyreAttributeBin {
public:
    // Says whether a node owns a child or only refers to it. With `ByOwner`, this depends on the child: the node owns
    // other nodes, but not entities, because an entity belongs to its block.
    enum class Ownership : std::uint32_t { ByOwner = 0, Referenced = 1, Owned = 0xFFFFFFFF };

    virtual OxDbObjectId getParentId() const { return {}; }
    // Returns the object that owns this one in the drawing. For an entity, this is its block, not its parent in the
    // tree.
    virtual OxDbObjectId ownerId() const { return {}; }

    // Append the children or all descendants to a list, and return 1. Each child is followed by its own descendants.
    virtual int getAllDescendants(VyreDbTreeOidList&, bool /*includeErased*/) const { return 1; }
    virtual int getAllDescendantIds(std::vector<OxDbObjectId>&, bool /*includeErased*/) const { return 1; }
    virtual int getChildren(VyreDbTreeOidList&, bool /*includeErased*/, const VyreTreeoidFilter&) const { return 1; }

    virtual bool findChildByKey(VyreAtom, OxDbObjectId& child, bool /*includeErased*/) const {
        child.setNull();
        return false;
    }
    // Adds a child under `key` or, if `key` is 0, under the child's own key. Returns 0 if another child already has
    // this key. If `fromObject` is set, the child also stores this object: an entity stores it as its parent in the
    // tree, and any other child as its owner, unless the child already has an owner.
    virtual int addChildReference(OxDbObjectId child, bool fromObject, VyreAtom key) {
        return addChildEntry(child, fromObject, key, Ownership::ByOwner);
    }
    virtual int addChildReferenceEx(OxDbObjectId child, bool fromObject) {
        return addChildEntry(child, fromObject, {}, Ownership::ByOwner);
    }
    virtual int addChildEntry(OxDbObjectId, bool /*fromObject*/, VyreAtom, Ownership) { return 0; }
    virtual bool removeChildByKey(VyreAtom) { return false; }
    virtual bool hasChildWithKey(VyreAtom, bool /*includeErased*/) const { return false; }
    // Changes the key that the object stores, and the key by which the parent finds the object. Returns 0 if the parent
    // already has a child with the new key.
    virtual int setKey(VyreAtom) { return 0; }
    virtual bool removeAllChildren() { return false; }
    virtual int rekeyChild(VyreAtom /*oldKey*/, VyreAtom /*newKey*/) { return 0; }
    // Must be called when a child changes its key, so that this object finds the child by the new key. An erased child
    // may already have lost its old key to another child. In this case, does nothing and returns true.
    bool rekeyEntryOf(OxDbObjectId child, VyreAtom oldKey, VyreAtom newKey) {
        OxDbObjectId present;
        findChildByKey(oldKey, present, true);
        return (child.isErased() && present != child) || rekeyChild(oldKey, newKey) != 0;
    }

    // --- work postponed until the end of the command (VyreCommandEndedCallbackMgr) ---
    // Called at the end of a command if an update was requested for this object. The object is open for write, and may
    // request further updates.
    virtual void commandEndedUpdate(const std::uint64_t& /*context*/, std::uint64_t /*value*/) {}
    virtual void commandEndedNotify(const std::vector<std::uint64_t>& /*values*/) {}
    virtual void commandEndedFinal(const std::uint64_t& /*context*/, std::uint64_t /*value*/) {}
};
