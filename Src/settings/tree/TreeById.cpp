/*
 * Lets callers work with tree objects by id, without opening them themselves. Most functions pass
 * a small lambda to `ask` or `change`, which open the object for reading or writing, check that it
 * belongs to the tree and run the lambda on its tree interface. The functions at the end open
 * objects of any class, or need none opened.
 */
#include "settings/tree/TreeById.h"

#include "attributes/GeneralAttributes.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"  // entities are part of the tree
#include "frame/base/VyreBaseServices.h"
#include "settings/base/VyreBaseProtocols.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "settings/tree/VyreTreeoidObjectPointer.h"

static bool isTreeObject(OxDbObjectId id) {
    return id.isKindOf(VyreDbTreeNode::desc()) || id.isKindOf(VyreDbEntity::desc());
}

static VyreITreeoidObject* treeObjectOf(OxDbObject* object) {
    VyreBaseProtocols* const protocols = VyreBaseProtocols::of(object);
    return protocols ? protocols->getTreeoidObject(object) : nullptr;
}

// An id outside the tree is replaced by a null id, so its object isn't opened. `treeObject_` is
// computed from `object_`, so `object_` must be declared first in the class.
VyreTreeoidObjectPointer::VyreTreeoidObjectPointer(OxDbObjectId id, OxDb::OpenMode mode)
    : object_(isTreeObject(id) ? id : OxDbObjectId(), mode, true), treeObject_(treeObjectOf(object_.get())) {}

// Null for tree objects that aren't a `VyreDbTreeNode`.
VyreDbTreeNode* VyreTreeoidObjectPointer::node() const {
    return VyreDbTreeNode::cast(object_.get());
}

// Opens the object and returns the result of `call` for it. If the object isn't part of the tree, returns 0, false or
// null.
template <class Call>
static auto ask(OxDbObjectId id, OxDb::OpenMode mode, Call&& call) {
    // The object is held open only until `ask` returns, so `call` must return a value, not a
    // reference into the object.
    const VyreTreeoidObjectPointer object(id, mode);
    // `decltype` merely finds the result type here; it doesn't run `call`.
    return object ? call(*object.get()) : decltype(call(*object.get()))();
}
template <class Call>
static auto ask(OxDbObjectId id, Call&& call) {
    return ask(id, OxDb::kForRead, call);
}
template <class Call>
static auto change(OxDbObjectId id, Call&& call) {
    return ask(id, OxDb::kForWrite, call);
}
using Object = VyreITreeoidObject;

VyreAtom getTreeNodeKey(OxDbObjectId id) {
    return ask(id, [](Object& object) { return object.getAtom(kGeneralName); });
}
int setTreeNodeKey(OxDbObjectId id, VyreAtom key) {
    return change(id, [&](Object& object) { return object.setKey(key); });
}
OxDbObjectId getTreeParentId(OxDbObjectId id) {
    return ask(id, [](Object& object) { return object.getParentId(); });
}
OxDbObjectId getTreeOwnerId(OxDbObjectId id) {
    return ask(id, [](Object& object) { return object.ownerId(); });
}

OxDbObjectId findChildByKey(OxDbObjectId id, VyreAtom key, bool includeErased) {
    return ask(id, [&](Object& object) {
        OxDbObjectId child;
        // The method's result is ignored: `child` starts as a null id and stays so unless the
        // method sets it.
        object.findChildByKey(key, child, includeErased);
        return child;
    });
}
bool hasChildWithKey(OxDbObjectId id, VyreAtom key, bool includeErased) {
    return ask(id, [&](Object& object) { return object.hasChildWithKey(key, includeErased); });
}
int getChildrenByFilter(OxDbObjectId id, VyreDbTreeOidList& ids, bool includeErased, const VyreTreeoidFilter& filter) {
    return ask(id, [&](Object& object) { return object.getChildren(ids, includeErased, filter); });
}
int getAllDescendants(OxDbObjectId id, VyreDbTreeOidList& ids, bool includeErased) {
    return ask(id, [&](Object& object) { return object.getAllDescendants(ids, includeErased); });
}
// `TreeCopy::copyBranchesOfProxies` passes a list that already has entries and goes on using them,
// so the ids must be appended.
int getAllDescendantIdsById(OxDbObjectId id, std::vector<OxDbObjectId>& ids, bool includeErased) {
    return ask(id, [&](Object& object) { return object.getAllDescendantIds(ids, includeErased); });
}

// Without a key, this calls the method `addChildReferenceEx`; the function with a key calls
// `addChildReference`. The method takes `owned` before the key.
int addChildReference(OxDbObjectId id, OxDbObjectId child, bool owned) {
    return change(id, [&](Object& object) { return object.addChildReferenceEx(child, owned); });
}
int addChildReferenceEx(OxDbObjectId id, OxDbObjectId child, VyreAtom key, bool owned) {
    return change(id, [&](Object& object) { return object.addChildReference(child, owned, key); });
}
int removeChildByKey(OxDbObjectId id, VyreAtom key) {
    const VyreTreeoidObjectPointer object(id, OxDb::kForWrite);
    // The test comes first because `object->` must not be used if nothing was opened. It also
    // limits removal to real tree nodes.
    return object.node() && object->removeChildByKey(key);
}

// Makes `key` available for a new child if just an erased child holds it. A live child with this
// key is left alone. `node` must be open for write.
void freeKeyOfErased(VyreDbTreeNode& node, VyreAtom key) {
    if (node.hasChildWithKey(key, true) && !node.hasChildWithKey(key, false)) node.removeChildByKey(key);
}

OxRxClass* getObjectClass(OxDbObjectId id) {
    const SmartObject<OxDbObject> object(id);
    return object ? object->isA() : nullptr;
}
Quarn::ErrorStatus auditObject(OxDbObjectId id, OxDbAuditInfo* info) {
    const SmartObject<OxDbObject> object(id, OxDb::kForWrite);
    // If the object can't be opened, the caller gets the reason from the pointer's status.
    return object ? object->audit(info) : object.status();
}
OxTransactionManager* getIdTransactionManager(OxDbObjectId id) {
    return id.database() ? id.database()->transactionManager() : nullptr;
}
void registerNodeId(const VyreDbTreeNode& node) {
    if (VyreBaseServices* const services = getVyreBaseServices()) services->registerObjectId(node.objectId());
}
