/*
 * Holds ordering and lookup rules for data shortcuts. Values compare by the properties that their
 * use mask selects, and pairs compare by key first and by value second. A constant table turns an
 * object's type name into a kind number and a folder name, and a value finds its own kind through
 * it. The static members of VyreDataReferences are state shared by the whole process.
 */
#include "projects/base/VyreDataShortcutValue.h"

#include <algorithm>

#include "projects/base/DataReferenceScopes.h"
#include "projects/base/ObjectTypes.h"

// --- values ---

std::int32_t VyreDataShortcutValue::getObjectKind() const {
    return getObjectTypeKind(objectType_);
}

void VyreDataShortcutValue::addSourceItem(const SourceItem& item) {
    // The first item with a given masterFileId wins. To replace it, remove the old one first.
    if (std::ranges::find(sourceItems_, item.masterFileId, &SourceItem::masterFileId) == sourceItems_.end())
        sourceItems_.push_back(item);
}

void VyreDataShortcutValue::removeSourceItem(const SourceItem& item) {
    std::erase_if(sourceItems_, [id = item.masterFileId](const SourceItem& own) { return own.masterFileId == id; });
}

bool VyreDataShortcutValue::getSourceItem(std::uint32_t index, SourceItem& item) const {
    if (index >= sourceItems_.size()) return false;
    item = sourceItems_[index];
    return true;
}

bool operator<(const VyreDataShortcutValue& a, const VyreDataShortcutValue& b) {
    if (a.useMask_ != b.useMask_) return a.useMask_ < b.useMask_;
    std::strong_ordering order = std::strong_ordering::equal;
    // The masks are equal here, so asking `a` alone is enough. The first difference decides,
    // because later calls leave `order` alone.
    const auto compare = [&](VyreDataShortcutValue::Use property, const auto& ofA, const auto& ofB) {
        if (order == 0 && a.uses(property)) order = ofA <=> ofB;
    };
    compare(a.kUseFile, a.sourceFile_, b.sourceFile_);
    compare(a.kUseType, a.objectType_, b.objectType_);
    compare(a.kUseName, a.objectName_, b.objectName_);
    compare(a.kUseVersion, a.version, b.version);
    compare(a.kUseLayer, a.layer_, b.layer_);
    compare(a.kUseColor, a.color, b.color);
    compare(a.kUseLineweight, a.lineweight, b.lineweight);
    compare(a.kUseLineType, a.lineType_, b.lineType_);
    // The low half goes first, so this isn't numeric order: high 1, low 5 sorts after high 2, low
    // 3.
    compare(a.kUseHandle, a.handle_.low(), b.handle_.low());
    compare(a.kUseHandle, a.handle_.high(), b.handle_.high());
    return order < 0;
}

// --- types ---

namespace {

struct ObjectType {
    std::u16string_view name;
    int kind;
    // Empty for types that have a kind but no folder name, such as VyreDbAlignmentRail with kind
    // 3.
    const char16_t* folder = u"";
};
constexpr ObjectType objectTypes[] = {
    {u"VyreDbSurfaceTin", 1, u"Surfaces"},
    {u"VyreDbSurfaceGrid", 2, u"Surfaces"},
    {u"VyreDbAlignment", 3, u"Alignments"},
    {u"VyreDbAlignmentOffset", 3},
    {u"VyreDbAlignmentCurbReturn", 3},
    {u"VyreDbAlignmentMisc", 3},
    {u"VyreDbAlignmentRail", 3},
    {u"VyreDbVAlignment", 4, u"Profiles"},
    {u"VyreDbNetwork", 5, u"Pipe Networks"},
    {u"VyreDbPressurePipeNetwork", 6},
    {u"VyreDbViewFrameGroup", 7, u"View Frame Group"},
    {u"VyreDbCorridor", 8, u"Corridors"},
    {u"VyreDbSampleLineGroup", 10},
};

const ObjectType& findObjectType(std::u16string_view name) {
    // Used for names that aren't in the table, so callers get kind 0 and an empty folder instead
    // of a null pointer. The match is exact, including case.
    static constexpr ObjectType unknown{u"", 0};
    const auto found = std::ranges::find(objectTypes, name, &ObjectType::name);
    return found == std::end(objectTypes) ? unknown : *found;
}

}  // namespace

const char16_t* getObjectTypeFolderName(TextView objectType) {
    return findObjectType(objectType).folder;
}

int getObjectTypeKind(TextView objectType) {
    return findObjectType(objectType).kind;
}

// --- pairs and scopes ---

bool VyreDataSharing::operator<(const VyreShortcutPair& a, const VyreShortcutPair& b) {
    // A pair without a key sorts before one with a key. Two pairs without keys go on to compare
    // values, as do pairs with equal keys.
    if (!a.key || !b.key) {
        if (a.key || b.key) return !a.key;
    } else if (!(*a.key == *b.key)) {
        return *a.key < *b.key;
    }
    // A missing value sorts before a present one, and two missing values are equal.
    return a.value && b.value ? *a.value < *b.value : !a.value && b.value;
}

int VyreDataReferences::processing_ = 0;
bool VyreDataReferences::validating_ = false;
bool VyreDataReferences::useXRefDb_ = false;

void VyreShortcutPairContext::set(std::int32_t newState, const VyreDataSharing::VyreShortcutPair* newPair,
                                  bool newFlag) {
    state = newState;
    flag = newFlag;
    // `newPair` may be the context's own pair, so copy it first. The old pair is destroyed last, after the context has
    // its new values.
    auto next = newPair ? *newPair : VyreDataSharing::VyreShortcutPair();
    std::swap(pair, next);
}
