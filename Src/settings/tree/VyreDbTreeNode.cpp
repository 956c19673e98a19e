#include "settings/tree/VyreDbTreeNode.h"

#include <algorithm>
#include <set>

#include "Utils/ModuleText.h"
#include "attributes/AttributeMemoryUsage.h"
#include "attributes/GeneralAttributes.h"
#include "database/ErasedOwners.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"  // entities are part of the tree
#include "docmanagement/base/StovraExceptions.h"
#include "framework/KivRelations.h"
#include "machine/Desktop.h"
#include "runtime/ScopedValue.h"
#include "settings/tree/DrawingSettingsData.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreTreeoidObjectPointer.h"

VYRE_DEFINE_CLASS(VyreDbTreeNode, OxDbObject, .creator = oxrxCreate<VyreDbTreeNode>, .dxfName = u"VYRE_TREE_NODE",
                  .module = vyreResourceModule)
template class VyreVersionedFiling<VyreDbTreeNode, OxDbObject>;

void VyreDbTreeNode::beginChange(std::uint32_t code, bool undo) {
    assertWriteEnabled(undo, true);
    if (!isUndoing()) Change::recordChange(this, code, false, true);  // during undo, the host reports changes itself
    dropAllCachedAttributes();
}

// --- children ---

int VyreDbTreeNode::getChildren(VyreDbTreeOidList& ids, bool includeErased, const VyreTreeoidFilter& filter) const {
    assertReadEnabled();
    for (const Child& child : children_)
        if ((includeErased || !child.id.isErased()) && filter.accept(child.id)) ids.push_back(child.id);
    return 1;
}

int VyreDbTreeNode::getChildKeys(KivULongList& keys, bool includeErased, const VyreTreeoidFilter& filter) const {
    assertReadEnabled();
    for (const Child& child : children_)
        if ((includeErased || !child.id.isErased()) && filter.accept(child.id)) keys.add_tail(child.key.id());
    return 1;
}

bool VyreDbTreeNode::findChildByKey(VyreAtom key, OxDbObjectId& id, bool includeErased) const {
    assertReadEnabled();
    const Child* const child = children_.find(key);
    const bool found = child && (includeErased || !child->id.isErased());
    id = found ? child->id : OxDbObjectId();
    return found;
}

bool VyreDbTreeNode::hasChildWithKey(VyreAtom key, bool includeErased) const {
    OxDbObjectId id;
    return findChildByKey(key, id, includeErased);
}

// Returns whether the object is a child of this node. First looks for a child with the object's own key, which usually
// avoids a search through thousands of children.
bool VyreDbTreeNode::hasChildId(OxDbObjectId id, bool includeErased) const {
    assertReadEnabled();
    if (!includeErased && id.isErased()) return false;
    const Child* const likely = children_.find(getTreeNodeKey(id));
    return (likely && likely->id == id) || std::ranges::find(children_, id, &Child::id) != children_.end();
}

OxDbObjectId VyreDbTreeNode::firstChild() const {
    for (const Child& child : children_)
        if (!child.id.isErased()) return child.id;
    return {};
}

// Returns whether the object's owner is also its parent in the tree. Returns true if the object can't be opened.
static bool isOwnedByParent(OxDbObjectId id) {
    const VyreTreeoidObjectPointer object(id);
    return !object || object->ownerId() == object->getParentId();
}

bool VyreDbTreeNode::isTaken(VyreAtom key) const {
    const Child* const child = children_.find(key);
    return child && child->id.objectClass();
}

int VyreDbTreeNode::addChildEntry(OxDbObjectId child, bool fromObject, VyreAtom key, Ownership ownership) {
    return addChild(child, fromObject, key, ownership);
}

int VyreDbTreeNode::addChild(OxDbObjectId id, bool fromObject, VyreAtom key, Ownership ownership, OxDbObject* open) {
    beginChange(Change::kNewChild, false);
    if (id.isNull()) return 0;
    if (key.isNull()) key = getTreeNodeKey(id);
    if (isTaken(key)) return 0;

    Child child{key, id, ownership == Ownership::Owned};
    if (!fromObject) {
        if (ownership == Ownership::ByOwner) child.owned = isOwnedByParent(id);
        putChild(child);
        return 1;
    }
    const auto object =
        open ? SmartObject<OxDbObject>(open, OxDb::kForWrite) : SmartObject<OxDbObject>(id, OxDb::kForWrite);
    VyreDbEntity* const entity = VyreDbEntity::cast(object.get());
    const bool isFree = object && !entity && object->ownerId().isNull();
    if (isFree && isOwnedBy(objectId(), id)) return 0;  // the new child already contains this node
    child.owned = isFree || (object && !entity && object->ownerId() == objectId());
    putChild(child);
    if (entity) entity->setTreeParent(objectId());
    if (isFree) object->setOwnerId(objectId());
    return 1;
}

bool VyreDbTreeNode::removeChildByKey(VyreAtom key) {
    beginChange(Change::kLostChild, false);
    if (!children_.find(key)) return false;
    putChild({key});
    return true;
}

bool VyreDbTreeNode::removeAllChildren() {
    beginChange(Change::kLostChild, false);
    if (!children_.size()) return false;
    for (const Child& child : TreeChildren(children_)) putChild({child.key});
    if (key_ == kTreeRootKey) DrawingSettingsData::forget(database());
    return true;
}

// --- keys ---

// Changes the key that the node itself stores, and the key under which its parent lists it. If one of them can't be
// changed, neither is changed. The node's own key is changed first, because it can be restored even if memory runs out.
int VyreDbTreeNode::setKey(VyreAtom key) {
    if (key == key_) return 1;
    // Returns whether the parent accepts the new key. A missing parent accepts any key, and so does a parent that
    // throws VyreEllipsis.
    const auto agrees = [&](auto&& ask) {
        return resultOrEllipsisFailure(true, [&] {
            const VyreTreeoidObjectPointer parent(getParentId(), OxDb::kForWrite);
            return !parent || ask(*parent.get());
        });
    };
    if (!agrees([&](VyreITreeoidObject& parent) { return !parent.hasChildWithKey(key, true); })) return 0;
    const VyreAtom former = key_;
    setOwnKey(key);
    try {
        if (agrees([&](VyreITreeoidObject& parent) { return parent.rekeyEntryOf(objectId(), former, key); })) return 1;
    } catch (...) {
        key_ = former;
        throw;
    }
    key_ = former;
    return 0;
}

void VyreDbTreeNode::setOwnKey(VyreAtom key) {
    if (key == key_) return;
    beginChange(Change::kName);
    key_ = key;
}

void VyreDbTreeNode::setName(const CString& name) {
    if (name == name_) return;
    beginChange();
    name_ = name;
}

int VyreDbTreeNode::rekeyChild(VyreAtom oldKey, VyreAtom newKey) {
    assertReadEnabled();
    const Child* const present = children_.find(oldKey);
    if (oldKey == newKey) return present != nullptr;
    if (!present || children_.find(newKey)) return 0;
    beginChange(Change::allKinds, false);
    recordChild(oldKey);
    recordChild(newKey, present->id);
    children_.rekey(oldKey, newKey);
    childChanged(oldKey);
    childChanged(newKey);
    return 1;
}

// --- new nodes ---

OxDbObjectId VyreDbTreeNode::addNewChild(std::unique_ptr<VyreDbTreeNode> node, bool isCopy) {
    beginChange(Change::kNewChild, false);
    if (!node || !database() || isTaken(node->key_)) return {};

    NewObject child(std::move(node));
    isCopy ? child->beforeAddCopy() : child->beforeAddNew();
    OxDbObjectId id;
    if (database()->addOxDbObject(id, child.get())) return {};
    if (!addChild(id, true, child->key_, Ownership::ByOwner, child.get())) return {};
    isCopy ? child->afterAddCopy() : child->afterAddNew();
    child.keep();
    return id;
}

OxDbObjectId VyreDbTreeNode::addNewChildById(OxDbObjectId parent, std::unique_ptr<VyreDbTreeNode> node, bool isCopy) {
    const SmartObject<VyreDbTreeNode> opened(parent, OxDb::kForWrite, true);
    return opened ? opened->addNewChild(std::move(node), isCopy) : OxDbObjectId();
}

OxDbObjectId VyreDbTreeNode::addNode(OxDbObjectId parent, std::unique_ptr<VyreDbTreeNode> node) {
    const SmartObject<VyreDbTreeNode> opened(parent, OxDb::kForWrite);
    OxDbObjectId present;
    if (!opened || !node || opened->findChildByKey(node->key_, present, false)) return present;
    freeKeyOfErased(*opened, node->key_);
    return opened->addNewChild(std::move(node));
}

// --- closing and erasing ---

Quarn::ErrorStatus VyreDbTreeNode::subClose() {
    const auto status = OxDbObject::subClose();
    if (isNewObject() && attributes_) attributes_->enterDrawing(database());
    if (!status && (isNewObject() || updatePending_)) postLoadUpdate();
    return status;
}

// Erases or restores the node. A restored node is also added to its parent's list of children again. This fails with
// `eDuplicateKey` if another child has the same key now. During undo, the list is restored separately.
Quarn::ErrorStatus VyreDbTreeNode::subErase(bool erasing) {
    childErased(getParentId());
    const bool mayLackEntry = !erasing && !isUndoing() && !key_.isNull();
    const SmartObject<VyreDbTreeNode> parent(mayLackEntry ? getParentId() : OxDbObjectId(), OxDb::kForWrite);
    if (parent && !parent->hasChildId(objectId(), true)) {
        if (parent->hasChildWithKey(key_, false)) return Quarn::eDuplicateKey;
        freeKeyOfErased(*parent, key_);
        parent->addChildEntry(objectId(), false, key_, Ownership::Owned);
    }
    return OxDbObject::subErase(erasing);
}

void VyreDbTreeNode::postLoadUpdate() {
    if (updateRunning_ || isObjectIdsInFlux()) return;  // a new clone still contains ids of the source drawing
    const ScopedMark running(updateRunning_);
    registerReferences();
    updatePending_ = false;  // not reached after a failure, so that the update is tried again
}

void VyreDbTreeNode::registerReferences() const {
    KivRelationManager* const manager = KivRelationManager::instance();
    KivRelations* const relations = manager ? manager->of(database()) : nullptr;
    if (!relations) return;
    KivReferenceCollector references;
    references.bind(this);
    getAttributeObjectIds(references);
    relations->setReferences(*this, references);
}

std::uint64_t VyreDbTreeNode::getMemorySize(bool includeSelf) const {
    constexpr std::uint64_t self = 136, table = 72, entry = 24;
    const std::size_t count = watchers_.all().size(), watchers = count ? table + entry * count : 0;
    return (includeSelf ? self : 0) + memoryUsage(cache_.get(), false) + memoryUsage(name_, false) +
           memoryUsage(attributes_.get(), false) + watchers + table + entry * children_.size() +
           entry * filingExclusions_.size();
}

void VyreDbTreeNode::dumpPath() const {
    CString path = key_.name(true);
    std::set<OxDbObjectId> met;  // owners in a damaged drawing may form a ring
    for (OxDbObjectId id = getParentId(); met.insert(id).second;) {
        const VyreTreeoidObjectPointer parent(id);
        const VyreAtom key = parent ? parent->getAtom(kGeneralName) : VyreAtom();
        if (key.isNull()) break;
        if (key == kTreeRootKey) {
            path = u"\\" + path;
            break;
        }
        path = CString(key.name(true)) + u"{" + parent->objectClass()->name() + u"}\\" + path;
        id = parent->getParentId();
    }
    writeDebugOutput(CString(isA()->name()) + u"::Path == " + path + u"\n");
}
