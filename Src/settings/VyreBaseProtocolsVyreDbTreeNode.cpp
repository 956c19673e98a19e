#include "settings/VyreBaseProtocolsVyreDbTreeNode.h"

#include "Utils/ModuleText.h"
#include "dbobject/base/VyreProtocolExtensionManager.h"
#include "settings/classes/VyreDbUserDefinedAttribute.h"

VYRE_DEFINE_CLASS(VyreBaseProtocolsVyreDbTreeNode, VyreBaseProtocolsOxRxObject)

static VyreProtocolExtensionManagerT<VyreBaseProtocols, VyreBaseProtocolsVyreDbTreeNode, VyreDbTreeNode> ofTreeNodes(
    vyreResourceModule);

// The cast is safe, because the host uses this extension only for tree nodes.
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
    return node ? nodeOf(node)->objectId() : OxDbObjectId();
}
bool VyreBaseProtocolsVyreDbTreeNode::getDisplayName(OxRxObject* node, CString& name) {
    const auto* const definition = VyreDbUserDefinedAttribute::cast(node);
    return definition ? VyreAttribute::getAttrName(definition->attributeId(), name, true)
                      : VyreBaseProtocolsOxRxObject::getDisplayName(node, name);
}
