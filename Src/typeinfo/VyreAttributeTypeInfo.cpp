/*
 * Implements what the type infos of attributes have in common: default handling of values, the
 * maps of named choices, texts for presentation, and the count of values in use. The choices are
 * kept either as one map or as a list of maps, and the other methods reach them through getters
 * that hide the difference. Numbers shown as words pass through isEnumValue first, which also
 * ensures that there is a map to read. Changes of the use count are reported to listeners when an
 * attribute starts or stops being shared.
 */
#include "typeinfo/VyreAttributeTypeInfo.h"

#include <algorithm>

#include "Utils/MemoryUsage.h"
#include "atoms/VyreAtom.h"
#include "framework/KivSystemTools.h"
#include "resources/KivResMgr.h"
#include "runtime/UnloadingModule.h"
#include "text/Words.h"
#include "typeinfo/EnumChoice.h"
#include "typeinfo/MTextEscape.h"

VYRE_DEFINE_CLASS(VyreAttributeTypeInfo, OxRxObject)

std::uint32_t VyreAttributeTypeInfo::registrationCounter_ = 0;

// The maps have a single owner, so the copy needs clones. The use count and the listeners belong
// to one object and aren't taken over.
VyreAttributeTypeInfo::VyreAttributeTypeInfo(const VyreAttributeTypeInfo& other)
    : OxRxObject(other), copied_(other.copied_) {
    if (other.enumMap_) enumMap_ = other.enumMap_->clone();
    for (const auto& map : other.enumMapList_) enumMapList_.push_back(map->clone());
}

VyreAttributeTypeInfo::~VyreAttributeTypeInfo() = default;

void VyreAttributeTypeInfo::forget(const UnloadingModule& module) {
    // After the module is gone, a callback or map that belongs to it could no longer be used.
    if (module.has(copied_.callback)) copied_.callback = nullptr;
    if (module.has(enumMap_.get())) enumMap_.reset();
    std::erase_if(enumMapList_, [&](const auto& map) { return module.has(map.get()); });
}

void VyreAttributeTypeInfo::setUp(const Traits& traits) {
    copied_.editorKind = traits.editor;
    copied_.settingsGroupId = traits.settingsGroup;
    copied_.unitSettingId = traits.unitSettingId;
    copied_.callback = hostCallback(traits.callback);
}

// --- values ---

CString VyreAttributeTypeInfo::formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                                               OxDbDatabase* drawing) const {
    return escapeMText(formatValue(value, format, drawing));
}

VyreUnitConversion VyreAttributeTypeInfo::convertUnits(VyreAttribute&, const VyreFormatInfo&, OxDbDatabase*) const {
    return VyreUnitConversion::NothingToConvert;
}

VyreUnitConversion VyreAttributeTypeInfo::convertUnitsForObject(VyreAttribute& value, OxDbObjectId object) const {
    return convertUnits(value, getFormatInfo(object), object.database());
}

OxDbObjectId VyreAttributeTypeInfo::getObjectIdFromName(const CString&, OxDbDatabase*) const {
    return OxDbObjectId();
}

// --- the values to choose from ---

const VyreEnumMap* VyreAttributeTypeInfo::getEnumMapAt(std::size_t index) const {
    // Without a list the index is ignored, so each index gives the one map. With a list of two
    // maps, index 2 gives null.
    if (!copied_.usesEnumMapList) return enumMap_.get();
    return index < enumMapList_.size() ? enumMapList_[index].get() : nullptr;
}

void VyreAttributeTypeInfo::cloneEnumMapAt(std::size_t index, std::unique_ptr<VyreEnumMap>& map) const {
    // If there is no map, `map` keeps what it held before.
    if (const VyreEnumMap* const found = getEnumMapAt(index)) map = found->clone();
}
void VyreAttributeTypeInfo::cloneEnumMap(std::unique_ptr<VyreEnumMap>& map) const {
    if (const VyreEnumMap* const found = getEnumMap()) map = found->clone();
}

int VyreAttributeTypeInfo::getEnumMapSizes(std::vector<std::uint32_t>& sizes, OxDbDatabase* drawing) const {
    sizes.clear();
    const std::size_t count = copied_.usesEnumMapList ? enumMapList_.size() : 1;
    // Missing maps are skipped, so a type info without choices gives 0 and an empty list.
    for (std::size_t i = 0; i < count; ++i)
        if (const VyreEnumMap* const map = getEnumMapAt(i)) sizes.push_back(map->getValues(drawing).get_count());
    return static_cast<int>(sizes.size());
}

void VyreAttributeTypeInfo::setEnumMap(std::unique_ptr<VyreEnumMap> map) {
    // In the single mode a new map replaces the old one, and null removes it. In the list mode
    // each call appends a map and null is ignored, which keeps null out of the list that other
    // methods dereference.
    if (!copied_.usesEnumMapList)
        enumMap_ = std::move(map);
    else if (map)
        enumMapList_.push_back(std::move(map));
}

bool VyreAttributeTypeInfo::copyValueMap(ValueMap& map) const {
    if (copied_.valueMap) map = *copied_.valueMap;
    return copied_.valueMap.has_value();
}

// --- presentation ---

CString VyreAttributeTypeInfo::getDisplayName() const {
    // A text set directly wins over one from the resources. The id is looked up in the module for
    // display names or, if none is set, in the general resource module.
    if (!copied_.displayName.IsEmpty()) return copied_.displayName;
    const CString& module = copied_.displayNameModule.IsEmpty() ? copied_.resourceModule : copied_.displayNameModule;
    return copied_.displayNameId ? KivResMgr::load(module, copied_.displayNameId) : CString();
}

CString VyreAttributeTypeInfo::getDescription() const {
    if (!copied_.description.IsEmpty()) return copied_.description;
    return copied_.descriptionId ? KivResMgr::load(copied_.resourceModule, copied_.descriptionId) : CString();
}

CString VyreAttributeTypeInfo::getCategoryName() const {
    return categoryName_.IsEmpty() ? CString(VyreAtom(copied_.category).name(true)) : categoryName_;
}

void* VyreAttributeTypeInfo::getDefaultResourceInstance() const {
    return copied_.instanceModule.IsEmpty() ? nullptr : KivSystemTools::moduleInstance(copied_.instanceModule);
}

// --- numbers that are shown as words ---

namespace {

VyreEnumMap::Value enumValueOf(const VyreAttribute& value) {
    if (value.kind() == VyreAttribute::kINT || value.kind() == VyreAttribute::kENUM)
        return value.value<std::uint32_t>();
    // Object ids need all 64 bits. Kinds that can't stand for a choice give 0.
    return value.isObjectId() ? value.value<std::uint64_t>() : 0;
}

}  // namespace

// Sets `id` only on success. Success also means that getEnumMap() isn't null and has values, so
// callers may dereference it.
bool VyreAttributeTypeInfo::getEnumValueId(std::uint32_t& id) const {
    if (!copied_.enumValueId) return false;
    const VyreEnumMap* const map = getEnumMap();
    if (!map || map->getValues(nullptr).empty()) return false;
    id = copied_.enumValueId;
    return true;
}

bool VyreAttributeTypeInfo::isEnumValue(const VyreAttribute& value) const {
    std::uint32_t id = 0;
    return getEnumValueId(id) && value.id() == id;
}

bool VyreAttributeTypeInfo::formatValueByEnumMap(CString& text, const VyreAttribute& value, OxDbObjectId object) const {
    if (!isEnumValue(value) || !object.isValid() || object.isErased()) return false;
    // The value already is text, so this reports success but leaves `text` untouched. The overload
    // with a format does so only if that text isn't empty.
    if (value.isText()) return true;
    const VyreEnumMap& map = *getEnumMap();
    // getString takes no drawing, so getValues is given it beforehand. Its result isn't needed
    // here.
    map.getValues(object.database());
    text = map.getString(value.kind() == VyreAttribute::kATOM ? value.value<std::uint32_t>() : enumValueOf(value));
    return true;
}

bool VyreAttributeTypeInfo::formatValueByEnumMap(CString& text, const VyreAttribute& value,
                                                 const VyreFormatInfo& format, OxDbDatabase* drawing) const {
    if (!isEnumValue(value)) return false;
    if (value.isText()) {
        CString held;
        value.getString(held);
        return !held.IsEmpty();
    }
    const VyreEnumMap& map = *getEnumMap();
    map.getValues(drawing);
    text = convertCase(map.getString(enumValueOf(value)), static_cast<std::uint32_t>(format.getCaseCode()));
    return true;
}

bool VyreAttributeTypeInfo::parseValueByEnumMap(const CString& text, VyreAttribute& value) const {
    // isEnumValue must come first, because it guarantees the map that is dereferenced at the end.
    return isEnumValue(value) && value.kind() != VyreAttribute::kINT64 && readChoice(*getEnumMap(), text, value);
}

bool VyreAttributeTypeInfo::validateValueByEnumMap(const VyreAttribute& value, OxDbObjectId object, CString* message,
                                                   char16_t typed) const {
    return isEnumValue(value) && getEnumMap()->validate(value, object, message, typed);
}

// --- number of values ---

int VyreAttributeTypeInfo::decrementUseCount() {
    // Doesn't take the count below 0: at 0 it stays 0 and no listener is called.
    return useCount_ > 0 ? addToUseCount(-1) : useCount_;
}

int VyreAttributeTypeInfo::addToUseCount(int count) {
    const bool wasShared = useCount_ > 1;
    useCount_ += count;
    // Listeners hear only of a crossing between 1 and 2. Going from 1 to 2 reports true, from 2 to
    // 5 nothing, and from 5 to 1 false.
    if (const bool isShared = useCount_ > 1; isShared != wasShared) {
        const auto listeners = useListeners_;  // a copy, because a notified listener may remove itself
        for (VyreTypeInfoUseListener* listener : listeners) listener->sharedChanged(isShared);
    }
    return useCount_;
}

void VyreAttributeTypeInfo::addUseListener(VyreTypeInfoUseListener& listener) {
    // Removing it first means that a listener added twice is still called once. The list doesn't
    // own its listeners, so they must remove themselves before they are destroyed.
    removeUseListener(listener);
    useListeners_.push_back(&listener);
}

void VyreAttributeTypeInfo::removeUseListener(VyreTypeInfoUseListener& listener) {
    std::erase(useListeners_, &listener);
}

// --- memory ---

std::uint64_t VyreAttributeTypeInfo::getMemorySize(bool includeSelf) const {
    std::uint64_t sum = (includeSelf ? objectSize() : 0) + ownMemory() + (copied_.ownerData ? 16 : 0);
    for (const CString* text : {&copied_.displayNameModule, &copied_.resourceModule, &copied_.instanceModule,
                                &copied_.placeholder, &copied_.displayName, &copied_.description, &categoryName_})
        sum += memoryUsage(*text, false);
    if (copied_.valueMap) sum += memoryUsage(*copied_.valueMap, false);
    // The maps are separate objects outside this one, so their own size is included. For the list,
    // the pointers it stores are added too.
    if (enumMap_) sum += enumMap_->getMemorySize(true);
    if (settingUnitMap_) sum += settingUnitMap_->getMemorySize(true);
    for (const auto& map : enumMapList_) sum += sizeof map + map->getMemorySize(true);
    return sum;
}
