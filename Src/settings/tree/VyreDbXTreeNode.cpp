/*
 * Adds a remembered current child to a tree node, and files it after the data of the base class.
 * The free functions at the end open a node by its id and pass the call on; if the id doesn't open
 * as this class, they return a null id or false.
 */
#include "settings/tree/VyreDbXTreeNode.h"

#include "Utils/ModuleText.h"
#include "filers/OxDbDwgFiler.h"

VYRE_DEFINE_CLASS(VyreDbXTreeNode, VyreDbTreeNode, .creator = oxrxCreate<VyreDbXTreeNode>,
                  .dxfName = u"VYRE_XTREE_NODE", .module = vyreResourceModule)

OxDbObjectId VyreDbXTreeNode::getCurrentChild(bool orFirst) const {
    assertReadEnabled();
    // The flag only matters without `orFirst`. With `orFirst`, a stored child is returned even if
    // usesDefaultChild_ is false.
    if (!orFirst && !usesDefaultChild_) return {};
    if (!defaultChild_.isNull() && !defaultChild_.isErased()) return defaultChild_;
    if (!orFirst) return {};
    // Remembers the first child although the node is only open for read. Later calls return this
    // child even if another one has become the first, until it is erased or replaced.
    if (const OxDbObjectId first = firstChild(); !first.isNull()) return defaultChild_ = first;
    return {};
}

Quarn::ErrorStatus VyreDbXTreeNode::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    // The fields of the base class come first in the filed data, and the node's children must be
    // known before hasChildId is called below.
    VyreDbTreeNode::dwgInFieldsVersioned(filer, version);
    std::uint32_t use = usesDefaultChild_;
    filer->readUInt32(use);
    usesDefaultChild_ = use != 0;
    OxDbSoftPointerId child;
    // If a copied node doesn't keep this child, defaultChild_ retains the value that it had
    // before.
    const auto status = filer->readSoftPointerId(child);
    // The current child must be one of the children that this node keeps.
    if (!isCopiedOver(filer) || hasChildId(child, false)) defaultChild_ = child;
    return status;
}

Quarn::ErrorStatus VyreDbXTreeNode::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    VyreDbTreeNode::dwgOutFieldsVersioned(filer, version);
    filer->writeUInt32(usesDefaultChild_);
    return filer->writeSoftPointerId(defaultChild_);
}

OxDbObjectId getDefaultChildId(OxDbObjectId id, bool orFirst) {
    const SmartObject<VyreDbXTreeNode> node(id);
    return node ? node->getCurrentChild(orFirst) : OxDbObjectId();
}
bool usesDefaultChild(OxDbObjectId id) {
    const SmartObject<VyreDbXTreeNode> node(id);
    return node && node->usesDefaultChild();
}
bool setUseDefaultChild(OxDbObjectId id, bool use) {
    const SmartObject<VyreDbXTreeNode> node(id, OxDb::kForWrite);
    if (node) node->setUseDefaultChild(use);
    return bool(node);
}
bool setDefaultChildId(OxDbObjectId id, OxDbObjectId child) {
    const SmartObject<VyreDbXTreeNode> node(id, OxDb::kForWrite);
    if (node) node->setDefaultChildId(child);
    return bool(node);
}
