#pragma once

#include "settings/tree/VyreDbTreeNode.h"

// Attributes for groups of viewports. Below the drawing's viewport root hang nodes, each for one layout or other object
// that is looked at, and below these groups: the viewports that share some attributes.
//
//     VyreDbViewPortNode::putViewportInGroup(status, u"Plans", layout, u"Overview", viewport, attributes);

class VyreDbVpGroupNode : public VyreTypedOpen<VyreDbVpGroupNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbVpGroupNode);

    explicit VyreDbVpGroupNode(const CString& name = {}) : name_(name) {}

    // All three: `eInvalidInput` for the null id; `eAlreadyInGroup` for a viewport that is a member already,
    // `eNotInGroup` for one that isn't. The given settings become those of the whole group.
    Quarn::ErrorStatus addViewport(OxDbObjectId viewport, const VyreAttributeBucket& settings);
    Quarn::ErrorStatus removeViewport(OxDbObjectId viewport);
    Quarn::ErrorStatus setViewportSettings(OxDbObjectId viewport, const VyreAttributeBucket& settings);
    // False for a viewport that isn't a member.
    bool getViewportSettings(OxDbObjectId viewport, VyreAttributeBucket& settings) const;
    // The settings, once for each member; `eEndOfFile` behind the last one.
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
    std::vector<OxDbSoftPointerId> viewports_;  // in the order of adding
    VyreAttributeBucket settings_;
    std::size_t settingsTaken_ = 0;
};

class VyreDbViewPortNode : public VyreTypedOpen<VyreDbViewPortNode, VyreDbTreeNode> {
    VYRE_DECLARE_CLASS(VyreDbViewPortNode);

    explicit VyreDbViewPortNode(const CString& name = {}, OxDbObjectId viewport = {}) : viewport_(viewport) {
        texts_[0] = name;
    }

    // The container of all such nodes.
    static OxDbObjectId getViewportRoot(OxDbDatabase* drawing, bool create);
    // Makes the node and the group where they are missing. A node that is there keeps its owner. They belong to the
    // drawing of the owner.
    static void putViewportInGroup(Quarn::ErrorStatus& status, const CString& nodeName, OxDbObjectId owner,
                                   const CString& groupName, OxDbObjectId viewport,
                                   const VyreAttributeBucket& settings);
    // The settings of the first group that has the viewport; empty without one. Valid until the next call of either.
    static const VyreAttributeBucket& getGroupAttributes(OxDbObjectId node, OxDbObjectId viewport);
    // Of the first node whose object is the one that the context (ViewportScales.h) draws for.
    static const VyreAttributeBucket& getGroupAttributesForView(OxDbDatabase* drawing, const OxRxObject* context,
                                                                OxDbObjectId viewport);
    // The last group's name; `eInvalidInput` without groups. The second text stays as it is.
    static void getGroupName(Quarn::ErrorStatus& status, OxDbObjectId node, CString& name, CString& second);
    // One of each node in the working drawing; `eInvalidInput` without any.
    static void getAllGroupNames(Quarn::ErrorStatus& status, std::vector<CString>& names,
                                 std::vector<CString>& seconds);

    // Plain fields: changes aren't undone, and don't count as a modification.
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

    CString texts_[6];  // the name first
    OxDbSoftPointerId viewport_;
};
