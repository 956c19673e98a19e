/*
 * Keeps a list of settings tree node ids in one database object and files them as hard pointers.
 * The list is filled by addTreeNode or addAllTreeNodes while the object is open for write, and
 * idsOf finds the object through a drawing's named objects dictionary and returns a copy of the
 * list.
 */
#include "settings/tree/VyreDbTreeNodeCloneHelper.h"

#include "Utils/ModuleText.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "settings/tree/VyreDbTreeNode.h"

VYRE_DEFINE_CLASS(VyreDbTreeNodeCloneHelper, OxDbObject, .creator = oxrxCreate<VyreDbTreeNodeCloneHelper>,
                  .dxfName = u"VYRE_TREE_NODE_CLONE_HELPER", .module = vyreResourceModule)
template class VyreVersionedFiling<VyreDbTreeNodeCloneHelper, OxDbObject>;

// A dictionary that can't be opened gives a null id, so idsOf can nest two lookups without a check
// between them.
static OxDbObjectId entryOf(OxDbObjectId dictionary, const char16_t* name) {
    const SmartObject<OxDbDictionary> opened(dictionary);
    OxDbObjectId id;
    if (opened) opened->getAt(name, id);
    return id;
}

OxArray<OxDbObjectId> VyreDbTreeNodeCloneHelper::idsOf(const OxDbDatabase& drawing) {
    const OxDbObjectId named = drawing.namedObjectsDictionaryId();
    OxDbObjectId id = entryOf(named, entryName);
    // An entry directly in the named objects dictionary wins over one in the nested dictionary.
    if (id.isNull()) id = entryOf(entryOf(named, dictionaryName), entryName);
    const SmartObject<VyreDbTreeNodeCloneHelper> helper(id);
    return helper ? helper->ids_ : OxArray<OxDbObjectId>();
}

void VyreDbTreeNodeCloneHelper::addTreeNode(OxDbObjectId id) {
    assertWriteEnabled();
    if (!id.isNull()) ids_.append(id);
}

void VyreDbTreeNodeCloneHelper::addAllTreeNodes() {
    assertWriteEnabled();
    ids_.removeAll();
    gatherSubtree(VyreDbTreeNode::getRootNode(database(), false), ids_);
}

// Appends to `ids` without clearing it: first the top node, then the descendants that open as tree
// nodes. If the top doesn't open, nothing is added.
void VyreDbTreeNodeCloneHelper::gatherSubtree(OxDbObjectId top, OxArray<OxDbObjectId>& ids) {
    const SmartObject<VyreDbTreeNode> opened(top);
    if (!opened) return;
    VyreDbTreeOidList descendants;
    opened->getAllDescendants(descendants, false);
    ids.append(top);
    for (const OxDbObjectId id : descendants)
        if (const SmartObject<VyreDbTreeNode> node(id); node) ids.append(id);
}

Quarn::ErrorStatus VyreDbTreeNodeCloneHelper::dwgInFieldsVersioned(OxDbDwgFiler* filer, int) {
    ids_.removeAll();
    // The count precedes the ids, as dwgOutFieldsVersioned writes them: two nodes are filed as 2,
    // id, id. If reading an id fails, the ids read before it stay in the list.
    std::uint32_t count = 0;
    for (filer->readUInt32(count); count; --count) {
        OxDbHardPointerId id;
        if (const auto status = filer->readHardPointerId(id)) return status;
        ids_.append(id);
    }
    return filer->filerStatus();
}

Quarn::ErrorStatus VyreDbTreeNodeCloneHelper::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int) const {
    filer->writeUInt32(static_cast<std::uint32_t>(ids_.length()));
    for (const OxDbObjectId id : ids_) filer->writeHardPointerId(id);
    return filer->filerStatus();
}
