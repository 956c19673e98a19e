// The format settings of type infos: the codes that users can choose for each setting, and the codes that an object's
// settings contain.

#include <numeric>

#include "attributes/IVyreAttributeBin.h"
#include "attributes/ObjectAttributeBin.h"
#include "database/OxDbObject.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// --- the choices for each setting ---

namespace {

std::unique_ptr<VyreEnumMapStatic> createSettingsUnitMap(const KivULongList& units) {
    return createUnitEnumMap(units, true);
}
template <bool fractional>
std::unique_ptr<VyreEnumMapStatic> createPrecisionMap(const KivULongList& codes) {
    return createPrecisionEnumMap(codes, fractional, true);
}

// All type infos share these enum maps: the palette uses a new copy of a type info for each property that it shows. The
// key is the list and its codes. A local variable would be destroyed before the static objects of other modules, which
// may still use type infos.
std::map<std::pair<int, std::vector<std::uint32_t>>, std::unique_ptr<VyreEnumMapStatic>> sharedMaps;

}  // namespace

const VyreEnumMapStatic* VyreAttributeTypeInfo::sharedMap(FormatList list, std::vector<std::uint32_t> codes) const {
    static constexpr std::unique_ptr<VyreEnumMapStatic> (*create[kFormatListCount])(const KivULongList&) = {
        createFormatComponentEnumMap, createSettingsUnitMap,   createPrecisionMap<false>,  createPrecisionMap<true>,
        createRoundingEnumMap,        createFormatEnumMap2449, createUnitFormatEnumMap,    createAngleFormatEnumMap,
        createFormatEnumMap2593,      createFormatEnumMap2609, createFormatEnumMap2785,    createFormatEnumMap2657,
        createFormatEnumMap2801,      createFormatEnumMap2817, createSignEnumMap,          createFormatEnumMap2673,
        createFormatEnumMap2705,      createFormatEnumMap2707, createStationFormatEnumMap,
    };
    auto& [key, map] = *sharedMaps.try_emplace({list, std::move(codes)}).first;
    if (!map) {
        KivULongList choices;
        for (const std::uint32_t code : key.second) choices.push_back(code);
        map = create[list](choices);
    }
    return formatMaps_[list] = map.get();
}

const VyreEnumMap* VyreAttributeTypeInfo::cachedMapOfRange(FormatList list, std::uint32_t first,
                                                           std::uint32_t last) const {
    if (formatMaps_[list]) return formatMaps_[list];
    std::vector<std::uint32_t> codes(last - first + 1);
    std::iota(codes.begin(), codes.end(), first);
    return sharedMap(list, std::move(codes));
}

const VyreEnumMap* VyreAttributeTypeInfo::getAttributeEnumMap() const {
    if (!settingUnitMap_) settingUnitMap_ = getUnitListForSetting(getUnitSettingId());
    return settingUnitMap_.get();
}
const VyreEnumMap* VyreAttributeTypeInfo::getPrecisionEnumMap(std::uint32_t numberForm) const {
    if (numberForm < kDmsSymbols || numberForm > kDmsDashes) return cachedMapOfRange(kPrecisionList, 2385, 2393);
    return cachedMap(kAnglePrecisionList, {2385, 2386, 2387, 2388, 2389, 2390, 2391, 2392, 2393, 2398, 2399, 2400, 2401,
                                           2402, 2403, 2404, 2405});
}
const VyreEnumMap* VyreAttributeTypeInfo::getRoundingEnumMap() const {
    return cachedMapOfRange(kRoundingList, 2433, 2436);
}
const VyreEnumMap* VyreAttributeTypeInfo::getFormatEnumMap2449() const {
    return cachedMapOfRange(kCaseList, 2449, 2452);
}
const VyreEnumMap* VyreAttributeTypeInfo::getAngleFormatEnumMap() const {
    return cachedMapOfRange(kAngleFormatList, 2545, 2557);
}
const VyreEnumMap* VyreAttributeTypeInfo::getFormatEnumMap2593() const {
    return cachedMapOfRange(kSignList, 2593, 2599);
}
const VyreEnumMap* VyreAttributeTypeInfo::getFormatEnumMap2785() const {
    return cachedMapOfRange(kDirectionStyleList, 2785, 2787);
}
// The last code for a decimal symbol or a grouping symbol stands for a symbol that the user has typed. The next two
// functions leave it out.
const VyreEnumMap* VyreAttributeTypeInfo::getFormatEnumMap2657() const {
    return cachedMapOfRange(kDecimalSymbolList, 2657, kCustomDecimalSymbol - 1);
}
const VyreEnumMap* VyreAttributeTypeInfo::getFormatEnumMap2801() const {
    return cachedMapOfRange(kGroupingSymbolList, 2801, kFreeGroupingSymbol - 1);
}
const VyreEnumMap* VyreAttributeTypeInfo::getFormatEnumMap2817() const {
    return cachedMapOfRange(kGroupingList, 2817, 2821);
}
const VyreEnumMap* VyreAttributeTypeInfo::getBaseCharEnumMap() const {
    return cachedMapOfRange(kStationSymbolList, 2689, 2697);
}
const VyreEnumMap* VyreAttributeTypeInfo::getFormatEnumMap2673() const {
    return cachedMapOfRange(kStationSymbolPositionList, 2673, 2677);
}
const VyreEnumMap* VyreAttributeTypeInfo::getFormatEnumMap2705() const {
    return cachedMapOfRange(kZeroFractionList, kDropZeroFraction, kKeepZeroFraction);
}
const VyreEnumMap* VyreAttributeTypeInfo::getFormatEnumMap2707() const {
    return cachedMapOfRange(kLeadingZerosList, kDropLeadingZeros, kKeepLeadingZeros);
}
const VyreEnumMap* VyreAttributeTypeInfo::getMinDisplayWidthEnumMap() const {
    return cachedMapOfRange(kMinimumWidthList, 2721, 2753);
}

// --- the settings of an object ---

namespace {

// Says where to find the code of a component, which is one setting of a format. The code is either the value of an
// attribute in the type info's settings group, or the same for all objects.
struct ComponentSource {
    VyreFormatPart part = {};
    std::uint32_t fixedCode = 0;
    int (*toCode)(int) = nullptr;  // converts the attribute's value to a code; null if the value is a code
};

using Part = VyreFormatPart;
constexpr ComponentSource componentSources[] = {
    {.part = Part::Unit, .toCode = VyreFormatInfo::builtinUnitToSettingsUnit},  // kUnitComponent
    {.part = Part::Format},
    {.part = Part::Precision, .toCode = VyreFormatInfo::precisionToCode},
    {.part = Part::Rounding},
    {.part = Part::Direction},
    {.part = Part::Capitalization},
    {.part = Part::Sign},
    {.fixedCode = kWholeText},     // kOutputComponent
    {.fixedCode = kDecimalPoint},  // kDecimalSymbolComponent
    {.part = Part::DelimiterPosition},
    {.part = Part::DelimiterCharacter},
    {.part = Part::DropDecimalForWholeNumbers},
    {.part = Part::MinimumDisplayWidth, .toCode = VyreFormatInfo::stationFormatToCode},
    {.part = Part::MeasurementType},
    {.fixedCode = 0},  // kIncludeUnitComponent
    {.part = Part::DropLeadZeros},
    {.fixedCode = kGroupingComma},  // kGroupingSymbolComponent
    {.fixedCode = kNoGrouping},     // kGroupingComponent
};
static_assert(std::size(componentSources) == kGroupingComponent - kUnitComponent + 1);

// Returns whether a new VyreFormatInfo already has this setting, so that it needn't be applied.
constexpr bool isUsual(std::uint32_t code) {
    return code == kWholeText || code == kDecimalPoint || code == kGroupingComma || code == kNoGrouping;
}

// Opens an object to read its format settings, and closes it when the ObjectSettings is destroyed. Converts to a null
// pointer if the object has no attributes.
class ObjectSettings {
public:
    explicit ObjectSettings(OxDbObjectId object)
        : object_(object), bin_(vyreGetAttributeBin(static_cast<const OxDbObject*>(object_.get()))) {}
    operator const IVyreAttributeBin*() const { return bin_; }

private:
    SmartObject<OxDbObject> object_;
    const IVyreAttributeBin* bin_;
};

// Not inlined, to keep `getFormatValue` fast for components that always have the same code.
[[gnu::noinline]] std::uint32_t readCode(const IVyreAttributeBin& bin, std::uint32_t group,
                                         const ComponentSource& source) {
    VyreAttribute setting(group | static_cast<std::uint32_t>(source.part));
    const int value = bin.getAttribute(setting) ? setting.value<std::int32_t>() : 0;
    return static_cast<std::uint32_t>(source.toCode ? source.toCode(value) : value);
}

}  // namespace

std::uint32_t VyreAttributeTypeInfo::getFormatValue(std::uint32_t component, const IVyreAttributeBin* bin) const {
    const std::uint32_t group = getSettingsGroupId();
    if (!group || !bin || component < kUnitComponent || component > kGroupingComponent) return 0;
    const ComponentSource& source = componentSources[component - kUnitComponent];
    return source.part != VyreFormatPart() ? readCode(*bin, group, source) : source.fixedCode;
}

template <class Take>
static void readFormat(const VyreAttributeTypeInfo& info, const IVyreAttributeBin* bin, Take take) {
    if (const VyreEnumMapStatic* const components = info.getFormatComponentEnumMap())
        for (const auto& [component, textId] : components->table())
            if (const std::uint32_t code = info.getFormatValue(static_cast<std::uint32_t>(component), bin)) take(code);
}

KivULongList VyreAttributeTypeInfo::getFormatValues(const IVyreAttributeBin* bin) const {
    KivULongList codes;
    readFormat(*this, bin, [&](std::uint32_t code) { codes.push_back(code); });
    return codes;
}

KivULongList VyreAttributeTypeInfo::getFormatSettings(OxDbObjectId object) const {
    return getFormatValues(ObjectSettings(object));
}

std::uint32_t VyreAttributeTypeInfo::getFormatValueForObject(std::uint32_t component, OxDbObjectId object) const {
    return getFormatValue(component, ObjectSettings(object));
}

VyreFormatInfo VyreAttributeTypeInfo::getFormatInfo(OxDbObjectId object) const {
    VyreFormatInfo format;
    readFormat(*this, ObjectSettings(object), [&](std::uint32_t code) {
        if (!isUsual(code)) format.applyCode(static_cast<int>(code));
    });
    return format;
}
