/*
 * Each filter here answers in `accept` whether one attribute id may pass. The answers come from
 * three sources: the fixed tables below, the list that `Add` fills and `isListed` searches, and
 * the type info of the attribute, which supplies its category. The list has no fixed meaning: some
 * filters let through only what is in it, others reject what is in it, and two compare it with
 * kinds or categories instead of ids. So the list, page, groups and classification must be set
 * before `accept` is called. The settings node filters build on each other through their
 * constructors, which run from the base class down.
 */
#include "attributes/fields/VyreAttributeFilter.h"

#include <algorithm>

#include "attributes/GeneralAttributes.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"
#include "frame/base/HostProductRegistry.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "typeinfo/TypeInfoOfBin.h"

namespace {

// The size is deduced from the array, so one row of a two-dimensional table can be passed as well.
template <std::size_t count>
bool isIn(const std::uint32_t (&table)[count], std::uint32_t value) {
    return std::ranges::find(table, value) != std::end(table);
}

// --- ids ---

constexpr std::uint32_t tagAttributes[] = {0x01005001, 0x01006006, 0x01007001, 0x01008001,  0x0100D507,
                                           0x0100D508, 0x0100D509, 0x01066028, kGeneralName};
constexpr std::uint32_t pipeRules[] = {0x0205A10C, 0x0205A10D, 0x0205A10E, 0x0205A10F, 0x0205A111,
                                       0x0205A112, 0x0205A113, 0x0305A150, 0x0D05A11A};
constexpr std::uint32_t structureRules[] = {0x0205B105, 0x0205B106, 0x0205B107, 0x0305B131};

constexpr std::uint32_t notInPointGroups[] = {kGeneralDisplayName, kGeneralLayerId,
                                              // Attributes of points.
                                              0x01005001, 0x01005024, 0x02005005, 0x02005006, 0x0200500B, 0x0200500C,
                                              0x0200500D, 0x0200500E, 0x0200500F, 0x02005010, 0x02005026, 0x02005027,
                                              0x02066040, 0x0300501C, 0x0300501D, 0x0300B003, 0x04005004, 0x0800B200,
                                              0x0A00501B, 0x0A005029, 0x10005011, 0x10005017};

using enum VyreFormatPart;

// An entry with a part, such as `kGradeSettings | Unit`, excludes just that part; the table leaves
// the other parts of the same settings alone.
constexpr std::uint32_t notInSettingsDialogs[] = {
    kGeneralName, kGeneralParentName, kGeneralDescription, kGeneralModifiedBy, kGeneralDateModified, kGeneralType,
    // Settings of grades, slopes, latitudes and numbers.
    kGradeSettings | Unit, kSlopeSettings | Unit, kGradeSlopeSettings | Unit, kLatLongSettings | Sign,
    kNumberSettings | DecimalCharacter,
    // Settings of dialogs and projects.
    kSettingsUseCommandDialog, kSettingsUseFileDialog, kSettingsUseDeveloperUI, kSettingsProjectPath,
    kSettingsProjectName, kSettingsODBCDriver, kSettingsDwgID, kSettingsProjectObjects,
    // Settings of the coordinate zone.
    0x0F04C026, 0x0204C027, 0x0304C028, 0x0204C029, 0x0204C02A, 0x0304C02B, 0x0304C02C, 0x0304C02D, 0x0204C02E,
    0x0204C02F, 0x0E04C030, 0x0304C031, 0x0E04C032, 0x1004C033, 0x0E04C034, 0x0204C035, 0x0304C036};
// This category is excluded as a whole, in addition to the single ids above.
constexpr std::uint32_t coordinateZone = 3144;

// The number of the host's edition that doesn't support stations.
constexpr int editionWithoutStations = 2;
constexpr std::uint32_t stationSettings[] = {kStationSettings,
                                             kStationSettings | Unit,
                                             kStationSettings | Precision,
                                             kStationSettings | Rounding,
                                             kStationSettings | Format,
                                             kStationSettings | Sign,
                                             kStationSettings | DelimiterPosition,
                                             kStationSettings | DropDecimalForWholeNumbers,
                                             kStationSettings | MinimumDisplayWidth,
                                             kStationSettings | DelimiterCharacter,
                                             kStationSettings | DropLeadZeros,
                                             0x0304405E,
                                             0x0D0440BA /* SettingsLandXMLParcelDirection */};

constexpr std::uint32_t landXmlFactors[] = {0x02044000, 0x02044001, 0x02044002, 0x02044003};

// --- categories ---

constexpr std::uint32_t surfaceLod = 3216;
// The categories on each page of a dialog. Unused places contain 0, which isn't a category.
constexpr std::uint32_t surfaceCategories[][10] = {
    // borders: Display3D, BorderTypes, Datum
    {3185, 3186, 3193},
    // contours: Display3D, Legend, Intervals, Depressions, ContourSmoothing, ContourRanges
    {3185, 3187, 3188, 3189, 3190, 3203},
    // grid: Display3D, PrimaryGrid, SecondaryGrid
    {3185, 3191, 3192},
    // points: Display3D, PointSize, PointDisplay
    {3185, 3194, 3195},
    // triangles: Display3D
    {3185},
    // watersheds: Display3D, Legend, PointSize, the parts of watersheds, surfaceLabels
    {3185, 3187, 3194, 3196, 3197, 3198, 3199, 3200, 3201, 23},
    // analysis: directions, elevations, slopes, slopeArrows
    {41, 42, 43, 44},
};
// The rows belong to pages 0 and 1. Page 2 has no row, because `VyreAttributeLSCFilter` handles it
// before it looks here.
constexpr std::uint32_t labelCategories[][3] = {
    {81, 3078, 3114},  // Label, Behavior, PlanReadability
    {130, 3077},       // DraggedStateComponents, Leader
};
// GeneralText, ProfileAbbreviations, SuperElevationAbbr, CantAbbr and two categories for the geometry points of
// alignments.
constexpr std::uint32_t abbreviationCategories[] = {3808, 3101, 3300, 3318, 298, 299};

// Pages count from 0, and a page past the last row has no categories. Category 0 must be refused
// before the search, because it would match the unused places: the row {3185} ends in nine zeros.
template <std::size_t pages, std::size_t count>
bool isOnPage(const std::uint32_t (&table)[pages][count], std::uint32_t page, std::uint32_t category) {
    return page < pages && category && isIn(table[page], category);
}

// --- groups for VyreAttributeEntityFilter ---

// Bits 12 to 15 of an id are the number of its group. For each group, this table contains the selectors that accept it,
// as bits.
constexpr std::uint32_t masksOfGroups[16] = {0, 1, 2, 4, 8 | 16, 8, 16, 32};
// The next bit after those in the table, so user-defined attributes are selected independently of
// the groups.
constexpr std::uint32_t userDefinedMask = 64;

// For this kind of entity, the filter accepts the expressions of all kinds.
constexpr std::uint32_t anyEntityKind = 0x0F06600A;
// Kinds of entities, each with the sub-category that expressions for this kind have.
constexpr std::pair<std::uint32_t, std::uint32_t> subCategories[] = {
    {2, 0x0F00B432},    {6, 0x1000B40C},    {7, 0x0F00B433},    {8, 0x0F00B434},   {37, 0x0F00B403},
    {132, 0x0F00B408},  {133, 0x0F00B40A},  {134, 0x0F00B409},  {148, 0x0F00B407}, {1024, 0x0F00B542},
    {1025, 0x0F00B544}, {1026, 0x0F00B543}, {1027, 0x0F00B541}, {1028, 0x0F00B547}};

}  // namespace

// Lets through user-defined attributes only, whatever their kind or category.
bool VyreAttributeUDPFilter::accept(std::uint32_t id) const {
    return VyreAttribute::isUserDefined(id);
}

// Rejects the ids whose `kGuidInName` bit is set.
bool VyreAttributeDynamicAttributesFilter::accept(std::uint32_t id) const {
    return !(id & VyreAttribute::kGuidInName);
}

// Text with properties passes by its kind alone. A plain string passes only if its id is also in
// the shared list of property texts.
bool VyreAttributeTextWithPropertiesFilter::accept(std::uint32_t id) const {
    const auto kind = VyreAttribute::kindOf(id);
    return kind == VyreAttribute::kMTEXTWITHPROPERTIES ||
           (kind == VyreAttribute::kSTRING && VyreAttribute::s_PropertyTextAttrList.found(id));
}

bool VyreAttributeTagFilter::accept(std::uint32_t id) const {
    return isIn(tagAttributes, id);
}

// With an empty list, this accepts every id.
bool VyreAttributeFilterOut::accept(std::uint32_t id) const {
    return !isListed(id);
}

// `accept` rejects the ids of the table only because they are put in the list here.
void VyreAttributePointGroupFilter::Initialize() {
    Add(notInPointGroups);
}
bool VyreAttributePointGroupFilter::accept(std::uint32_t id) const {
    return !isListed(id);
}

// With an empty list, this accepts nothing.
bool VyreAttributeFilterIn::accept(std::uint32_t id) const {
    return isListed(id);
}

// The list holds kinds of attributes here, not ids.
bool VyreAttributeAttrTypeFilter::accept(std::uint32_t id) const {
    return isListed(VyreAttribute::kindOf(id));
}

// The list holds categories here. Id 0 and a missing drawing are refused before the type info is
// looked up, and hidden attributes are refused even if their category is listed.
bool VyreAttributeCategoryFilterIn::accept(std::uint32_t id) const {
    const auto* const info = id && drawing_ ? VyreAttribute::getTypeInfo(id, drawing_) : nullptr;
    return info && !info->isHidden() && isListed(info->getCategory());
}

// The table says what is possible and the list takes ids away from it, so with an empty list the
// whole table passes.
bool VyreAttributePipeRulesFilter::accept(std::uint32_t id) const {
    return isIn(pipeRules, id) && !isListed(id);
}
bool VyreAttributeStructureRulesFilter::accept(std::uint32_t id) const {
    return isIn(structureRules, id) && !isListed(id);
}

// Listed ids are rejected on every page, and ids without type info pass on every page. Pages 0 to
// 6 use the rows of the table; page 7, one past the last row, takes every category except
// `surfaceLod`. For example, category 3194 passes on pages 3, 5 and 7.
bool VyreAttributeSurfaceStyleFilter::accept(std::uint32_t id) const {
    if (isListed(id)) return false;
    const auto info = typeInfoOfBin(bin_, id);
    if (!info) return true;
    const std::uint32_t category = info->getCategory();
    return page_ == 7 ? category != surfaceLod : isOnPage(surfaceCategories, page_, category);
}

bool VyreAttributeLSCFilter::accept(std::uint32_t id) const {
    if (isListed(id)) return false;
    // This page shows everything that isn't listed, so no type info is needed.
    if (page_ == 2) return true;
    const auto info = typeInfoOfBin(bin_, id);
    return !info || isOnPage(labelCategories, page_, info->getCategory());
}

// Unlike the two filters above, this one rejects an id without type info and doesn't consult the
// list.
bool VyreAttributeAbbreviationsFilter::accept(std::uint32_t id) const {
    const auto* const info = VyreAttribute::getTypeInfo(id, drawing_);
    return info && isIn(abbreviationCategories, info->getCategory());
}

// Translates back from the sub-category of an expression to the kind of entity, so 0x0F00B433
// gives 7. A sub-category without a row is returned unchanged and serves as its own kind, which
// `accept` allows for by comparing the two directly.
std::uint32_t VyreAttributeEntityFilter::entityKindOfSubCategory(std::uint32_t subCategory) {
    const auto* const found = std::ranges::find(subCategories, subCategory, [](const auto& row) { return row.second; });
    return found == std::end(subCategories) ? subCategory : found->first;
}

// Stores `Unclassified` as 0, as `accept` does with the category of an attribute, so that both
// spellings compare equal.
void VyreAttributeEntityFilter::setClassification(std::uint32_t classification) {
    classification_ = classification == VyreCategory::Unclassified ? 0 : classification;
}

bool VyreAttributeEntityFilter::accept(std::uint32_t id) const {
    // For 0x01005001 the group is 5 and its mask 8. Group 4 passes with either of the bits 8 and
    // 16. Groups 8 to 15 have the mask 0, so their ids can pass only as user-defined attributes
    // below.
    if (groups_ & masksOfGroups[id >> 12 & 15]) return true;
    if (!(groups_ & userDefinedMask) || !VyreAttribute::isUserDefined(id)) return false;
    if (classification_ == VyreCategory::All && !entityKind_) return true;

    const auto* const info = VyreAttribute::getTypeInfo(id, drawing_);
    // Without type info neither the classification nor the kind can be compared, so the attribute
    // isn't held back.
    if (!info) return true;
    // The category of an attribute without a classification is 0 or `Unclassified`.
    const std::uint32_t category = info->getCategory() == VyreCategory::Unclassified ? 0 : info->getCategory();
    if (classification_ != VyreCategory::All && category != classification_) return false;
    // Only expressions are tied to a kind of entity; other user-defined attributes have passed all
    // their checks by now.
    if (!entityKind_ || VyreAttribute::kindOf(id) != VyreAttribute::kEXPRESSION) return true;
    const std::uint32_t subCategory = info->getSubCategory();
    // The kind may be given as the sub-category itself or as a number from the table: both 7 and
    // 0x0F00B433 accept an expression with the sub-category 0x0F00B433.
    return entityKind_ == anyEntityKind || entityKind_ == subCategory ||
           std::ranges::count(subCategories, std::pair(entityKind_, subCategory));
}

// Replaces both the list and the categories, so earlier additions are lost. Add further ids after
// this call.
void VyreAttributeSettingsNodeFilter::setDefaults() {
    Clear();
    Add(notInSettingsDialogs);
    if (getHostProductKind() == editionWithoutStations) Add(stationSettings);
    categories_ = {coordinateZone};
}
// An id without type info is rejected, even if nothing excludes it.
bool VyreAttributeSettingsNodeFilter::accept(std::uint32_t id) const {
    const auto* const info = VyreAttribute::getTypeInfo(id, drawing_);
    return info && !categories_.contains(info->getCategory()) && !isListed(id);
}

VyreAttributeRootSettingsNodeExclusionFilter::VyreAttributeRootSettingsNodeExclusionFilter(OxDbDatabase* drawing)
    : VyreAttributeSettingsNodeFilter(drawing) {
    // Drop whatever the base class has excluded, so that only the ids of the root settings count.
    Clear();
    ClearCategories();
    const SmartObject<OxDbObject> root(getRootSettingsNodeId(drawing));
    KivULongList ids;
    // If there is no bin, `ids` stays empty and the filter accepts every id that has type info.
    if (const auto* const bin = vyreGetAttributeBin(root.get())) bin->getAttrIds(ids);
    Add(ids);
}

VyreAttributeLandXMLSettingsNodeExclusionFilter::VyreAttributeLandXMLSettingsNodeExclusionFilter(OxDbDatabase* drawing)
    : VyreAttributeRootSettingsNodeExclusionFilter(drawing) {
    // The base constructor has already cleared and refilled the list, so these ids add to those of
    // the root settings.
    Add(landXmlFactors);
}
