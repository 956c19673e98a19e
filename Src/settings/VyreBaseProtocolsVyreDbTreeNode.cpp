/*
 * Answers the protocol queries for tree nodes. A static manager registers the functions for the
 * node class, and each function casts the object it gets and answers from the node itself. Only
 * the display name has a second source, the base class.
 */
#include "settings/VyreBaseProtocolsVyreDbTreeNode.h"

#include "Utils/ModuleText.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "settings/classes/VyreDbUserDefinedAttribute.h"

VYRE_DEFINE_CLASS(VyreBaseProtocolsVyreDbTreeNode, VyreBaseProtocolsOxRxObject)

static VyreProtocolExtensionManagerT<VyreBaseProtocols, VyreBaseProtocolsVyreDbTreeNode, VyreDbTreeNode> ofTreeNodes(
    vyreResourceModule);

// The host passes only tree nodes to the functions in this file, so the cast is safe.
static VyreDbTreeNode* nodeOf(OxRxObject* object) {
    return static_cast<VyreDbTreeNode*>(object);
}

IVyreAttributeBin* VyreBaseProtocolsVyreDbTreeNode::getAttributeBin(OxRxObject* node) {
    return nodeOf(node);
}
VyreITreeoidObject* VyreBaseProtocolsVyreDbTreeNode::getTreeoidObject(OxRxObject* node) {
    return nodeOf(node);
}
OxDbObjectId VyreBaseProtocolsVyreDbTreeNode::getPaletteObjectId(OxRxObject* node) {
    // A null node gives the null id here. The two functions above need no check, because
    // static_cast keeps a null pointer null.
    return node ? nodeOf(node)->objectId() : OxDbObjectId();
}
bool VyreBaseProtocolsVyreDbTreeNode::getDisplayName(OxRxObject* node, CString& name) {
    const auto* const definition = VyreDbUserDefinedAttribute::cast(node);
    return definition ? VyreAttribute::getAttrName(definition->attributeId(), name, true)
                      : VyreBaseProtocolsOxRxObject::getDisplayName(node, name);
}
