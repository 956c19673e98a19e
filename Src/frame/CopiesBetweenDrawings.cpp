#include <map>
#include <set>
#include <unordered_set>

#include "Utils/CommandState.h"
#include "attributes/AttributeFiling.h"
#include "database/ObjectStore.h"
#include "database/OxDbProxy.h"
#include "dbobject/VyreDbEntity.h"
#include "filers/DwgPlayer.h"
#include "filers/DwgRecorder.h"
#include "frame/VyreWblockCleanup.h"
#include "frame/base/VyreDatabaseDataVyreBase.h"
#include "projects/VyreProjectData.h"
#include "references/VyreDbUsedPropertySetPathHost.h"
#include "settings/classes/VyreDbClassFolderNode.h"
#include "settings/classes/VyreDbClassNode.h"
#include "settings/tree/CopiedBranches.h"
#include "settings/tree/TreeById.h"
#include "settings/tree/VyreDbTreeNode.h"
#include "settings/tree/VyreDbTreeNodeCloneHelper.h"
#include "units/KivVarsScope.h"
#include "units/VyreUnitConverter.h"

// What the product does when objects are copied within a drawing or into another one.

// The container of all class nodes has the same C++ class, but no class name.
static bool isClassNode(OxDbObjectId id) {
    const SmartObject<VyreDbClassNode> node(id);
    return node && !node->className().IsEmpty();
}

// Returns the class node for an object whose module isn't loaded.
static OxDbObjectId classNodeOfProxy(OxDbObjectId id) {
    VyreAtom key;
    if (!VyreAtom::lookup(OxDbProxy::classNameOf(id), key)) return {};
    return findChildByKey(findChildByKey(VyreDbTreeNode::getRootNode(id.database(), false), kClassNodesKey), key);
}

// Copies the class nodes of all copied entities, and the class nodes that are copied themselves.
static void copyClassNodes(TreeCopy& copy, const OxDbIdMapping& map) {
    std::set<const OxRxClass*> classes;
    std::set<std::shared_ptr<const FiledClass>> missing;
    for (std::size_t i = 0; i < map.size(); ++i) {
        const OxDbIdPair pair = map[i];
        const OxRxClass* const oxClass = pair.source.objectClass();
        if (!pair.isCloned || !oxClass) continue;
        if (const OxDbProxy* const proxy = OxDbProxy::of(ObjectStore::objectOf(pair.source)); proxy) {
            if (missing.insert(proxy->originalClass()).second) copy.copyClassNode(classNodeOfProxy(pair.source));
        } else if (oxClass->isDerivedFrom(VyreDbEntity::desc()) && classes.insert(oxClass).second) {
            copy.copyClassNode(VyreDbClassNode::getClassNode(pair.source.database(), oxClass));
        } else if (isClassNode(pair.source)) {
            copy.copyClassNode(pair.source);
        }
    }
}

// Puts copied entities into class folders with the same names as in the source.
static void copyClassFolders(TreeCopy& copy, const OxDbIdMapping& map) {
    std::map<const OxRxClass*, bool> hasFolders;
    for (std::size_t i = 0; i < map.size(); ++i) {
        const OxDbIdPair pair = map[i];
        const OxRxClass* const oxClass = pair.source.objectClass();
        // The class of a proxy doesn't say whether there are folders, so always copy the folder of a proxy.
        if (pair.isCloned && oxClass == OxDbProxyEntity::desc()) copy.copyFolder(pair.source);
        if (!pair.isCloned || !oxClass || !oxClass->isDerivedFrom(VyreDbEntity::desc())) continue;
        const auto [found, isNew] = hasFolders.try_emplace(oxClass);
        if (isNew)
            found->second = !VyreDbClassFolderNode::getClassFolderNode(pair.source.database(), oxClass, false).isNull();
        if (found->second) copy.copyFolder(pair.source);
    }
}

// --- inserting a drawing ---

// The host also copies the set-up variables, which contain the drawing's unit, if the target has none. The target would
// then get the unit of the inserted drawing. So create its own variables first.
static void keepUnit(OxDbDatabase* to, OxDbDatabase* from) {
    if (!KivSetupVars::idIn(from).isNull()) const KivVarsScope created(to, OxDb::kForRead);
}

void VyreWblockCleanup::beginInsert(OxDbDatabase* to, const OxGeMatrix3d&, OxDbDatabase* from) {
    collectedClones_.clear();
    insertsWithTransform_ = true;
    keepUnit(to, from);
}
void VyreWblockCleanup::beginInsert(OxDbDatabase* to, const char16_t*, OxDbDatabase* from) {
    collectedClones_.clear();
    keepUnit(to, from);
}

void VyreWblockCleanup::otherInsert(OxDbDatabase* to, OxDbIdMapping& map, OxDbDatabase* from) {
    std::vector<OxDbObjectId> all, nodes, classNodes, below;
    getAllDescendantIdsById(VyreDbTreeNode::getRootNode(from, false), all);
    std::unordered_set<OxDbObjectId> belowClassNodes;
    for (const OxDbObjectId id : all) {
        if (belowClassNodes.contains(id)) continue;
        if (!isClassNode(id)) {
            nodes.push_back(id);
            continue;
        }
        classNodes.push_back(id);
        below.clear();
        getAllDescendantIdsById(id, below);
        belowClassNodes.insert(below.begin(), below.end());
    }
    cloneTreeNodesForWblock(nodes, *to, map, getCloneContext(), &collectedClones_);
    TreeCopy copy(*to, map);
    copy.copyBranchesOfProxies(std::move(nodes));
    for (const OxDbObjectId id : classNodes) copy.copyClassNode(id);
    copy.copyReferencedNodes();  // the folders and attributes below class nodes
}

void VyreWblockCleanup::endInsert(OxDbDatabase*) {
    if (std::exchange(insertsWithTransform_, false)) renameInsertedParcels(collectedClones_);
}

// --- writing a block ---

void VyreWblockCleanup::otherWblock(OxDbDatabase* to, OxDbIdMapping& map, OxDbDatabase* from) {
    // If only some objects are written, the host doesn't copy the set-up variables. But the lengths of these objects
    // are in the unit that the variables contain.
    if (OxDbIdPair vars{KivSetupVars::idIn(from), {}}; !vars.source.isNull() && !map.compute(vars))
        if (const KivVarsScope there(to, OxDb::kForWrite); there)
            there->copyFrom(SmartObject<KivSetupVars>(vars.source).get());
    TreeCopy copy(*to, map);
    copy.restoreChildEntries();
    // If only some objects are written, the host doesn't copy the parent of a parcel that has a soft pointer to it.
    for (std::size_t i = 0; i < map.size(); ++i)
        if (map[i].isCloned && isParcel(map[i].source)) copy.copyToTarget(getTreeParentId(map[i].source));
    copyClassNodes(copy, map);
    copyClassFolders(copy, map);
    copy.copyNestedItems();
    copy.copyReferencedNodes();
}

void VyreWblockCleanup::endWblock(OxDbDatabase* to) {
    VyreDbTreeOidList parcels;
    getChildrenByFilter(findChildByKey(VyreDbTreeNode::getRootNode(to, false), kParcelsKey), parcels);
    for (const OxDbObjectId id : parcels)
        if (const SmartObject<VyreDbEntity> parcel(id, OxDb::kForWrite); parcel) parcel->setLinkedObjectId({});
}

// --- all copies ---

void VyreWblockCleanup::beginWblockObjects(OxDbDatabase*, OxDbIdMapping&) {
    if (getCurrentCommandName() == u"NCOPY") installBlockCloningOverrule(*this);
}

// Copies the styles and settings that the copied objects refer to.
static void copyReferencedTreeNodes(OxDbIdMapping& map) {
    OxDbDatabase* target = nullptr;
    if (map.destination(target)) return;
    TreeCopy copy(*target, map);
    copy.restoreChildEntries();
    for (std::size_t i = 0; i < map.size(); ++i) {
        const OxDbIdPair pair = map[i];
        if (!pair.isCloned) continue;
        copy.copyNodesReferencedBy(pair.source);
        if (const SmartObject<VyreDbTreeNodeCloneHelper> helper(pair.source); helper)
            cloneTreeNodesForWblock({helper->getIds().begin(), helper->getIds().end()}, *target, map);
    }
    fixCopiedParcelKeys(map);
    copyClassNodes(copy, map);
    copyClassFolders(copy, map);
    copy.copyNestedItems();
    copy.copyReferencedNodes();
}

// The host makes the copies of a block's entities without their folders.
static void keepFoldersOfExploded(const OxDbIdMapping& map) {
    for (std::size_t i = 0; i < map.size(); ++i) {
        const SmartObject<VyreDbEntity> source(map[i].source);
        const OxDbObjectId folder = source ? source->getParentFolderId() : OxDbObjectId();
        const SmartObject<VyreDbEntity> copy(folder.isNull() ? folder : map[i].target);
        if (!copy) continue;
        const accessOxDbObjectForWrite writing(copy.get());  // works even on a locked layer
        copy->setParentFolderId(folder);
    }
}

// Notes the source drawing: until the ids in the clones are translated, their values mean the same as in that drawing.
static void noteSource(const OxDbIdMapping& map) {
    OxDbDatabase* target = nullptr;
    auto* const data = map.destination(target) ? nullptr : VyreDatabaseDataVyreBase::of(target);
    if (data) data->clonesSource = map.size() ? map[0].source : OxDbObjectId();
}

// Translates text in an object whose module isn't loaded. In its record, text is either a string or a block of bytes
// that is preceded by its size.
static void translateTexts(OxDbObject& proxy, OxDbDatabase* from, OxDbDatabase* to) {
    constexpr std::u16string_view code = u"<[PS:";
    DwgRecord record;
    DwgRecorder recorder(record, OxDbDwgFiler::kCopyFiler, to);
    if (proxy.dwgOutFields(&recorder)) return;
    if (std::ranges::search(record.bytes(), std::as_bytes(std::span(code))).empty()) return;

    std::vector<DwgValue> values = record.values();
    if (!(DwgRecord(values) == record)) return;  // the record is damaged, so leave it unchanged
    const auto sizeOf = [](const DwgValue& value) {
        return DwgValue(static_cast<std::uint32_t>(value.content().size()));
    };
    for (std::size_t i = 0; i < values.size(); ++i) {
        const DwgKind kind = values[i].kind();
        const bool isBlock = kind == DwgKind::Bytes && i && values[i - 1] == sizeOf(values[i]) &&
                             values[i].content().size() % sizeof(char16_t) == 0;
        if (!isBlock && kind != DwgKind::Text) continue;
        const CString former = values[i].as<CString>(), text = fieldTextOfMissingModule(former, from, to);
        if (text == former) continue;
        values[i] = DwgValue(kind, text.GetString(), text.GetLength() * sizeof(char16_t));
        if (isBlock) values[i - 1] = sizeOf(values[i]);
    }
    const accessOxDbObjectForWrite writing(&proxy);
    const DwgRecord translated(values);
    DwgPlayer player(translated, OxDbDwgFiler::kCopyFiler, to);
    proxy.dwgInFields(&player);
}

// Copies of objects whose module isn't loaded still contain the numbers of the source drawing's file. Adds the meaning
// of these numbers to the target drawing.
void VyreWblockCleanup::copyNumbersOfProxies(const OxDbIdMapping& map) {
    OxDbDatabase* target = nullptr;
    if (!map.size() || map.destination(target) || target == map[0].source.database()) return;
    std::unordered_set<OxDbObjectId> clones;
    for (std::size_t i = 0; i < map.size(); ++i)
        if (map[i].isCloned && isProxyClass(map[i].target.objectClass())) clones.insert(map[i].target);
    if (clones.empty()) return;

    OxDbDatabase* const source = map[0].source.database();
    auto* const to = VyreDatabaseDataVyreBase::of(target);
    auto* const from = VyreDatabaseDataVyreBase::of(source);
    const bool areFirst = !hasProxies(*target, [&](OxDbObjectId id) { return !clones.contains(id); });
    if (to && from) to->fileIdMap().addFrom(from->fileIdMap(), areFirst);
    OxDbIdPair paths{VyreDbUsedPropertySetPathHost::getHostId(source, false), {}};
    // If the paths were copied too, the numbers in text remain valid.
    if (paths.source.isNull() || (map.compute(paths) && paths.isCloned)) return;
    for (const OxDbObjectId clone : clones)
        if (const SmartObject<OxDbObject> proxy(clone); proxy) translateTexts(*proxy, source, target);
}

void VyreWblockCleanup::beginDeepCloneXlation(OxDbIdMapping& map, Quarn::ErrorStatus*) {
    noteSource(map);
    switch (map.deepCloneContext()) {
        case OxDbIdMapping::kExplode:
            keepFoldersOfExploded(map);
            [[fallthrough]];
        case OxDbIdMapping::kCopy:
        case OxDbIdMapping::kCopyObjects:
            fixCopiedParcelKeys(map);
            break;
        case OxDbIdMapping::kBind:
        case OxDbIdMapping::kBindAsInsert:
            if (OxDbDatabase* target = nullptr; map.size() && !map.destination(target))
                keepUnit(target, map[0].source.database());
            fixXrefTreeCloning(map, collectedClones_);
            break;
        case OxDbIdMapping::kWblockObjects:
            objectCloneMode == 1 ? fixXrefTreeCloning(map, collectedClones_) : copyReferencedTreeNodes(map);
            break;
        case OxDbIdMapping::kInsert:
            // `otherInsert` would be too early, because the host clones the contents of nested blocks after that.
            if (OxDbDatabase* target = nullptr; !map.destination(target)) {
                TreeCopy copy(*target, map);
                copyClassFolders(copy, map);
            }
            break;
        default:
            break;
    }
}

// An entity that shows an object of another drawing contains that object's lengths in the unit of its own drawing. If
// it was copied to a drawing with another unit, the next update must copy the object's data again.
static void updateReferencesInOtherUnit(const OxDbIdMapping& map) {
    const auto unitOf = [](OxDbDatabase* drawing) { return VyreUnitConverter::getDrawingUnits(drawing, false); };
    OxDbDatabase* target = nullptr;
    const auto* const project = map.destination(target) ? nullptr : VyreProjectData::getProjectData(target);
    if (!project || project->references().empty()) return;
    for (std::size_t i = 0; i < map.size(); ++i) {
        if (!map[i].isCloned || !project->references().contains(map[i].target)) continue;
        if (unitOf(target) == unitOf(map[i].source.database())) return;
        const SmartObject<VyreDbEntity> reference(map[i].target);
        if (!reference) continue;
        reference->impForRead()->markSourceDataOutdated();
        reference->impForRead()->registerDataReference(false);
    }
}

void VyreWblockCleanup::abortDeepClone(OxDbIdMapping& map) {
    removeBlockCloningOverrule(*this);
    freeKeysOfFailedCopies(map);
}

void VyreWblockCleanup::endDeepClone(OxDbIdMapping& map) {
    removeBlockCloningOverrule(*this);
    copyNumbersOfProxies(map);
    updateReferencesInOtherUnit(map);
    // Open and close the copied nodes: closing them runs the updates that were postponed until the copies were
    // complete.
    for (std::size_t i = 0; i < map.size(); ++i)
        if (map[i].isCloned) const SmartObject<VyreDbTreeNode> node(map[i].target);
}
