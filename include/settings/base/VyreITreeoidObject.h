#pragma once

#include <vector>

#include "attributes/VyreAttributeBin.h"

class VyreDbTreeOidList;
class VyreTreeoidFilter;

// An object that can hang in the settings tree: its nodes, and product entities, so that walks over the tree lead
// through them. The object is the bin of its own attributes too.
//
// Children stand below their parent under their key, an atom. This interface's own answers are those of an object
// without parent and children.
class VyreITreeoidObject : public VyreAttributeBin {
public:
    // Whose child an entry is in the host's eyes: the node then owns the object.
    enum class Ownership : std::uint32_t { ByOwner = 0, Referenced = 1, Owned = 0xFFFFFFFF };

    virtual OxDbObjectId getParentId() const { return {}; }
    // The host's owner.
    virtual OxDbObjectId ownerId() const { return {}; }

    // Each appends, and answers 1. Descendants come depth first.
    virtual int getAllDescendants(VyreDbTreeOidList&, bool /*includeErased*/) const { return 1; }
    virtual int getAllDescendantIds(std::vector<OxDbObjectId>&, bool /*includeErased*/) const { return 1; }
    virtual int getChildren(VyreDbTreeOidList&, bool /*includeErased*/, const VyreTreeoidFilter&) const { return 1; }

    virtual bool findChildByKey(VyreAtom, OxDbObjectId& child, bool /*includeErased*/) const {
        child.setNull();
        return false;
    }
    // Without a key, the child's own. `fromObject`: the open child decides who owns it. 0 when the key is taken.
    virtual int addChildReference(OxDbObjectId child, bool fromObject, VyreAtom key) {
        return addChildEntry(child, fromObject, key, Ownership::ByOwner);
    }
    virtual int addChildReferenceEx(OxDbObjectId child, bool fromObject) {
        return addChildEntry(child, fromObject, {}, Ownership::ByOwner);
    }
    virtual int addChildEntry(OxDbObjectId, bool /*fromObject*/, VyreAtom, Ownership) { return 0; }
    virtual bool removeChildByKey(VyreAtom) { return false; }
    virtual bool hasChildWithKey(VyreAtom, bool /*includeErased*/) const { return false; }
    // Also moves the object's entry in its parent. 0 when the parent has that key already.
    virtual int setKey(VyreAtom) { return 0; }
    virtual bool removeAllChildren() { return false; }
    virtual int rekeyChild(VyreAtom /*oldKey*/, VyreAtom /*newKey*/) { return 0; }
    // For a child that takes another key. Where another one has got the entry of an erased child, nothing moves.
    bool rekeyEntryOf(OxDbObjectId child, VyreAtom oldKey, VyreAtom newKey) {
        OxDbObjectId present;
        findChildByKey(oldKey, present, true);
        return (child.isErased() && present != child) || rekeyChild(oldKey, newKey) != 0;
    }

    // --- work left for the end of the command (VyreCommandEndedCallbackMgr) ---
    // The object is open for write; it may ask for more updates.
    virtual void commandEndedUpdate(const std::uint64_t& /*context*/, std::uint64_t /*value*/) {}
    virtual void commandEndedNotify(const std::vector<std::uint64_t>& /*values*/) {}
    virtual void commandEndedFinal(const std::uint64_t& /*context*/, std::uint64_t /*value*/) {}
};
