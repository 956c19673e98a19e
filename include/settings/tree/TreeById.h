#pragma once

#include "atoms/VyreAtom.h"
#include "runtime/OxDbObjectId.h"
#include "settings/tree/VyreDbTreeOidList.h"

class OxDbAuditInfo;
class OxTransactionManager;
class VyreDbTreeNode;

// Access to the settings tree for callers that have an id. Each function opens the object, calls the function of
// VyreITreeoidObject, and closes the object.
//
// The object may be a node or a product entity, even an erased one. For all other objects, the functions return 0,
// false or the null id.

VyreAtom getTreeNodeKey(OxDbObjectId object);
// Also renames the entry in the parent. Returns 0 if the parent already has that key.
int setTreeNodeKey(OxDbObjectId object, VyreAtom key);
OxDbObjectId getTreeParentId(OxDbObjectId object);
// Returns the owner in the drawing. For an entity, this is its block, not its parent in the tree.
OxDbObjectId getTreeOwnerId(OxDbObjectId object);

// Returns the null id if there is no such child.
OxDbObjectId findChildByKey(OxDbObjectId object, VyreAtom key, bool includeErased = false);
bool hasChildWithKey(OxDbObjectId object, VyreAtom key, bool includeErased = false);
// These append to the list.
int getChildrenByFilter(OxDbObjectId object, VyreDbTreeOidList& ids, bool includeErased = false,
                        const VyreTreeoidFilter& filter = {});
int getAllDescendants(OxDbObjectId object, VyreDbTreeOidList& ids, bool includeErased = false);
int getAllDescendantIdsById(OxDbObjectId object, std::vector<OxDbObjectId>& ids, bool includeErased = false);

// Add an entry for the child. If `owned` is set, the object is also recorded as the child's parent: see
// VyreITreeoidObject::addChildReference. Return 0 if the key is taken.
int addChildReference(OxDbObjectId object, OxDbObjectId child, bool owned);
int addChildReferenceEx(OxDbObjectId object, OxDbObjectId child, VyreAtom key, bool owned);
// Works only for nodes, not for entities.
int removeChildByKey(OxDbObjectId node, VyreAtom key);
// Removes the entry of an erased child, which would otherwise keep its key.
void freeKeyOfErased(VyreDbTreeNode& node, VyreAtom key);

// --- for any object of a drawing ---
OxRxClass* getObjectClass(OxDbObjectId object);
// Returns the result of the object's `audit`, or the status if it can't be opened.
Quarn::ErrorStatus auditObject(OxDbObjectId object, OxDbAuditInfo* info);
OxTransactionManager* getIdTransactionManager(OxDbObjectId object);
// Registers the node for an upgrade, which runs when the whole drawing has been read.
void registerNodeId(const VyreDbTreeNode& node);
