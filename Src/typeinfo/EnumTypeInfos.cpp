/*
 * Turns attributes that hold one choice from a list into text and back, with an enum map as the
 * link between stored number and shown text. Typed text goes through `readChoice`, and both
 * formatting functions go through `textOf`, so each direction has a single place where the lookup
 * happens. The map is either handed over at construction or, for the classes whose choices depend
 * on a code, built on request by `cloneEnumMap`. The functions that use the map cope with there
 * being none.
 */
#include "typeinfo/EnumTypeInfos.h"

#include "Utils/MemoryUsage.h"
#include "Utils/ModuleText.h"
#include "settings/base/SettingIds.h"
#include "text/Numbers.h"
#include "text/Words.h"
#include "typeinfo/EnumChoice.h"

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoUserDefinedEnum, VyreAttributeTypeInfo, 21099)

VyreAttributeTypeInfoEnum::VyreAttributeTypeInfoEnum(std::unique_ptr<VyreEnumMap> choices) {
    setUp({.editor = kListEditor, .settingsGroup = kGeneralSettings});
    VyreAttributeTypeInfo::setEnumMap(std::move(choices));
}

static std::unique_ptr<VyreEnumMap> makeMap(std::span<const VyreCodeText> choices) {
    VyreEnumMapStatic::Table table;
    for (const auto& [value, textId] : choices) table.emplace_back(value, textId);
    return std::make_unique<VyreEnumMapStatic>(std::move(table), vyreResourceModule);
}

// Delegates to the constructor above, so the editor and the map are already set up when the
// resource module is set.
VyreAttributeTypeInfoEnum::VyreAttributeTypeInfoEnum(std::span<const VyreCodeText> choices)
    : VyreAttributeTypeInfoEnum(makeMap(choices)) {
    setResourceModule(vyreResourceModule);
}

// --- values ---

bool readChoice(const VyreEnumMap& choices, const CString& text, VyreAttribute& value) {
    const auto kind = value.kind();
    const bool isLong = kind == VyreAttribute::kINT64;
    if (!isLong && kind != VyreAttribute::kINT && kind != VyreAttribute::kENUM && kind != VyreAttribute::kATOM)
        return false;
    // The text is looked up before it is read as a number. A choice whose text is itself a number
    // therefore wins over the choice with that number.
    VyreEnumMap::Value choice = 0;
    if (!choices.findValue(text, choice)) {
        std::u16string_view rest;
        choice = static_cast<VyreEnumMap::Value>(readInteger(text, 0, &rest));
        // A 32-bit attribute can't hold a larger number. Without this check, 4294967297 could
        // match a choice and would then be stored as 1 by the cast below.
        const bool fits = isLong || choice <= UINT32_MAX;
        if (CString known; !rest.empty() || !fits || !choices.findString(choice, known)) return false;
    }
    if (isLong)
        value.setValue<std::uint64_t>(choice);
    else
        value.setValue<std::uint32_t>(static_cast<std::uint32_t>(choice));
    return true;
}

// 32-bit kinds are read as unsigned, so a stored -1 is looked up as 4294967295. A kind that holds
// no choice gives 0, which the caller then looks up like any other number.
static VyreEnumMap::Value choiceOf(const VyreAttribute& value) {
    switch (value.kind()) {
        case VyreAttribute::kINT:
        case VyreAttribute::kENUM:
        case VyreAttribute::kATOM:
            return value.value<std::uint32_t>();
        default:
            return value.kind() == VyreAttribute::kINT64 || value.isObjectId() ? value.value<std::uint64_t>() : 0;
    }
}

// An attribute that already holds text is returned as it is, without a look at the map. With
// neither text nor a map, the result is empty.
static CString textOf(const VyreAttribute& value, const VyreEnumMap* choices, OxDbDatabase* drawing) {
    CString text;
    if (value.isText())
        value.getString(text);
    else if (choices) {
        choices->getValues(drawing);  // some enum maps must first read their values from the drawing
        text = choices->getString(choiceOf(value));
    }
    return text;
}

bool VyreAttributeTypeInfoEnum::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId, CString*) const {
    const VyreEnumMap* const choices = getEnumMap();
    return choices && readChoice(*choices, text, value);
}

bool VyreAttributeTypeInfoEnum::validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                                              char16_t typed) const {
    const VyreEnumMap* const choices = getEnumMap();
    return choices && choices->validate(value, object, message, typed);
}

CString VyreAttributeTypeInfoEnum::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                               OxDbDatabase* drawing) const {
    const CString text = textOf(value, getEnumMap(), drawing);
    // Only texts from the enum map are converted to the case that the format asks for. Text that
    // the attribute itself holds keeps its case.
    return value.isText() ? text : convertCase(text, static_cast<std::uint32_t>(format.getCaseCode()));
}

// There is no format here, so the case isn't converted. The object serves only to find the drawing
// for the enum map.
CString VyreAttributeTypeInfoEnum::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    return textOf(value, getEnumMap(), object.database());
}

// --- linked attributes ---

void VyreAttributeTypeInfoEnum::setLinkedAttributeIds(IdsByValue idsByValue, KivULongList ids) {
    // Both members are replaced together, so links from an earlier call don't remain.
    linkedIdsByValue_ = std::move(idsByValue);
    linkedIds_ = ids;
}

std::uint64_t VyreAttributeTypeInfoEnum::ownMemory() const {
    return memoryUsage(linkedIds_, false) + memoryUsage(linkedIdsByValue_, false);
}

// --- choices that depend on a code ---

void VyreAttributeTypeInfoEnumPrecision::cloneEnumMap(std::unique_ptr<VyreEnumMap>& map) const {
    // The caller gets its own copy, which replaces what `map` held. The code must be one that has
    // a precision map, because the result is used directly.
    map = getPrecisionEnumMap(getCode())->clone();
}

static std::unique_ptr<VyreEnumMap> formsOfDegrees() {
    return createUnitFormatEnumMap({kDecimalForm, kDmsSymbols, kDmsSpacedSymbols, kDmsDecimal});
}

VyreAttributeTypeInfoEnumAngularFormat::VyreAttributeTypeInfoEnumAngularFormat(
    const VyreAttributeTypeInfoEnumAngularFormat& other)
    : VyreComputedEnumTypeInfo(other) {
    VyreAttributeTypeInfoEnum::setEnumMap(formsOfDegrees());
}

void VyreAttributeTypeInfoEnumAngularFormat::cloneEnumMap(std::unique_ptr<VyreEnumMap>& map) const {
    // Only degrees have forms with minutes and seconds. With any other code, the decimal form is
    // the only choice.
    map = getCode() == kDegree ? formsOfDegrees() : createUnitFormatEnumMap({kDecimalForm});
}

// --- unit settings ---

std::unique_ptr<VyreAttributeTypeInfo> createUnitEnumTypeInfo(std::uint32_t unitSettingId) {
    // Returns null if the setting has no unit list, so callers must check the result.
    auto units = getUnitListForSetting(unitSettingId);
    return units ? std::make_unique<VyreAttributeTypeInfoEnum>(std::move(units)) : nullptr;
}
