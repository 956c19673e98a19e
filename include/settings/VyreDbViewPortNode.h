#pragma once

#include "settings/tree/VyreDbTreeNode.h"

// These two classes store attributes for groups of viewports. The drawing's viewport root has a child node for each
// layout, or for any other object that is shown in viewports. Each of these nodes contains groups: viewports that share
// the same attributes.
//
//     VyreDbViewPortNode::putViewportInGroup(status, u"Plans", layout, u"Overview", viewport, attributes);

class VyreDbVpGroupNode : public VyreTypedOpen<VyreDbVpGroupNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbVpGroupNode);

    explicit VyreDbVpGroupNode(const CString& name = {}) : name_(name) {}

    // These return `eInvalidInput` if the viewport is null. `addViewport` returns `eAlreadyInGroup` if the viewport
    // already is in the group. The other functions return `eNotInGroup` if it isn't. `settings` replaces the settings
    // of the whole group.
    Quarn::ErrorStatus addViewport(OxDbObjectId viewport, const VyreAttributeBucket& settings);
    Quarn::ErrorStatus removeViewport(OxDbObjectId viewport);
    Quarn::ErrorStatus setViewportSettings(OxDbObjectId viewport, const VyreAttributeBucket& settings);
    // Returns false if the viewport isn't a member.
    bool getViewportSettings(OxDbObjectId viewport, VyreAttributeBucket& settings) const;
    // Return the settings once for each member, and then `eEndOfFile`. Since all members share the same settings, the
    // result is the same each time.
    Quarn::ErrorStatus takeFirstSettings(VyreAttributeBucket& settings);
    Quarn::ErrorStatus takeNextSettings(VyreAttributeBucket& settings);

    const std::vector<OxDbSoftPointerId>& viewports() const { return viewports_; }
    const CString& getName() const { return name_; }
    using VyreDbTreeNode::setName;
    void setName(Quarn::ErrorStatus& status, const CString& name) {
        name_ = name;
        status = Quarn::eOk;
    }

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    Quarn::ErrorStatus checkMember(OxDbObjectId viewport) const;

    CString name_;
    std::vector<OxDbSoftPointerId> viewports_;  // in the order in which they were added
    VyreAttributeBucket settings_;
    std::size_t settingsTaken_ = 0;
};

class VyreDbViewPortNode : public VyreTypedOpen<VyreDbViewPortNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbViewPortNode);

    explicit VyreDbViewPortNode(const CString& name = {}, OxDbObjectId viewport = {}) : viewport_(viewport) {
        texts_[0] = name;
    }

    // Returns the parent of all these nodes.
    static OxDbObjectId getViewportRoot(OxDbDatabase* drawing, bool create);
    // Adds the viewport to a group. Creates the node and the group if necessary, in the drawing that contains `owner`.
    // If a node with this name exists, its owner isn't changed.
    static void putViewportInGroup(Quarn::ErrorStatus& status, const CString& nodeName, OxDbObjectId owner,
                                   const CString& groupName, OxDbObjectId viewport,
                                   const VyreAttributeBucket& settings);
    // Returns the settings of the first group that contains the viewport, or an empty list. The reference is valid
    // until the next call of this or the next function.
    static const VyreAttributeBucket& getGroupAttributes(OxDbObjectId node, OxDbObjectId viewport);
    // Finds the node for the viewport that the context (ViewportScales.h) draws in, and calls `getGroupAttributes` for
    // it.
    static const VyreAttributeBucket& getGroupAttributesForView(OxDbDatabase* drawing, const OxRxObject* context,
                                                                OxDbObjectId viewport);
    // Sets `name` to the name of the node's last group. Returns `eInvalidInput` if the node has no groups. `second` is
    // left unchanged.
    static void getGroupName(Quarn::ErrorStatus& status, OxDbObjectId node, CString& name, CString& second);
    // Appends the result of `getGroupName` for each node of the working drawing. Returns `eInvalidInput` if there are
    // no nodes.
    static void getAllGroupNames(Quarn::ErrorStatus& status, std::vector<CString>& names,
                                 std::vector<CString>& seconds);

    // Changes of these fields aren't recorded for undo and don't mark the drawing as modified.
    const CString& getName() const { return texts_[0]; }
    OxDbObjectId getViewportId() const { return viewport_; }
    Quarn::ErrorStatus setViewportId(OxDbObjectId viewport) {
        viewport_ = viewport;
        return Quarn::eOk;
    }
    using VyreDbTreeNode::setName;
#define VYRE_VIEWPORT_TEXT(name, index)                          \
    void name(Quarn::ErrorStatus& status, const CString& text) { \
        texts_[index] = text;                                    \
        status = Quarn::eOk;                                     \
    }
    VYRE_VIEWPORT_TEXT(setName, 0)
    VYRE_VIEWPORT_TEXT(setText2, 1)
    VYRE_VIEWPORT_TEXT(setText3, 2)
    VYRE_VIEWPORT_TEXT(setText4, 3)
    VYRE_VIEWPORT_TEXT(setText5, 4)
    VYRE_VIEWPORT_TEXT(setText6, 5)
#undef VYRE_VIEWPORT_TEXT

    Quarn::ErrorStatus dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) override;
    Quarn::ErrorStatus dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const override;

private:
    template <class Record>
    Quarn::ErrorStatus file(Record record);

    CString texts_[6];  // the first one is the name
    OxDbSoftPointerId viewport_;
};
