/*
 * Keeps groups of viewports with shared settings in the drawing's settings tree. Below a container
 * for viewports there are named nodes, each tied to one owning viewport, and below each node there
 * are named groups that list member viewports. Writing goes down this path and creates what is
 * missing. Reading starts from the viewport being drawn, finds its node and takes the settings of
 * the first group that contains the requested viewport.
 */
#include "settings/VyreDbViewPortNode.h"

#include <algorithm>

#include "Utils/BlockHelpers.h"
#include "Utils/ModuleText.h"
#include "dbobject/base/RecordFields.h"
#include "frame/base/VyreUndoDisabler.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/ViewportScales.h"
#include "settings/tree/TreeById.h"

using Quarn::ErrorStatus;
using Group = VyreDbVpGroupNode;
using Node = VyreDbViewPortNode;

VYRE_DEFINE_CLASS(VyreDbVpGroupNode, VyreDbTreeNode, .creator = oxrxCreate<VyreDbVpGroupNode>,
                  .dxfName = u"VYRE_VIEWPORT_GROUP_NODE", .module = vyreResourceModule)
VYRE_DEFINE_CLASS(VyreDbViewPortNode, VyreDbTreeNode, .creator = oxrxCreate<VyreDbViewPortNode>,
                  .dxfName = u"VYRE_VIEWPORT_NODE", .module = vyreResourceModule)

static constexpr std::uint32_t kViewportsKey = 38;

// An id that leads to an object of another class gives eNotThatKindOfClass. Other statuses pass
// through unchanged.
static ErrorStatus statusOf(const SmartObject<Group>& group) {
    return group.status() == Quarn::eWrongObjectType ? Quarn::eNotThatKindOfClass : group.status();
}

// --- groups ---

ErrorStatus Group::checkMember(OxDbObjectId viewport) const {
    if (viewport.isNull()) return Quarn::eInvalidInput;
    return std::ranges::count(viewports_, viewport) ? Quarn::eOk : Quarn::eNotInGroup;
}

// Here eNotInGroup is the good case. For a member, checkMember() returns eOk, which becomes
// eAlreadyInGroup, and a null id keeps its eInvalidInput.
ErrorStatus Group::addViewport(OxDbObjectId viewport, const VyreAttributeBucket& settings) {
    const auto status = checkMember(viewport);
    if (status != Quarn::eNotInGroup) return status ? status : Quarn::eAlreadyInGroup;
    beginChange();
    // The viewport must be in the list before the next call, because setViewportSettings() rejects
    // viewports that aren't members.
    viewports_.push_back(viewport);
    return setViewportSettings(viewport, settings);
}

ErrorStatus Group::removeViewport(OxDbObjectId viewport) {
    if (const auto status = checkMember(viewport)) return status;
    beginChange();
    std::erase(viewports_, viewport);
    return Quarn::eOk;
}

// Copies only the values of the settings. The copy isn't linked to the drawing, because the caller may keep it after
// the drawing has been closed.
static void copySettings(VyreAttributeBucket& to, const VyreAttributeBucket& from) {
    // Without this check, removeAll() would empty the source before it is copied.
    if (&to == &from) return;
    to.removeAll();
    to.copyAttributesFrom(from);
}

// The group has a single bucket for all its members, so settings passed for one viewport replace
// those of the others too. The viewport only serves to check membership.
ErrorStatus Group::setViewportSettings(OxDbObjectId viewport, const VyreAttributeBucket& settings) {
    if (const auto status = checkMember(viewport)) return status;
    beginChange();
    copySettings(settings_, settings);
    return Quarn::eOk;
}

// If the viewport isn't a member, returns false and leaves `settings` unchanged.
bool Group::getViewportSettings(OxDbObjectId viewport, VyreAttributeBucket& settings) const {
    if (checkMember(viewport)) return false;
    copySettings(settings, settings_);
    return true;
}

// Starts a pass that yields the settings once for each member. In a group of two viewports, this
// call and one takeNextSettings() succeed, and the following one returns eEndOfFile. The position
// is stored in the group, so two passes can't run side by side.
ErrorStatus Group::takeFirstSettings(VyreAttributeBucket& settings) {
    settingsTaken_ = 0;
    return takeNextSettings(settings);
}

ErrorStatus Group::takeNextSettings(VyreAttributeBucket& settings) {
    if (settingsTaken_ >= viewports_.size()) return Quarn::eEndOfFile;
    ++settingsTaken_;
    copySettings(settings, settings_);
    return Quarn::eOk;
}

// Shared by reading and writing, so that the order of the fields can't differ between them.
static ErrorStatus fileGroup(auto record, auto& name, auto& viewports, auto& settings) {
    record.value(name);
    record.value(viewports);
    return record.value(settings);
}

ErrorStatus Group::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    if (const auto status = VyreDbTreeNode::dwgOutFieldsVersioned(filer, version)) return status;
    return fileGroup(VyreRecordFields<FieldWriter>(filer, version), name_, viewports_, settings_);
}

ErrorStatus Group::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    if (const auto status = VyreDbTreeNode::dwgInFieldsVersioned(filer, version)) return status;
    return fileGroup(VyreRecordFields<FieldReader>(filer, version), name_, viewports_, settings_);
}

// --- nodes ---

OxDbObjectId Node::getViewportRoot(OxDbDatabase* drawing, bool create) {
    const OxDbObjectId root = getRootNode(drawing, create);
    const OxDbObjectId present = ::findChildByKey(root, kViewportsKey);
    if (!present.isNull() || !create) return present;
    // Stands after the early return, so it takes effect only when a container is really added.
    const VyreUndoDisabler undisturbed(drawing);
    auto container = std::make_unique<Node>();
    container->setOwnKey(kViewportsKey);
    return addNode(root, std::move(container));
}

// Returns the child of `parent` with the name `name`. If there is none, creates it.
template <class Child, class... Arguments>
static OxDbObjectId childNamed(OxDbObjectId parent, const CString& name, Arguments... arguments) {
    auto child = std::make_unique<Child>(name, arguments...);
    // The key comes from the name alone, so equal names below one parent have equal keys.
    child->setOwnKey(VyreAtom::findOrCreate(name, {}));
    return VyreDbTreeNode::addNode(parent, std::move(child));
}

// Finds or creates the node and the group, then adds the viewport. The tree is the one in the
// owner's drawing, so a null owner is rejected at the start.
void Node::putViewportInGroup(ErrorStatus& status, const CString& nodeName, OxDbObjectId owner,
                              const CString& groupName, OxDbObjectId viewport, const VyreAttributeBucket& settings) {
    status = Quarn::eInvalidInput;
    if (owner.isNull()) return;
    const OxDbObjectId id = childNamed<Node>(getViewportRoot(owner.database(), true), nodeName, owner);
    // The node has lost its owner if that object was erased, or if the node was inserted without it.
    if (const SmartObject<Node> node(id, OxDb::kForWrite);
        node && (node->viewport_.isNull() || node->viewport_.isEffectivelyErased()))
        node->setViewportId(owner);
    // The node opened above is closed again by now, because its scope ended with the if statement.
    const SmartObject<Group> group(childNamed<Group>(id, groupName), OxDb::kForWrite);
    status = statusOf(group);
    if (!group) return;
    status = group->addViewport(viewport, settings);
    // For a viewport that is already a member, the call updates the group's settings instead of
    // failing.
    if (status == Quarn::eAlreadyInGroup) status = group->setViewportSettings(viewport, settings);
}

// Returns a reference to one static bucket that each call clears and refills, so copy what you
// need before the next call. The bucket stays empty if no group contains the viewport.
const VyreAttributeBucket& Node::getGroupAttributes(OxDbObjectId node, OxDbObjectId viewport) {
    static VyreAttributeBucket found;
    found.removeAll();
    VyreDbTreeOidList groups;
    getChildrenByFilter(node, groups);
    for (const OxDbObjectId id : groups)
        if (const SmartObject<Group> group(id); group && group->getViewportSettings(viewport, found)) break;
    return found;
}

const VyreAttributeBucket& Node::getGroupAttributesForView(OxDbDatabase* drawing, const OxRxObject* context,
                                                           OxDbObjectId viewport) {
    const OxDbObjectId viewed = getViewportIdOfContext(context);
    VyreDbTreeOidList nodes;
    // A null id must not be searched for: it would match a node that has lost its viewport.
    if (!viewed.isNull()) getChildrenByFilter(getViewportRoot(getShowingDrawing(drawing), false), nodes);
    for (const OxDbObjectId id : nodes)
        if (const SmartObject<Node> node(id); node && node->viewport_ == viewed)
            return getGroupAttributes(id, viewport);
    // Without a matching node, the null node id still makes the call clear the bucket, so no
    // settings from an earlier call are returned.
    return getGroupAttributes({}, viewport);
}

// Goes through all groups, so `name` ends up as the name of the last one. Fails if there are no
// groups or if one of them can't be opened.
void Node::getGroupName(ErrorStatus& status, OxDbObjectId node, CString& name, CString&) {
    VyreDbTreeOidList groups;
    getChildrenByFilter(node, groups);
    status = groups.empty() ? Quarn::eInvalidInput : Quarn::eOk;
    for (const OxDbObjectId id : groups) {
        const SmartObject<Group> group(id);
        if (!group) return void(status = statusOf(group));
        name = group->getName();
    }
}

// Adds one entry to both lists for each node, so equal indexes belong together. Stops at the first
// node that fails and keeps the entries added so far. Without nodes, the status is eInvalidInput.
void Node::getAllGroupNames(ErrorStatus& status, std::vector<CString>& names, std::vector<CString>& seconds) {
    VyreDbTreeOidList nodes;
    getChildrenByFilter(getViewportRoot(oxdbWorkingDatabase(), true), nodes);
    status = Quarn::eInvalidInput;
    for (const OxDbObjectId id : nodes) {
        CString name, second;
        getGroupName(status, id, name, second);
        if (status) return;
        names.push_back(name);
        seconds.push_back(second);
    }
}

template <class Record>
ErrorStatus Node::file(Record record) {
    record.value(viewport_);
    for (CString& text : texts_) record.value(text);
    return record.status();
}

ErrorStatus Node::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    if (const auto status = VyreDbTreeNode::dwgOutFieldsVersioned(filer, version)) return status;
    // The cast is needed because file() also serves reading and so can't be const. With a writer,
    // it only passes the members on to be stored.
    return const_cast<Node*>(this)->file(FieldWriter(filer));
}
ErrorStatus Node::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    if (const auto status = VyreDbTreeNode::dwgInFieldsVersioned(filer, version)) return status;
    return file(FieldReader(filer));
}
