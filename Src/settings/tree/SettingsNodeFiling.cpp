/*
 * Keeps settings nodes compatible between drawing versions. One table of later settings serves
 * both directions: saving in an older version hides the settings which that version lacks, and
 * loading an older drawing fills them in with fixed values. Loading lets the base class read its
 * part first, then upgrades the node in memory, and then reads the display name. The upgrade
 * doesn't touch the filer, so the fields are read in the order in which they were written.
 */
#include "attributes/GeneralAttributes.h"
#include "datasources/base/VyreCoordSysService.h"
#include "framework/KivFiling.h"
#include "settings/base/SettingIds.h"
#include "settings/tree/VyreDbSettingsNode.h"

// Reads and writes settings nodes, and upgrades settings nodes from older drawings.

using Quarn::ErrorStatus;

namespace {

// A setting that was added in version `since`. When an older drawing is read, the setting gets the value `value`. When
// a drawing is saved in an older version, the setting is left out. `filing` can limit this to reading or to saving.
struct NewSetting {
    const char16_t* node;
    int since;
    std::uint32_t id;
    double value = 0;
    // Each direction names the kind to skip: saving skips `kOnlyRead` rows and upgrading skips
    // `kOnlyWrite` rows, so a `kBoth` row takes part in both.
    enum { kBoth, kOnlyRead, kOnlyWrite } filing = kBoth;
};

constexpr char16_t root[] = u"settingsRootName", site[] = u"VyreCreateSite", surface[] = u"VyreCreateSurface",
                   profile[] = u"VyreSuperimposeProfile", section[] = u"VyreViewEditCorridorSection";
constexpr double quarterTurn = 1.5707963267948966;

// An id may have one row for reading and another for saving, with different nodes. For example,
// 0x03012306 is set when a `surface` node older than version 343 is read, but left out when the
// `root` node is saved in such a version.
constexpr NewSetting newSettings[] = {
    {site, 104, 0x01008010, 100},
    {site, 104, 0x01008011, 1},
    {site, 104, 0x01008012, 100},
    {site, 104, 0x01008013, 1},
    {site, 104, 0x01008014, 100},
    {site, 104, 0x01008015, 1},
    {site, 104, 0x0100D501, 100},
    {site, 104, 0x0100D502, 1},
    {site, 104, 0x0100D503, 100},
    {site, 104, 0x0100D504, 1},
    {site, 104, 0x0100D505, 100},
    {site, 104, 0x0100D506, 1},
    {profile, 329, 0x0200FEA5, 0.1, NewSetting::kOnlyRead},
    {profile, 329, 0x0200FEA6, 0.01, NewSetting::kOnlyRead},
    {surface, 343, 0x03012306, 0, NewSetting::kOnlyRead},
    {surface, 343, 0x02012307, 0, NewSetting::kOnlyRead},
    {surface, 343, 0x03012308, 1, NewSetting::kOnlyRead},
    {surface, 343, 0x03012309, 0, NewSetting::kOnlyRead},
    {surface, 343, 0x0D01230A, 0, NewSetting::kOnlyRead},
    {surface, 343, 0x03012B05, 0, NewSetting::kOnlyRead},
    {surface, 343, 0x02012B06, 0, NewSetting::kOnlyRead},
    {surface, 343, 0x03012B07, 0, NewSetting::kOnlyRead},
    {surface, 343, 0x02012B08, 0, NewSetting::kOnlyRead},
    {surface, 343, 0x03011B09, 0, NewSetting::kOnlyRead},
    {surface, 1021, 0x0301230D, 0, NewSetting::kOnlyRead},
    {surface, 1021, 0x0201230E, quarterTurn, NewSetting::kOnlyRead},
    {section, 584, 0x0304C010, 0, NewSetting::kOnlyRead},
    {root, 112, kSettingsShowTooltips, 1},
    {root, 164, kSettingsPopUpEventViewer, 1},
    {root, 184, 0x0204C001, 25},
    {root, 184, 0x0204C002, 25},
    {root, 184, 0x0204C003, 25},
    {root, 184, 0x0304C004, 1},
    {root, 184, 0x0304C005, 1},
    {root, 184, 0x0304C006, 1},
    {root, 184, 0x0304C007, 1},
    {root, 184, 0x0304C008, 1},
    {root, 184, 0x0304C009, 1},
    {root, 184, 0x0204C027, 1.25, NewSetting::kOnlyRead},
    {root, 331, kSettingsNewObjectTooltipState, 1},
    {root, 343, 0x03012306, 0, NewSetting::kOnlyWrite},
    {root, 343, 0x02012307, 0, NewSetting::kOnlyWrite},
    {root, 343, 0x03012308, 0, NewSetting::kOnlyWrite},
    {root, 343, 0x03012309, 0, NewSetting::kOnlyWrite},
    {root, 343, 0x0D01230A, 0, NewSetting::kOnlyWrite},
    {root, 343, 0x03012B05, 0, NewSetting::kOnlyWrite},
    {root, 343, 0x02012B06, 0, NewSetting::kOnlyWrite},
    {root, 343, 0x03012B07, 0, NewSetting::kOnlyWrite},
    {root, 343, 0x02012B08, 0, NewSetting::kOnlyWrite},
    {root, 343, 0x03011B09, 0, NewSetting::kOnlyWrite},
    {root, 403, kSettingsLabelingPromptMethod, 1},
    {root, 473, kSettingsShowExpressionErrors, 0},
    {root, 672, kSettingsSetQuarnUnitVars, 0, NewSetting::kOnlyRead},
    {root, 746, kSettingsDrivingDirection, 0},
    {root, 812, 0x0304C04F, 0, NewSetting::kOnlyWrite},
    {root, 1021, 0x0301230D, 0, NewSetting::kOnlyWrite},
    {root, 1021, 0x0201230E, 0, NewSetting::kOnlyWrite},
};

// Each number is the first version with the change, and the tests use `<`: a drawing of version
// 527 contains the display name, one of version 526 doesn't.
constexpr int withUnitScheme = 645, withoutAlignmentSteps = 329, withDisplayName = 527;

// Calls `call` for each setting of the node `key` that was added after the given version. Skips settings whose `filing`
// is `leftOut`.
template <class Call>
void forEachMissing(VyreAtom key, int version, int leftOut, Call&& call) {
    const std::u16string_view name = key.name(false);  // empty if the key's module isn't loaded
    // For example, a `surface` node of version 400 lacks just the two settings with `since` 1021,
    // because 400 < 343 is false.
    for (const NewSetting& setting : newSettings)
        if (version < setting.since && setting.filing != leftOut && name == setting.node) call(setting);
}

}  // namespace

ErrorStatus VyreDbSettingsNode::dwgOutFieldsVersioned(OxDbDwgFiler* filer, int version) const {
    forEachMissing(getAtom(kGeneralName), version, NewSetting::kOnlyRead,
                   [&](const NewSetting& setting) { excludeFromFiling(setting.id); });
    // Never write these attributes, because they are valid only in the current session.
    for (const std::uint32_t id : {std::uint32_t{kAmbientObjectId}, 0x19003006u}) excludeFromFiling(id);
    const ErrorStatus status = VyreDbTreeNode::dwgOutFieldsVersioned(filer, version);
    // Clear the exclusions before looking at the status, so that they don't outlive a failed write
    // and affect the next one.
    clearFilingExclusions();
    if (status || version < withDisplayName) return status;
    filer->writeText(displayName_);
    return filer->filerStatus();
}

ErrorStatus VyreDbSettingsNode::dwgInFieldsVersioned(OxDbDwgFiler* filer, int version) {
    if (const ErrorStatus status = VyreDbTreeNode::dwgInFieldsVersioned(filer, version)) return status;
    if (version < vyreCurrentObjectVersion()) upgrade(version);
    return version < withDisplayName ? filer->filerStatus() : filer->readText(displayName_);
}

void VyreDbSettingsNode::upgrade(int version) {
    const VyreAtom key = getAtom(kGeneralName);
    forEachMissing(key, version, NewSetting::kOnlyWrite, [&](const NewSetting& setting) {
        // The table holds integers as doubles too. The cast cuts off the fraction, so 1.25 would
        // become 1 if a setting of kind double were set this way.
        if (VyreAttribute::kindOf(setting.id) == VyreAttribute::kDOUBLE)
            setDouble(setting.id, setting.value);
        else
            setInt(setting.id, static_cast<std::int32_t>(setting.value));
    });
    // These are the two ids that a `profile` node of such a version gains through the table. If
    // the key's module isn't loaded, the name is empty and nothing is removed.
    if (version < withoutAlignmentSteps && CString(key.name(false)) == u"VyreVAlignment")
        for (const std::uint32_t id : {0x0200FEA5, 0x0200FEA6}) removeOwn(id);
    if (version < withUnitScheme && key == kRootSettingsKey) {
        VyreAttribute zone(kSettingsCoordZone);
        // The unit class is derived from the coordinate system's code. If the node has no such
        // attribute, the code stays "." and the conversion is still set.
        CString code = u".";
        if (VyreDbSettingsNode::getAttribute(zone)) zone.getString(code);
        setInt(kSettingsFootToMeterConversion, static_cast<std::int32_t>(getCoordSysUnitClass(code)));
    }
}
