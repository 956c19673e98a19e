#pragma once

#include "atoms/VyreAtom.h"
#include "runtime/OxDbObjectId.h"
#include "settings/tree/VyreDbTreeOidList.h"

class OxDbAuditInfo;
class OxTransactionManager;
class VyreDbTreeNode;

// Functions of VyreITreeoidObject for callers that only know the id of an object. Each function opens the object, calls
// the function of the object, and closes the object again.
//
// The object may be a node of the settings tree or an entity of the product, and may be erased. For all other objects,
// the functions return 0, false or the null id.

VyreAtom getTreeNodeKey(OxDbObjectId object);
// Changes the key that the object stores, and the key by which the parent finds the object. Returns 0 if the parent
// already has a child with the new key.
int setTreeNodeKey(OxDbObjectId object, VyreAtom key);
OxDbObjectId getTreeParentId(OxDbObjectId object);
// Returns the object that owns this one in the drawing. For an entity, this is its block, not its parent in the tree.
OxDbObjectId getTreeOwnerId(OxDbObjectId object);

// Returns the null id if the object has no child with this key.
OxDbObjectId findChildByKey(OxDbObjectId object, VyreAtom key, bool includeErased = false);
bool hasChildWithKey(OxDbObjectId object, VyreAtom key, bool includeErased = false);
// Append the children, or all descendants, to `ids`.
int getChildrenByFilter(OxDbObjectId object, VyreDbTreeOidList& ids, bool includeErased = false,
                        const VyreTreeoidFilter& filter = {});
int getAllDescendants(OxDbObjectId object, VyreDbTreeOidList& ids, bool includeErased = false);
int getAllDescendantIdsById(OxDbObjectId object, std::vector<OxDbObjectId>& ids, bool includeErased = false);

// Add a child to the object. Return 0 if another child already has the same key. If `owned` is set, the child also
// stores the object as its parent: see VyreITreeoidObject::addChildReference.
int addChildReference(OxDbObjectId object, OxDbObjectId child, bool owned);
int addChildReferenceEx(OxDbObjectId object, OxDbObjectId child, VyreAtom key, bool owned);
// Returns 0 if the node has no child with this key, or if `node` is an entity.
int removeChildByKey(OxDbObjectId node, VyreAtom key);
// If the child with this key is erased, removes it from the node, so that a new child can get the key.
void freeKeyOfErased(VyreDbTreeNode& node, VyreAtom key);

// --- for any object of a drawing ---
OxRxClass* getObjectClass(OxDbObjectId object);
// Returns the result of the object's function `audit`, or the status that says why the object can't be opened.
Quarn::ErrorStatus auditObject(OxDbObjectId object, OxDbAuditInfo* info);
OxTransactionManager* getIdTransactionManager(OxDbObjectId object);
// Requests that the node is upgraded to the current format. The upgrade runs when the whole drawing has been read.
void registerNodeId(const VyreDbTreeNode& node);
