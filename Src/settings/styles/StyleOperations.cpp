#include "Utils/VyreStrObjIdList.h"
#include "attributes/AttributeMemoryUsage.h"
#include "attributes/GeneralAttributes.h"
#include "database/OxDbBlockTableRecord.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbIdMapping.h"
#include "docmanagement/base/StovraSlots.h"
#include "filers/DwgIdCollector.h"
#include "host/OxDbHostApplicationServices.h"
#include "settings/styles/VyreDbStyle.h"
#include "settings/tree/AttributesById.h"
#include "settings/tree/TreeById.h"

// Lists and erases styles, checks whether they are in use, and copies block definitions between drawings.

using Quarn::ErrorStatus;

static bool isStyle(OxDbObjectId id) {
    return isProxyClass(id.objectClass()) || id.isKindOf(VyreDbStyle::desc());
}

ErrorStatus VyreDbStyle::listChildStyles(const OxDbObjectId* node, VyreStrObjIdList& list, bool skipHidden,
                                         bool recursive, bool indent, int depth) {
    constexpr int step = 3;
    if (!node || node->isNull()) return Quarn::eOk;
    // `waiting` is a stack of the nodes that must still be listed: the next one is at its end. `entered` contains the
    // nodes whose children have been added to the stack. It prevents an endless loop if nodes refer to each other.
    std::vector<std::pair<OxDbObjectId, int>> waiting;
    std::set<OxDbObjectId> entered{*node};
    const auto enter = [&](OxDbObjectId parent, int childDepth) {
        VyreDbTreeOidList children;
        getChildrenByFilter(parent, children);
        for (auto child = children.rbegin(); child != children.rend(); ++child)
            waiting.emplace_back(*child, childDepth);
    };
    for (enter(*node, depth); !waiting.empty();) {
        const auto [id, idDepth] = waiting.back();
        waiting.pop_back();
        if (!(skipHidden && isStyle(id) && getObjectAttributeBool(id, kStyleIsHidden))) {
            const CString name = getTreeNodeKey(id).name(true);
            list.add(indent ? CString(u' ', std::max(idDepth, 0)) + name : name, &id);
        }
        if (recursive && entered.insert(id).second) enter(id, idDepth + step);
    }
    return Quarn::eOk;
}

bool isObjectIdReferenced(OxDbObjectId id) {
    return id.isValid() && !id.isEffectivelyErased() && stovraSlots.objectIdCallbackSlot.orElse(false, id);
}

// Returns whether a style or any style below it is in use. References between these styles are ignored, because all of
// them are erased together.
static bool isBranchReferenced(OxDbObjectId top) {
    if (isObjectIdReferenced(top)) return true;
    std::vector<OxDbObjectId> branch{top};
    OxArray<OxDbObjectId> referenced;
    for (std::size_t i = 0; i < branch.size(); ++i) {
        VyreDbTreeOidList children;
        getChildrenByFilter(branch[i], children);
        for (const OxDbObjectId id : children) {
            if (getTreeOwnerId(id) != branch[i] || id == top) continue;  // owners in a damaged drawing may form a ring
            branch.push_back(id);
            if (isObjectIdReferenced(id)) referenced.append(id);
        }
    }
    if (referenced.isEmpty()) return false;

    // `referenced` contains the styles that are in use. If one of them isn't used by any style in `branch`, something
    // else in the drawing uses it. Check this before calling `purge`, which is slow because it searches the whole
    // drawing.
    DwgIdCollector filed;
    for (const OxDbObjectId id : branch)
        if (const SmartObject<OxDbObject> object(id); object) object->dwgOutFields(&filed);
    const std::set<OxDbObjectId> own(filed.hardPointerIds.begin(), filed.hardPointerIds.end());
    if (!std::ranges::all_of(referenced, [&](OxDbObjectId id) { return own.contains(id); })) return true;
    const int count = referenced.length();
    top.database()->purge(referenced, top);
    return referenced.length() < count;
}

ErrorStatus VyreDbStyle::eraseStyle(OxDbObjectId id) {
    constexpr auto notInDrawing = static_cast<ErrorStatus>(107);
    VyreDbStyle* style = nullptr;
    if (const auto status = openObject(style, id, OxDb::kForRead)) return status;
    const VyreAtom key = getTreeNodeKey(id);
    const OxDbObjectId parent = style->getParentId();
    const bool isInDrawing = style->database() != nullptr;
    style->close();
    if (!isInDrawing || id.isEffectivelyErased()) return notInDrawing;
    if (isBranchReferenced(id)) return Quarn::eObjectIsReferenced;

    // Remove the style from its parent's list of children only after it has been erased. If it can't be erased, it must
    // remain in the list.
    const SmartObject<VyreDbStyle> erased(id, OxDb::kForWrite);
    if (!erased) return erased.status();
    const auto status = erased->erase();
    if (!status) ::removeChildByKey(parent, key);
    return status;
}

void copyBlockDefinitions(OxDbDatabase* source, OxDbDatabase* target) {
    if (!source || !target) return;
    OxArray<OxDbObjectId> ids;
    {
        const SmartObject<OxDbSymbolTable> blocks(source->blockTableId());
        if (!blocks) return;
        for (const auto& entry : blocks->records())
            if (const SmartObject<OxDbBlockTableRecord> block(entry.id); block && !block->isLayout())
                ids.append(entry.id);
    }
    OxDbIdMapping map;
    if (!ids.isEmpty()) source->wblockCloneObjects(ids, target->blockTableId(), map, OxDb::kReplacePresent);
}

std::uint64_t stylesMemoryUsage() {
    std::vector<OxDbObjectId> ids;
    getAllDescendantIdsById(VyreDbTreeNode::getStyleRootNode(oxdbWorkingDatabase(), false), ids, true);
    std::uint64_t sum = 0;
    for (const OxDbObjectId id : ids)
        if (const SmartObject<VyreDbStyle> style(id, OxDb::kForRead, true); style)
            sum += sizeof(VyreDbStyle) + (style->ownAttributes() ? memoryUsage(*style->ownAttributes(), true) : 0);
    return sum;
}
