#pragma once

#include "settings/tree/VyreDbTreeNode.h"

// A node that remembers one of its children as the current one: the style that new objects get, for example, or the
// style that the user has chosen last. Styles and name templates are derived from this class.
class VyreDbXTreeNode : public VyreTypedOpen<VyreDbXTreeNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbXTreeNode);

    using VyreTypedOpen::VyreTypedOpen;

    // Returns the current child. Returns the null id if there is none, or if `usesDefaultChild` returns false. If
    // `orFirst` is set, ignores `usesDefaultChild`, and makes the first child the current one if there is none.
    OxDbObjectId getCurrentChild(bool orFirst) const;

    // `usesDefaultChild` says whether `getCurrentChild(false)` returns the current child or the null id. Changing this,
    // or the current child itself, isn't recorded for undo and doesn't mark the drawing as modified.
    bool usesDefaultChild() const { return usesDefaultChild_; }
    void setUseDefaultChild(bool use) { usesDefaultChild_ = use; }
    void setDefaultChildId(OxDbObjectId child) { defaultChild_ = child; }

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    bool usesDefaultChild_ = true;
    mutable OxDbObjectId defaultChild_;
};

// Functions of VyreDbXTreeNode for callers that only know the id of a node. They return the null id or false if the
// object has another class.
OxDbObjectId getDefaultChildId(OxDbObjectId node, bool orFirst);
bool usesDefaultChild(OxDbObjectId node);
bool setUseDefaultChild(OxDbObjectId node, bool use);
bool setDefaultChildId(OxDbObjectId node, OxDbObjectId child);
