#pragma once

#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "geometry/OxArray.h"

// Helps to copy nodes of the settings tree into another drawing.
//
// When the host clones an object, it also clones all objects to which that object has hard pointers. But a node has
// only soft references to its children, which the host doesn't follow. So an object of this class is given hard
// pointers to all nodes that must be copied, and is then cloned itself.
class VyreDbTreeNodeCloneHelper
    : public VyreTypedOpen<VyreDbTreeNodeCloneHelper, VyreVersionedFiling<VyreDbTreeNodeCloneHelper, OxDbObject>> {
    VYRE_DECLARE_CLASS(VyreDbTreeNodeCloneHelper);

    // In the source drawing, this object is stored under the name `entryName` in the drawing's dictionary of named
    // objects. In the target, its clone is stored in a dictionary with the name `dictionaryName`.
    static constexpr char16_t entryName[] = u"__VYRE_CLONE_HELPER_NODE__";
    static constexpr char16_t dictionaryName[] = u"__VYRE_CLONE_HELPER_DICT__";

    // Returns the ids of the nodes that the drawing's helper object lists, or an empty list if the drawing has no such
    // object.
    static OxArray<OxDbObjectId> idsOf(const OxDbDatabase& drawing);

    // Appends the ids of the node and of all nodes below it. Parents come before their children.
    static void gatherSubtree(OxDbObjectId node, OxArray<OxDbObjectId>& ids);

    // Returns the ids in the order in which they were added.
    const OxArray<OxDbObjectId>& getIds() const { return ids_; }

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }
    // Replaces the ids in this object by those of all nodes in the drawing's tree. Parents come before their children.
    virtual void addAllTreeNodes();
    // Ignores the null id.
    virtual void addTreeNode(OxDbObjectId id);

private:
    OxArray<OxDbObjectId> ids_;
};

extern template class VyreVersionedFiling<VyreDbTreeNodeCloneHelper, OxDbObject>;
