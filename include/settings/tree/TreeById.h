#pragma once

#include "atoms/VyreAtom.h"
#include "runtime/OxDbObjectId.h"
#include "settings/tree/VyreDbTreeOidList.h"

class OxDbAuditInfo;
class OxTransactionManager;
class VyreDbTreeNode;

// The settings tree for callers that hold ids: each opens the object, asks it (VyreITreeoidObject.h), and closes it.
//
// Objects are nodes and entities, erased ones too. For any other the answer is 0, false or the null id.

VyreAtom getTreeNodeKey(OxDbObjectId object);
// Moves its entry in the parent too; 0 when the parent has that key already.
int setTreeNodeKey(OxDbObjectId object, VyreAtom key);
OxDbObjectId getTreeParentId(OxDbObjectId object);
// The host's owner.
OxDbObjectId getTreeOwnerId(OxDbObjectId object);

// The null id when there is none.
OxDbObjectId findChildByKey(OxDbObjectId object, VyreAtom key, bool includeErased = false);
bool hasChildWithKey(OxDbObjectId object, VyreAtom key, bool includeErased = false);
// These append.
int getChildrenByFilter(OxDbObjectId object, VyreDbTreeOidList& ids, bool includeErased = false,
                        const VyreTreeoidFilter& filter = {});
int getAllDescendants(OxDbObjectId object, VyreDbTreeOidList& ids, bool includeErased = false);
int getAllDescendantIdsById(OxDbObjectId object, std::vector<OxDbObjectId>& ids, bool includeErased = false);

// `owned`: the child decides by its owner, and gets this one when it has none. 0 when the key is taken.
int addChildReference(OxDbObjectId object, OxDbObjectId child, bool owned);
int addChildReferenceEx(OxDbObjectId object, OxDbObjectId child, VyreAtom key, bool owned);
// Only of a node.
int removeChildByKey(OxDbObjectId node, VyreAtom key);
// An erased child keeps its key; now it gives that up.
void freeKeyOfErased(VyreDbTreeNode& node, VyreAtom key);

// --- any object of a drawing ---
OxRxClass* getObjectClass(OxDbObjectId object);
// Its own answer, or why it can't be opened.
Quarn::ErrorStatus auditObject(OxDbObjectId object, OxDbAuditInfo* info);
OxTransactionManager* getIdTransactionManager(OxDbObjectId object);
// The node is upgraded once its drawing has been opened.
void registerNodeId(const VyreDbTreeNode& node);
