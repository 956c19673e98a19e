#pragma once

#include "settings/tree/VyreDbTreeNode.h"

// A node with a current child: the one that new objects get, or that the user chose last. Styles and name templates are
// such nodes.
class VyreDbXTreeNode : public VyreTypedOpen<VyreDbXTreeNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbXTreeNode);

    using VyreTypedOpen::VyreTypedOpen;

    // Null for none, and while the node doesn't use it. `orFirst`: then the first child of all, which becomes the
    // current one.
    OxDbObjectId getCurrentChild(bool orFirst) const;

    // Plain fields: changes aren't undone, and don't count as a modification.
    bool usesDefaultChild() const { return usesDefaultChild_; }
    void setUseDefaultChild(bool use) { usesDefaultChild_ = use; }
    void setDefaultChildId(OxDbObjectId child) { defaultChild_ = child; }

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    bool usesDefaultChild_ = true;
    mutable OxDbObjectId defaultChild_;
};

// By id: the null id, or false, for any object that isn't such a node.
OxDbObjectId getDefaultChildId(OxDbObjectId node, bool orFirst);
bool usesDefaultChild(OxDbObjectId node);
bool setUseDefaultChild(OxDbObjectId node, bool use);
bool setDefaultChildId(OxDbObjectId node, OxDbObjectId child);
