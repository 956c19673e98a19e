#include "Utils/ReferencedEntities.h"
#include "database/OxDbDatabase.h"
#include "database/OxDbDictionary.h"
#include "database/OxDbIdMapping.h"
#include "frame/base/VyreUndoDisabler.h"
#include "geometry/OxGeMatrix3d.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "settings/styles/VyreDbStyle.h"
#include "settings/styles/VyreStyleCopySettingGuard.h"
#include "settings/tree/AttributesById.h"
#include "settings/tree/TreeCopy.h"
#include "settings/tree/VyreDbRootSettingsNode.h"
#include "settings/tree/VyreDbTreeNodeCloneHelper.h"
#include "units/KivVarsScope.h"
#include "units/VyreUnitConverter.h"

// Copies styles to another drawing. The styles are first copied to a temporary drawing, which is then inserted into the
// target drawing. This way, the host also copies everything that the styles refer to.

using Quarn::ErrorStatus;
using Helper = VyreDbTreeNodeCloneHelper;

// --- the settings that aren't copied ---

// These settings describe the drawing itself: its project, its counters for the names of new objects, and what the root
// settings node stores of its unit and coordinate system. The settings without names are internal data of other modules
// and not a choice of the user.
static constexpr std::uint32_t ownOfDrawing[] = {kSettingsProjectPath,
                                                 kSettingsProjectName,
                                                 kSettingsProjectID,
                                                 kSettingsProjectObjects,
                                                 kSettingsDwgID,
                                                 kSettingsNameCounterNonRondal,
                                                 kSettingsFootToMeterConversion,
                                                 kSettingsCoordDoTransform,
                                                 kSettingsCoordRefPtNum,
                                                 kSettingsCoordToGridNPtNum,
                                                 kSettingsCoordGridRotPt,
                                                 kSettingsCoordLocalRotPt,
                                                 kSettingsCoordRotToGridN,
                                                 kSettingsCoordGridAzimuth,
                                                 kSettingsCoordUseRotPt,
                                                 0x130343E7,
                                                 0x130343E8,
                                                 0x130343E9,
                                                 0x010343F1,
                                                 0x040343F2};

void VyreStyleCopySettingGuard::begin(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target) {
    values_.clear();
    const OxDbObjectId present = getRootSettingsNodeId(target, false);
    // If the target has no settings, the settings of the other drawing are also copied with any node below them.
    isNeeded_ = present.isNull() || std::ranges::any_of(ids, [](OxDbObjectId id) {
                    return !id.isNull() && id == getRootSettingsNodeId(id.database(), false);
                });
    const SmartObject<VyreDbTreeNode> settings(isNeeded_ ? present : OxDbObjectId());
    for (const std::uint32_t id : ownOfDrawing)
        if (VyreAttribute value(id); settings && settings->getOwn(value)) values_.push_back(value);
}

void VyreStyleCopySettingGuard::restore(OxDbDatabase* target) const {
    if (!isNeeded_) return;
    const SmartObject<VyreDbRootSettingsNode> settings(getRootSettingsNodeId(target, false), OxDb::kForWrite);
    if (!settings) return;
    for (const std::uint32_t id : ownOfDrawing) {
        // `setAttribute` would also set the host's variables for units.
        if (const auto value = std::ranges::find(values_, id, &VyreAttribute::id); value != values_.end())
            settings->setOwn(*value);
        else if (settings->hasAttribute(id))
            settings->removeAttribute(id);
    }
    if (values_.empty()) settings->ensureDefaultSettings(VyreDbRootSettingsNode::DefaultsFor::NewNode);
}

// --- the copy ---

namespace {

// Adds a new object to the drawing's named objects.
ErrorStatus enter(OxDbDatabase& drawing, const char16_t* name, OxDbObject& object, OxDbObjectId& id) {
    const SmartObject<OxDbDictionary> named(drawing.namedObjectsDictionaryId(), OxDb::kForWrite);
    return named ? named->setAt(name, &object, id) : named.status();
}

// Removes an entry from a dictionary and erases the object to which the entry refers. If this object is a dictionary
// that contains a `Helper` (a temporary list of the nodes to copy), also erases the `Helper`.
void removeEntry(OxDbObjectId dictionary, const char16_t* name) {
    const SmartObject<OxDbDictionary> opened(dictionary, OxDb::kForWrite);
    OxDbObjectId id;
    if (!opened || opened->getAt(name, id)) return;
    removeEntry(id, Helper::entryName);
    opened->remove(name);
    if (const SmartObject<OxDbObject> object(id, OxDb::kForWrite); object) object->erase();
}

// Copies the nodes and everything that they refer to into an empty drawing.
ErrorStatus copyToTemporary(const OxArray<OxDbObjectId>& ids, OxDbDatabase& source, OxDbDatabase& temporary) {
    // A temporary object is added to the source drawing and removed again. This must not become an undo step.
    const VyreUndoDisabler undoOff(&source);
    NewObject helper(std::make_unique<Helper>());  // deleted when this function returns, because `keep` isn't called
    for (const OxDbObjectId id : ids) helper->addTreeNode(id);
    OxDbObjectId helperId, place;
    if (const auto status = enter(source, Helper::entryName, *helper, helperId)) return status;
    NewObject dictionary(std::make_unique<OxDbDictionary>());
    if (const auto status = enter(temporary, Helper::dictionaryName, *dictionary, place)) return status;
    if (const auto status = dictionary.keep()) return status;
    OxArray<OxDbObjectId> copied;
    copied.append(helperId);
    OxDbIdMapping map;
    // Don't copy entities to which the nodes refer. But entities can be nodes too, and the caller may want to copy
    // these.
    if (std::ranges::none_of(ids, [](OxDbObjectId id) { return id.isKindOf(OxDbEntity::desc()); }))
        leaveOutModelAndPaperSpace(source, map);
    return source.wblockCloneObjects(copied, place, map, OxDb::kReplacePresent);
}

}  // namespace

ErrorStatus VyreDbStyle::exportToDatabase(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target,
                                          std::unique_ptr<OxDbDatabase>& temporary, VyreNameConflictRecord* conflicts) {
    if (ids.isEmpty()) return Quarn::eOk;
    OxDbDatabase* const source = ids[0].database();
    if (!source || !target) return Quarn::eNoDatabase;
    const bool areOfOneDrawing = std::ranges::all_of(ids, [&](OxDbObjectId id) { return id.database() == source; });
    if (source == target || !temporary || !areOfOneDrawing) return Quarn::eInvalidInput;
    // Nodes can't be added if the target's tree was written by a later release.
    if (isProxyClass(VyreDbTreeNode::getRootNode(target, false).objectClass())) return Quarn::eNotAllowedForThisProxy;

    // Give the temporary drawing the target's unit, so that the first copy converts the lengths that users have added.
    // The second copy can't do that if neither the temporary drawing nor the target has the attributes' type infos.
    if (const KivVarsScope vars(temporary.get(), OxDb::kForWrite); vars)
        vars->setLinearUnit(VyreUnitConverter::getDrawingLinearUnit(target, false));

    VyreStyleCopySettingGuard guard;
    guard.begin(ids, target);
    auto status = copyToTemporary(ids, *source, *temporary);
    if (!status) {
        const TreeCopyConflicts asking(conflicts);
        // The target must not get the values of the other drawing, even if memory runs out before the second call.
        guard.restore(temporary.get());
        const PresentBlocksUnchanged unchanged(*temporary);
        status = target->insert(OxGeMatrix3d::kIdentity, temporary.get(), false, OxDb::kReplacePresent);
        guard.restore(target);
        temporary.reset();
        removeEntry(target->namedObjectsDictionaryId(), Helper::dictionaryName);
    }
    return status;
}

ErrorStatus VyreDbStyle::exportToDatabase(const OxArray<OxDbObjectId>& ids, OxDbDatabase* target,
                                          VyreNameConflictRecord* conflicts) {
    auto temporary = std::make_unique<OxDbDatabase>(true, true);
    return exportToDatabase(ids, target, temporary, conflicts);
}
