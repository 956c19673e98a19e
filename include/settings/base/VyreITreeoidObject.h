#pragma once

#include <vector>

#include "attributes/VyreAttributeBin.h"

class VyreDbTreeOidList;
class VyreTreeoidFilter;

// An object that can be part of the settings tree. These are the nodes of the tree, and also product entities, so that
// a search through the tree includes them. The object is also the bin of its own attributes.
//
// A parent finds each child by its key, an atom. The default implementations here are those of an object without parent
// and children.
class VyreITreeoidObject : public VyreAttributeBin {
public:
    // Whether a node owns a child or only refers to it. `ByOwner` decides by the child: a node is owned, but an entity
    // is not, because it belongs to its block.
    enum class Ownership : std::uint32_t { ByOwner = 0, Referenced = 1, Owned = 0xFFFFFFFF };

    virtual OxDbObjectId getParentId() const { return {}; }
    // Returns the owner in the drawing. For an entity, this is its block, not its parent in the tree.
    virtual OxDbObjectId ownerId() const { return {}; }

    // These append to the list and return 1. Descendants are listed depth first.
    virtual int getAllDescendants(VyreDbTreeOidList&, bool /*includeErased*/) const { return 1; }
    virtual int getAllDescendantIds(std::vector<OxDbObjectId>&, bool /*includeErased*/) const { return 1; }
    virtual int getChildren(VyreDbTreeOidList&, bool /*includeErased*/, const VyreTreeoidFilter&) const { return 1; }

    virtual bool findChildByKey(VyreAtom, OxDbObjectId& child, bool /*includeErased*/) const {
        child.setNull();
        return false;
    }
    // Adds an entry for a child under the given key, or under the child's own key if `key` is 0. If `fromObject` is
    // set, also records this object in the child: as the tree parent of an entity, or as the owner of an object that
    // has none. Returns 0 if the key is taken.
    virtual int addChildReference(OxDbObjectId child, bool fromObject, VyreAtom key) {
        return addChildEntry(child, fromObject, key, Ownership::ByOwner);
    }
    virtual int addChildReferenceEx(OxDbObjectId child, bool fromObject) {
        return addChildEntry(child, fromObject, {}, Ownership::ByOwner);
    }
    virtual int addChildEntry(OxDbObjectId, bool /*fromObject*/, VyreAtom, Ownership) { return 0; }
    virtual bool removeChildByKey(VyreAtom) { return false; }
    virtual bool hasChildWithKey(VyreAtom, bool /*includeErased*/) const { return false; }
    // Sets the object's key and renames its entry in the parent. Returns 0 if the parent already has that key.
    virtual int setKey(VyreAtom) { return 0; }
    virtual bool removeAllChildren() { return false; }
    virtual int rekeyChild(VyreAtom /*oldKey*/, VyreAtom /*newKey*/) { return 0; }
    // Renames the entry of a child that changes its key. Returns true without a change if the child is erased and
    // another object has taken its entry.
    bool rekeyEntryOf(OxDbObjectId child, VyreAtom oldKey, VyreAtom newKey) {
        OxDbObjectId present;
        findChildByKey(oldKey, present, true);
        return (child.isErased() && present != child) || rekeyChild(oldKey, newKey) != 0;
    }

    // --- work postponed until the end of the command (VyreCommandEndedCallbackMgr) ---
    // The object is open for write and may register more updates.
    virtual void commandEndedUpdate(const std::uint64_t& /*context*/, std::uint64_t /*value*/) {}
    virtual void commandEndedNotify(const std::vector<std::uint64_t>& /*values*/) {}
    virtual void commandEndedFinal(const std::uint64_t& /*context*/, std::uint64_t /*value*/) {}
};
