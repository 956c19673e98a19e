#pragma once

#include "settings/tree/VyreDbTreeNode.h"

// A node with a current child, such as the style that new objects get, or the one that the user has chosen last. Styles
// and name templates are derived from this class.
class VyreDbXTreeNode : public VyreTypedOpen<VyreDbXTreeNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbXTreeNode);

    using VyreTypedOpen::VyreTypedOpen;

    // Returns the null id if there is no current child or `usesDefaultChild` is off. If `orFirst` is set, the switch is
    // ignored, and if there is no current child, the first child becomes the current one.
    OxDbObjectId getCurrentChild(bool orFirst) const;

    // Changes of these fields aren't recorded for undo and don't mark the drawing as modified.
    bool usesDefaultChild() const { return usesDefaultChild_; }
    void setUseDefaultChild(bool use) { usesDefaultChild_ = use; }
    void setDefaultChildId(OxDbObjectId child) { defaultChild_ = child; }

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    bool usesDefaultChild_ = true;
    mutable OxDbObjectId defaultChild_;
};

// The same functions for callers that have an id. They return the null id or false if the object isn't a
// VyreDbXTreeNode.
OxDbObjectId getDefaultChildId(OxDbObjectId node, bool orFirst);
bool usesDefaultChild(OxDbObjectId node);
bool setUseDefaultChild(OxDbObjectId node, bool use);
bool setDefaultChildId(OxDbObjectId node, OxDbObjectId child);
