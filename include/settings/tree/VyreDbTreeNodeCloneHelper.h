#pragma once

#include "dbobject/base/TypedOpen.h"
#include "dbobject/base/VersionedFiling.h"
#include "frame/base/ClassRegistration.h"
#include "geometry/OxArray.h"

// Carries nodes of the settings tree into another drawing.
//
// The host's cloning follows hard pointers but not the soft ownership by which nodes have their children. This object
// points to the nodes hard: when it is cloned, they come along.
class VyreDbTreeNodeCloneHelper
    : public VyreTypedOpen<VyreDbTreeNodeCloneHelper, VyreVersionedFiling<VyreDbTreeNodeCloneHelper, OxDbObject>> {
    VYRE_DECLARE_CLASS(VyreDbTreeNodeCloneHelper);

    // Its name among the named objects of the source, and the dictionary of the target that the clone lies in.
    static constexpr char16_t entryName[] = u"__VYRE_CLONE_HELPER_NODE__";
    static constexpr char16_t dictionaryName[] = u"__VYRE_CLONE_HELPER_DICT__";

    // The ids of the drawing's helper, wherever it lies; none without one.
    static OxArray<OxDbObjectId> idsOf(const OxDbDatabase& drawing);

    // Appends the node and all nodes below it, each before its children.
    static void gatherSubtree(OxDbObjectId node, OxArray<OxDbObjectId>& ids);

    // In the order of adding.
    const OxArray<OxDbObjectId>& getIds() const { return ids_; }

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;
    Quarn::ErrorStatus dxfInFieldsVersioned(OxDbDxfFiler*, int) override { return Quarn::eNotImplementedYet; }
    Quarn::ErrorStatus dxfOutFieldsVersioned(OxDbDxfFiler*, int) const override { return Quarn::eNotImplementedYet; }
    // The whole tree of its drawing in place of what it had: each node before its children.
    virtual void addAllTreeNodes();
    // Null adds nothing.
    virtual void addTreeNode(OxDbObjectId id);

private:
    OxArray<OxDbObjectId> ids_;
};

extern template class VyreVersionedFiling<VyreDbTreeNodeCloneHelper, OxDbObject>;
