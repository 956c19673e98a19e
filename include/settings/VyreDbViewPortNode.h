#pragma once

#include "settings/tree/VyreDbTreeNode.h"

// Attributes for groups of viewports. All viewports in a group share the same attributes. The groups are children of a
// VyreDbViewPortNode, which belongs to a layout or to another object that is shown in viewports. This example adds a
// viewport to the group "Overview" of the node "Plans", and sets the attributes of that group:
//
//     VyreDbViewPortNode::putViewportInGroup(status, u"Plans", layout, u"Overview", viewport, attributes);

class VyreDbVpGroupNode : public VyreTypedOpen<VyreDbVpGroupNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbVpGroupNode);

    explicit VyreDbVpGroupNode(const CString& name = {}) : name_(name) {}

    // All viewports in the group share one list of settings, so changing the settings of one viewport changes those of
    // all. `addViewport` returns `eAlreadyInGroup` if the group already contains the viewport. The other functions
    // return `eNotInGroup` if it doesn't. They all return `eInvalidInput` if the viewport is null.
    Quarn::ErrorStatus addViewport(OxDbObjectId viewport, const VyreAttributeBucket& settings);
    Quarn::ErrorStatus removeViewport(OxDbObjectId viewport);
    Quarn::ErrorStatus setViewportSettings(OxDbObjectId viewport, const VyreAttributeBucket& settings);
    // Returns false if the group doesn't contain the viewport.
    bool getViewportSettings(OxDbObjectId viewport, VyreAttributeBucket& settings) const;
    // Go through the viewports of this group. Each call sets `settings` to the settings of the next viewport, which are
    // the same for all viewports of a group, or returns `eEndOfFile` if there is no further viewport.
    Quarn::ErrorStatus takeFirstSettings(VyreAttributeBucket& settings);
    Quarn::ErrorStatus takeNextSettings(VyreAttributeBucket& settings);

    const std::vector<OxDbSoftPointerId>& viewports() const { return viewports_; }
    const CString& getName() const { return name_; }
    using VyreDbTreeNode::setName;
    void setName(Quarn::ErrorStatus& status, const CString& name) {
        beginChange();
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

    // Returns the common parent of all VyreDbViewPortNodes in a drawing.
    static OxDbObjectId getViewportRoot(OxDbDatabase* drawing, bool create);
    // Adds `viewport` to the group `groupName` of the node `nodeName`, and sets the settings of this group. A missing
    // node or group is created in the drawing that contains `owner`. A new node belongs to `owner`. An existing node
    // keeps its owner, unless that object no longer exists.
    static void putViewportInGroup(Quarn::ErrorStatus& status, const CString& nodeName, OxDbObjectId owner,
                                   const CString& groupName, OxDbObjectId viewport,
                                   const VyreAttributeBucket& settings);
    // Searches the groups of a node for the viewport, and returns the settings of the first group that contains it.
    // Returns an empty list if no group contains it. The next call of this function or of `getGroupAttributesForView`
    // changes the returned list.
    static const VyreAttributeBucket& getGroupAttributes(OxDbObjectId node, OxDbObjectId viewport);
    // Finds the node that belongs to the viewport in which the graphics of `context` appear (ViewportScales.h). Then
    // calls `getGroupAttributes` with this node and `viewport`. If `drawing` is attached to another drawing, searches
    // the nodes of that drawing, because its viewports show both.
    static const VyreAttributeBucket& getGroupAttributesForView(OxDbDatabase* drawing, const OxRxObject* context,
                                                                OxDbObjectId viewport);
    // Sets `name` to the name of the node's last group. `status` is set to `eInvalidInput` if the node has no groups.
    // `second` is left unchanged.
    static void getGroupName(Quarn::ErrorStatus& status, OxDbObjectId node, CString& name, CString& second);
    // Calls `getGroupName` for each VyreDbViewPortNode of the working drawing, and appends the names to the lists. Sets
    // `status` to `eInvalidInput` if there are no nodes, and stops with the same status at a node without groups.
    static void getAllGroupNames(Quarn::ErrorStatus& status, std::vector<CString>& names,
                                 std::vector<CString>& seconds);

    // The object to which the node belongs: a layout or another object that is shown in viewports.
    OxDbObjectId getViewportId() const { return viewport_; }
    Quarn::ErrorStatus setViewportId(OxDbObjectId viewport) {
        beginChange();
        viewport_ = viewport;
        return Quarn::eOk;
    }
    // The node's name and five other strings. Changing them isn't recorded for undo, and doesn't mark the drawing as
    // modified.
    const CString& getName() const { return texts_[0]; }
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

    CString texts_[6];  // the first string is the name
    OxDbSoftPointerId viewport_;
};
