#include <set>
#include <unordered_set>

#include "Utils/ModuleText.h"
#include "attributes/GeneralAttributes.h"
#include "attributes/fields/PropertyFieldText.h"
#include "database/ErasedOwners.h"
#include "database/GuardedCall.h"
#include "database/ObjectStore.h"
#include "dbobject/VyreDbEntity.h"  // entities are part of the tree
#include "dbobject/base/PartialUndo.h"
#include "settings/tree/DrawingSettingsData.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbXTreeNode.h"
#include "settings/tree/VyreTreeoidObjectPointer.h"

// Operations on whole branches of the tree: searching, copying and moving them, and finding unused names.

void VyreDbTreeOidList::removeIds(const VyreDbTreeOidList& ids) {
    const std::unordered_set<OxDbObjectId> unwanted(ids.begin(), ids.end());
    std::erase_if(*this, [&](OxDbObjectId id) { return unwanted.contains(id); });
}

// --- traversal ---

// Calls `call` once for each object below the node. Parents come before their children. Remembers the visited objects,
// because nodes may refer to each other in a ring.
template <class Call>
static void forEachDescendant(const VyreDbTreeNode& start, bool includeErased, Call&& call) {
    std::unordered_set<OxDbObjectId> seen{start.objectId()};
    VyreDbTreeOidList waiting;  // a stack: the next object is at the end
    const auto enter = [&](const VyreITreeoidObject& object) {
        VyreDbTreeOidList children;
        object.getChildren(children, includeErased, {});
        waiting.insert(waiting.end(), children.rbegin(), children.rend());
    };
    for (enter(start); !waiting.empty();) {
        const OxDbObjectId id = waiting.back();
        waiting.pop_back();
        if (!seen.insert(id).second) continue;
        call(id);
        if (const VyreTreeoidObjectPointer object(id); object) enter(*object.get());
    }
}

int VyreDbTreeNode::getAllDescendants(VyreDbTreeOidList& ids, bool includeErased) const {
    return getAllDescendantIds(ids, includeErased);
}

int VyreDbTreeNode::getAllDescendantIds(std::vector<OxDbObjectId>& ids, bool includeErased) const {
    forEachDescendant(*this, includeErased, [&](OxDbObjectId id) { ids.push_back(id); });
    return 1;
}

// Runs the pending updates of all nodes below this one. A pending update runs when its node is closed, so it is enough
// to open and close each node.
void VyreDbTreeNode::flushDescendantUpdates() const {
    forEachDescendant(*this, false, [](OxDbObjectId id) { const SmartObject<VyreDbTreeNode> node(id); });
}

void VyreDbTreeNode::touchChildren() const {
    VyreDbTreeOidList children;
    getChildren(children, false, {});
    for (const OxDbObjectId id : children) const SmartObject<VyreDbTreeNode> node(id);
}

void VyreDbTreeNode::recordForPartialUndo() {
    Change::recordChange(this, Change::kNothing, false, false);
    if (OxDbDwgFiler* const filer = getUndoFilerForPartialUndo(this)) filer->writeAddress(isA());
}

void VyreDbTreeNode::recordSubtreeForPartialUndo() {
    recordForPartialUndo();
    forEachDescendant(*this, false, [](OxDbObjectId id) {
        if (const SmartObject<VyreDbTreeNode> node(id, OxDb::kForWrite); node) node->recordForPartialUndo();
    });
}

// --- names ---

VyreAtom VyreDbTreeNode::numberedKey(const CString& beginning, int number) {
    CString name;
    name.Format(u"%s%d", beginning.GetString(), number);
    return VyreAtom::findOrCreate(name, VyreAttribute::kATOM);
}

VyreAtom VyreDbTreeNode::getNumberedChildKey(const CString& beginning) const {
    int taken = children_.highestTakenNumber(beginning);
    for (int number = taken + 1;; ++number) {
        const VyreAtom key = numberedKey(beginning, number);
        if (OxDbObjectId child; findChildByKey(key, child, false)) {
            // Remember a number as taken only if this node owns the child that uses it. When any other child is erased,
            // this node isn't notified, so it wouldn't know that the number can be used again.
            if (taken == number - 1 && getTreeParentId(child) == objectId()) taken = number;
            continue;
        }
        children_.setHighestTakenNumber(beginning, taken);
        return key;
    }
}

void VyreDbTreeNode::childErased(OxDbObjectId parent) {
    if (const VyreDbTreeNode* const node = cast(ObjectStore::objectOf(parent))) node->children_.clearTakenNumbers();
}

CString VyreDbTreeNode::prefixOfNumberedKeys(VyreAtom key) {
    constexpr std::uint32_t separator = 124;
    return key.name(true) + vyreText(separator);
}

VyreAtom VyreDbTreeNode::getNumberedChildKey(VyreAtom key) const {
    return getNumberedChildKey(prefixOfNumberedKeys(key));
}

void VyreDbTreeNode::getUniqueChildKey(VyreAtom& key) const {
    if (hasChildWithKey(key, false)) key = getNumberedChildKey(key);
}

void VyreDbTreeNode::getUniqueSiblingKey(VyreAtom& key) const {
    if (const SmartObject<VyreDbTreeNode> parent(getParentId()); parent) parent->getUniqueChildKey(key);
}

VyreAtom VyreDbTreeNode::makeUniqueChildName(const CString& first, OxDbObjectId node, const CString& second) const {
    const CString beginning = first + second + u".";
    const SmartObject<VyreDbTreeNode> parent(node);
    return parent ? parent->getNumberedChildKey(beginning)
                  : VyreAtom::findOrCreate(beginning + u"1", VyreAttribute::kATOM);
}

bool VyreDbTreeNode::isValidName(const CString& name) const {
    if (!VyreAttributeBin::isValidName(name)) return false;
    return !hasChildWithKey(VyreAtom::findOrCreate(name, VyreAttribute::kATOM), true);
}

CString VyreDbTreeNode::resolveNameText(const CString& text, bool setKey) {
    const CString resolved = resolveNameTemplate(*this, text, [&](const CString& name) {
        const VyreAtom key = setKey ? VyreAtom::findOrCreate(name, VyreAttribute::kATOM) : key_;
        return key != key_ && !::findChildByKey(getParentId(), key, true).isNull();
    });
    if (setKey) setAtom(kGeneralName, VyreAtom::findOrCreate(resolved, VyreAttribute::kATOM));
    return resolved;
}

// --- copies ---

// Returns a copy of this node that doesn't own any children. If `keepChildren` is set, the copy refers to the children
// of this node.
std::unique_ptr<VyreDbTreeNode> VyreDbTreeNode::cloneWithoutOwnedChildren(bool keepChildren) const {
    std::unique_ptr<VyreDbTreeNode> copy(VyreDbTreeNode::cast(clone()));
    if (copy) copy->children_ = keepChildren ? copy->children_.asReferences() : TreeChildren();
    if (auto* const parent = VyreDbXTreeNode::cast(copy.get()); parent && !keepChildren) parent->setDefaultChildId({});
    return copy;
}

OxDbObjectId VyreDbTreeNode::copyAsChild(VyreAtom key, bool keepChildren) {
    auto copy = cloneWithoutOwnedChildren(keepChildren);
    if (!copy) return {};
    copy->clearValuesKeepFlags();
    getUniqueChildKey(key);
    copy->setOwnKey(key);
    return addNewChild(std::move(copy));
}

OxDbObjectId VyreDbTreeNode::copyAsSibling(VyreAtom key, bool keepChildren) {
    auto copy = cloneWithoutOwnedChildren(keepChildren);
    if (!copy) return {};
    getUniqueSiblingKey(key);
    copy->setOwnKey(key);
    return addNewChildById(getParentId(), std::move(copy), true);
}

bool VyreDbTreeNode::transferContentsTo(VyreDbTreeNode* target) {
    if (!target || target->children_.size()) return false;
    if (database() && isOwnedBy(target->objectId(), objectId())) return false;
    for (VyreDbTreeNode* const node : {this, target}) {
        node->beginChange();
        node->setPendingUpdate();
    }
    target->key_ = key_;
    target->name_ = name_;
    target->attributes_ = std::move(attributes_);
    for (const Child& child : TreeChildren(children_)) {
        putChild({child.key});
        target->putChild(child);
        if (const SmartObject<OxDbObject> object(child.owned ? child.id : OxDbObjectId(), OxDb::kForWrite, true);
            object && object->ownerId() == objectId())
            object->setOwnerId(target->objectId());
    }
    DrawingSettingsData::forget(database());
    return true;
}

// --- moves ---

// Moves a child to another node. All steps that need memory come first. So if memory runs out, the child is neither
// lost nor in both nodes.
bool VyreDbTreeNode::moveEntry(const Child& child, VyreDbTreeNode& target) {
    const SmartObject<OxDbObject> object(child.id, OxDb::kForWrite);
    if (!object || target.hasChildWithKey(child.key, true)) return false;
    const OxDbObjectId owner = object->ownerId();
    const bool isEntity = VyreDbEntity::cast(object.get());  // an entity always belongs to its block
    const bool changesOwner = !isEntity && (owner.isNull() || owner == objectId());
    if (changesOwner && isOwnedBy(target.objectId(), child.id)) return false;
    beginChange(Change::kLostChild, false);
    recordChild(child.key);
    try {
        const auto ownership = changesOwner || owner == target.objectId() ? Ownership::Owned : Ownership::Referenced;
        if (!target.addChild(child.id, isEntity, child.key, ownership, object.get())) return false;
        if (changesOwner) object->setOwnerId(target.objectId());
    } catch (...) {
        target.children_.remove(child.key);
        throw;
    }
    // Derived classes can override `removeChildByKey` and refuse to remove the child. If they do, undo the move. If an
    // exception is thrown, complete the move, because the child has already been added to the target.
    bool isUndone = false;
    quietly([&] {
        if (removeChildByKey(child.key) || !children_.find(child.key)) return;
        if (changesOwner) object->setOwnerId(owner);
        if (VyreDbEntity* const entity = VyreDbEntity::cast(object.get())) entity->setTreeParent(objectId());
        isUndone = true;
    });
    if (isUndone) {
        quietly([&] { target.removeChildByKey(child.key); });
        target.children_.remove(child.key);  // even if its class refuses
        return false;
    }
    children_.remove(child.key);
    childChanged(child.key);
    return true;
}

bool VyreDbTreeNode::moveChildTo(VyreAtom key, VyreDbTreeNode* target) {
    assertReadEnabled();
    const Child* const child = children_.find(key);
    return target && child && moveEntry(Child(*child), *target);
}

std::uint32_t VyreDbTreeNode::moveAllChildrenTo(VyreDbTreeNode* target) {
    KivULongList keys;
    getChildKeys(keys, false, {});
    std::uint32_t moved = 0;
    for (const std::uint32_t key : keys) moved += moveChildTo(key, target);
    return moved;
}

bool VyreDbTreeNode::mergeChildrenFrom(OxDbObjectId sourceId, void* argument) {
    assertReadEnabled();
    if (getTreeNodeKey(sourceId) != key_) return false;
    // Nodes may refer to each other. Don't merge two nodes again while they are already being merged.
    static std::set<std::pair<OxDbObjectId, OxDbObjectId>> underWay;
    const auto [mark, isNew] = underWay.emplace(objectId(), sourceId);
    if (!isNew) return true;
    struct Unmark {
        ~Unmark() { underWay.erase(mark); }
        decltype(underWay)::iterator mark;
    } const unmark{mark};

    beginChange(Change::kMergedChildren);
    const SmartObject<VyreDbTreeNode> source(sourceId, OxDb::kForWrite);
    if (!source) return true;
    for (const Child& child : TreeChildren(source->children_)) {
        if (child.id.isErased()) continue;
        if (OxDbObjectId present; findChildByKey(child.key, present, false)) {
            if (const SmartObject<VyreDbTreeNode> node(present, OxDb::kForWrite); node)
                node->mergeChildrenFrom(child.id, argument);
        } else {
            source->moveEntry(child, *this);
        }
    }
    return true;
}
