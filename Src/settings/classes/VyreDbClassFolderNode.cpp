#include "settings/classes/VyreDbClassFolderNode.h"

#include <set>
#include <unordered_map>

#include "Utils/ModuleText.h"
#include "database/OxDbDatabase.h"
#include "dbobject/VyreDbEntity.h"  // folders contain entities
#include "frame/base/VyreBaseServices.h"
#include "frame/base/VyreUndoDisabler.h"
#include "framework/KivObjectLists.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/TreeById.h"

using Quarn::ErrorStatus;
using Folder = VyreDbClassFolderNode;

VYRE_DEFINE_CLASS(VyreDbClassFolderNode, VyreDbTreeNode, .creator = oxrxCreate<VyreDbClassFolderNode>,
                  .dxfName = u"VYRE_CLASS_FOLDER_NODE", .module = u"VyreLand130")

static constexpr std::uint32_t kFolderKind = 0x0D00D008;

static VyreAtom keyOf(const CString& name) {
    return VyreAtom::findOrCreate(name, {});
}
static bool isFolder(OxDbObjectId id) {
    return id.isKindOf(Folder::desc());
}

// Starts at the object `id` and goes from owner to owner, as long as they are folders. Returns the first object that
// isn't a folder, or `wanted` if that comes first. Also stops if the owners form a ring, as they may in a damaged
// drawing.
template <class GetOwner>
static OxDbObjectId findAboveFolders(OxDbObjectId id, OxDbObjectId wanted, GetOwner&& getOwner) {
    std::set<OxDbObjectId> seen;
    while (id != wanted && isFolder(id) && seen.insert(id).second) id = getOwner(id);
    return id;
}

// --- the root folder of a class ---

OxDbObjectId Folder::getClassFolderNode(OxDbDatabase* drawing, const OxRxClass* oxClass, bool create,
                                        bool fromParents) {
    for (const OxRxClass* each = oxClass; each && each->isDerivedFrom(VyreDbEntity::desc()); each = each->myParent()) {
        const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(drawing, each));
        if (node && !node->folderId().isNull() && !node->folderId().isErased()) return node->folderId();
        if (!fromParents) break;
    }
    if (!create) return {};
    VyreBaseServices* const services = getVyreBaseServices();
    const bool isSaving = services && services->isSaving(drawing);
    const VyreUndoDisabler undisturbed(drawing);
    const SmartObject<VyreDbClassNode> node(VyreDbClassNode::getClassNode(drawing, oxClass, !isSaving),
                                            OxDb::kForWrite);
    if (!node) return {};
    NewObject folder(std::make_unique<Folder>());
    OxDbObjectId id;
    if (drawing->addOxDbObject(id, folder.get())) return {};
    folder->setOwnerId(node->objectId());
    node->setFolderId(id);
    folder.keep();
    return id;
}

// --- queries ---

OxDbObjectId Folder::getClassNodeId() const {
    const OxDbObjectId id = findAboveFolders(ownerId(), {}, getTreeOwnerId);
    return id.isKindOf(VyreDbClassNode::desc()) ? id : OxDbObjectId();
}

// Each folder is for objects of one class. Opens all objects of this class for read, whether they are in the folder or
// not, and calls `use` for each of them.
template <class Use>
static void forEachObjectOfClass(const Folder& folder, Use&& use) {
    const SmartObject<VyreDbClassNode> node(folder.getClassNodeId());
    const OxRxClass* const oxClass = node ? node->getRxClass() : nullptr;
    if (!oxClass) return;
    for (const OxDbObjectId id : kivObjectsOfClass(folder.database(), oxClass))
        if (const SmartObject<VyreDbEntity> entity(id); entity) use(*entity);
}

int Folder::getObjectIds(std::vector<OxDbObjectId>& ids, bool recursive) const {
    assertReadEnabled();
    ids.clear();
    std::set<OxDbObjectId> folders{objectId()};
    if (recursive) {
        VyreDbTreeOidList below;
        getAllDescendants(below, false);
        folders.insert(below.begin(), below.end());
    }
    forEachObjectOfClass(*this, [&](const VyreDbEntity& entity) {
        if (folders.contains(entity.getParentFolderId())) ids.push_back(entity.objectId());
    });
    return static_cast<int>(ids.size());
}

bool Folder::getFolderKind(std::int32_t& kind) const {
    if (VyreAttribute mark(kFolderKind); getAttribute(mark)) {
        kind = mark.value<std::int32_t>();
        return true;
    }
    bool isMarked = false;
    findAboveFolders(ownerId(), {}, [&](OxDbObjectId id) {
        const SmartObject<Folder> folder(id);
        VyreAttribute mark(kFolderKind);
        isMarked = folder && folder->getAttribute(mark);
        if (isMarked) kind = mark.value<std::int32_t>();
        return folder && !isMarked ? folder->ownerId() : OxDbObjectId();
    });
    return isMarked;
}

bool Folder::hasAncestor(OxDbObjectId folder) const {
    return !folder.isNull() && findAboveFolders(getParentId(), folder, getTreeParentId) == folder;
}

bool Folder::isProtected() const {
    if (!isFolder(ownerId())) return true;
    std::int32_t kind = 0;
    return !isFolder(getTreeOwnerId(ownerId())) && getFolderKind(kind);
}

// --- changes ---

bool Folder::createSubFolder(const CString& name) {
    if (hasChildWithKey(keyOf(name), false)) return false;
    return !addNode(objectId(), std::make_unique<Folder>(keyOf(name))).isNull();
}

bool Folder::renameFolder(const CString& name) {
    return setKey(keyOf(name));
}

// Returns an unused name: appends " copy" to the given name until the result is unused.
template <class IsTaken>
static VyreAtom freeNameLike(VyreAtom key, IsTaken&& isTaken) {
    constexpr std::uint32_t copySuffix = 21337;
    CString name = key.name(true);
    do name += vyreText(copySuffix);
    while (isTaken(keyOf(name)));
    return keyOf(name);
}

class Folder::Members {
public:
    const std::vector<OxDbObjectId>& in(const Folder& folder) {
        if (!std::exchange(isFilled_, true))
            forEachObjectOfClass(folder, [&](const VyreDbEntity& entity) {
                byFolder_[entity.getParentFolderId()].push_back(entity.objectId());
            });
        return byFolder_[folder.objectId()];
    }

private:
    bool isFilled_ = false;
    std::unordered_map<OxDbObjectId, std::vector<OxDbObjectId>> byFolder_;
};

bool Folder::moveSubFolder(VyreAtom key, Folder& target, bool renameOnClash) {
    Members members;
    return moveSubFolder(key, target, renameOnClash, members);
}

bool Folder::moveSubFolder(VyreAtom key, Folder& target, bool renameOnClash, Members& members) {
    OxDbObjectId id;
    if (&target == this || !database() || !target.database() || !findChildByKey(key, id, false)) return false;
    if (getClassNodeId() != target.getClassNodeId() || target.objectId() == id || target.hasAncestor(id)) return false;
    const SmartObject<Folder> moved(id, OxDb::kForWrite);
    if (!moved) return false;
    moved->beginChange(Change::kFolder);
    OxDbObjectId present;
    if (!target.findChildByKey(key, present, false)) {
        freeKeyOfErased(target, key);
        return moveChildTo(key, &target);
    }
    if (renameOnClash) {
        const VyreAtom free = freeNameLike(
            key, [&](VyreAtom each) { return target.hasChildWithKey(each, true) || hasChildWithKey(each, true); });
        return setTreeNodeKey(id, free) && moveChildTo(free, &target);
    }
    const SmartObject<Folder> into(present, OxDb::kForWrite);
    if (!into) return false;
    into->merge(*moved, false, members);
    moved->erase();
    return true;
}

// Opens each object for write and calls `call` for it. Also opens objects on locked layers, because they would
// otherwise remain in a folder that is about to be erased.
template <class Call>
static void changeObjects(const std::vector<OxDbObjectId>& ids, Call&& call) {
    for (const OxDbObjectId id : ids) {
        const SmartObject<VyreDbEntity> entity(id);
        if (!entity) continue;
        const accessOxDbObjectForWrite writing(entity.get());
        call(*entity);
    }
}

void Folder::takeObjects(const Folder& source, Members& members) const {
    changeObjects(members.in(source), [&](VyreDbEntity& entity) { entity.setParentFolderId(objectId()); });
}

void Folder::merge(Folder& source, bool renameOnClash, Members& members) {
    if (renameOnClash) takeObjects(source, members);
    KivULongList keys;
    source.getChildKeys(keys, false, {});
    for (const std::uint32_t key : keys) source.moveSubFolder(key, *this, renameOnClash, members);
    if (!renameOnClash) takeObjects(source, members);
}

void Folder::mergeFolder(Folder& source) {
    Members members;
    merge(source, false, members);
}

void Folder::mergeFolderRenaming(Folder& source) {
    Members members;
    merge(source, true, members);
}

bool Folder::deleteSubFolder(const CString& name) {
    assertWriteEnabled();
    const SmartObject<Folder> folder(::findChildByKey(objectId(), keyOf(name)), OxDb::kForWrite);
    if (!folder || folder->isProtected()) return false;
    std::vector<OxDbObjectId> ids;
    folder->getObjectIds(ids, true);
    bool isEmpty = true;
    changeObjects(ids, [&](VyreDbEntity& entity) { isEmpty &= !entity.erase(); });
    return isEmpty && !folder->erase();
}

bool Folder::removeSubFolder(const CString& name, int mode) {
    const VyreAtom key = keyOf(name);
    const SmartObject<Folder> folder(::findChildByKey(objectId(), key), OxDb::kForWrite);
    if (!folder || folder->isProtected()) return false;
    // The content of `folder` is about to be moved to the parent of `folder`. If it includes a folder with the same
    // name, rename `folder` first. Don't remove `folder` from its parent instead: `folder` would be lost if an
    // exception is thrown before it is erased.
    if (folder->hasChildWithKey(key, false)) {
        const auto isTaken = [&](VyreAtom each) {
            return hasChildWithKey(each, true) || folder->hasChildWithKey(each, true);
        };
        if (!setTreeNodeKey(folder->objectId(), freeNameLike(key, isTaken))) return false;
    }
    mode == 1 ? mergeFolderRenaming(*folder) : mergeFolder(*folder);
    return !folder->erase();
}

// --- the folder as a node of the tree ---

int Folder::addChild(OxDbObjectId child, bool fromObject, VyreAtom key, Ownership, OxDbObject* open) {
    const OxRxClass* const oxClass = open ? open->isA() : child.objectClass();
    return oxClass == Folder::desc() ? VyreDbTreeNode::addChild(child, fromObject, key, Ownership::Owned, open) : 0;
}

// Erases or restores a folder. Also removes an erased folder from its parent's list of children, except during undo,
// which restores that list separately.
ErrorStatus Folder::subErase(bool erasing) {
    if (const auto status = VyreDbTreeNode::subErase(erasing)) return status;
    const bool losesEntry = erasing && !isUndoing() && isFolder(ownerId());
    const SmartObject<Folder> owner(losesEntry ? ownerId() : OxDbObjectId(), OxDb::kForWrite);
    const VyreAtom key = getTreeNodeKey(objectId());
    if (OxDbObjectId listed; owner && owner->findChildByKey(key, listed, true) && listed == objectId())
        owner->removeChildByKey(key);
    return Quarn::eOk;
}
