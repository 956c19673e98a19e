#pragma once

#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "geometry/OxArray.h"

// Helps to copy nodes of the settings tree into another drawing.
//
// When the host clones an object, it also clones everything that the object refers to by hard pointers. But nodes own
// their children by soft ownership, which the host doesn't follow. This object has hard pointers to the nodes, so they
// are cloned together with it.
class VyreDbTreeNodeCloneHelper
    : public VyreTypedOpen<VyreDbTreeNodeCloneHelper, VyreVersionedFiling<VyreDbTreeNodeCloneHelper, OxDbObject>> {
    VYRE_DECLARE_CLASS(VyreDbTreeNodeCloneHelper);

    // The name of this object among the named objects of the source, and the name of the dictionary in the target to
    // which the clone is added.
    static constexpr char16_t entryName[] = u"__VYRE_CLONE_HELPER_NODE__";
    static constexpr char16_t dictionaryName[] = u"__VYRE_CLONE_HELPER_DICT__";

    // Returns the ids stored in the drawing's helper object, or an empty list if there is none.
    static OxArray<OxDbObjectId> idsOf(const OxDbDatabase& drawing);

    // Appends the node and all nodes below it. Parents come before their children.
    static void gatherSubtree(OxDbObjectId node, OxArray<OxDbObjectId>& ids);

    // Returns the ids in the order in which they were added.
    const OxArray<OxDbObjectId>& getIds() const { return ids_; }

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }
    // Replaces the list by all nodes of the drawing's tree. Parents come before their children.
    virtual void addAllTreeNodes();
    // Ignores the null id.
    virtual void addTreeNode(OxDbObjectId id);

private:
    OxArray<OxDbObjectId> ids_;
};

extern template class VyreVersionedFiling<VyreDbTreeNodeCloneHelper, OxDbObject>;
