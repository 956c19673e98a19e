/*
 * Checks, reads and writes attributes that hold points, vectors, lists of numbers or file times.
 * Coordinates and listed distances are stored in the drawing's linear unit and converted to the
 * format's unit for display, while typed coordinates with a unit are converted back. One class
 * serves several kinds of list, and its listKind_ decides which texts and choices it offers; only
 * distances and directions have any. File times are stored in UTC but shown and typed in local
 * time.
 */
#include "typeinfo/PointAndListTypeInfos.h"

#include <algorithm>

#include "database/OxDbMText.h"
#include "machine/Clock.h"
#include "machine/Locale.h"
#include "machine/Machine.h"
#include "text/Numbers.h"
#include "text/Words.h"
#include "typeinfo/Refusal.h"
#include "typeinfo/UnitChoices.h"
#include "units/VyreDirection.h"
#include "units/VyreStringLinear.h"

// --- points and vectors ---

bool VyreCoordinatesTypeInfo::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                         CString*) const {
    // One pair of parentheses around the point is ignored. More parentheses could mean negative numbers, such as "(5)",
    // which this function can't read.
    for (const char16_t parenthesis : {u'(', u')'})
        if (std::ranges::count(text.View(), parenthesis) > 1) return false;
    const bool isSpatial = value.kind() == spatialKind();
    // Parentheses count as separators here, like spaces and commas, so "(1,2)" and "1 2" give the
    // same two tokens. A comma therefore can't be a decimal symbol: "1,5" means 1 and 5.
    const auto tokens = tokensOf(text, u" (),");
    // A vector needs at least one coordinate and a point at least two. Flat values take at most
    // two and spatial values at most three. Coordinates that aren't typed stay 0, so "4 5" gives
    // (4, 5, 0) for a spatial value.
    if ((!isSpatial && value.kind() != flatKind()) || tokens.size() < (rule_.isVector ? 1u : 2u) ||
        tokens.size() > (isSpatial ? 3 : 2))
        return false;
    double coordinates[3] = {};
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        std::u16string_view rest;
        coordinates[i] = readDouble(tokens[i], &rest);
        // If the remainder is as long as the token, no number was read.
        if (rest.size() == tokens[i].size()) return false;
        // A unit must follow its number directly, since a space would start a new token. In a
        // drawing in metres, "250cm" gives 2.5. A number without a unit is already in the
        // drawing's unit.
        if (const std::uint32_t named = VyreStringLinear::unitOfWord(rest)) {
            const auto [unit, scheme] = VyreUnitConverter::getDrawingUnits(object.database(), true);
            VyreUnitConverter::convertTypedNumber(named, scheme, unit, coordinates[i]);
        }
    }
    // Flat values are set through the same point type. Their z is 0, because more than two tokens
    // were refused above.
    value.setValue<OxGePoint3d>({coordinates[0], coordinates[1], coordinates[2]});
    return true;
}

bool VyreCoordinatesTypeInfo::validateValue(const VyreAttribute& value, OxDbObjectId, CString* message,
                                            char16_t) const {
    return (rule_.allowsFlat && value.kind() == flatKind()) || (rule_.allowsSpatial && value.kind() == spatialKind()) ||
           refuseKind(message, rule_.kindNames, value);
}

VyreUnitConversion VyreCoordinatesTypeInfo::convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                                         OxDbDatabase* drawing) const {
    if (value.kind() != flatKind() && value.kind() != spatialKind()) return VyreUnitConversion::NothingToConvert;
    const auto [unit, scheme] = VyreUnitConverter::getDrawingUnits(drawing, true);
    auto point = value.value<OxGePoint3d>();  // z is 0 for points with two coordinates
    // A result other than 0 means failure. Only the local point has been passed to the converter
    // by then, so the attribute keeps its old coordinates.
    if (VyreUnitConverter(unit, scheme, format.getUnit()).convertValue(point)) return VyreUnitConversion::Failed;
    value.setValue<OxGePoint3d>(point);
    return VyreUnitConversion::Done;
}

CString VyreCoordinatesTypeInfo::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                             OxDbDatabase* drawing) const {
    // A copy, because convertUnits changes its argument and the attribute must stay in the
    // drawing's unit.
    VyreAttribute shown = value;
    if (convertUnits(shown, format, drawing) == VyreUnitConversion::NothingToConvert) return {};
    const std::uint32_t scheme = VyreUnitConverter::getDrawingUnitScheme(drawing, true);
    const auto point = shown.value<OxGePoint3d>();
    const auto textOf = [&](double coordinate) { return VyreDistance(coordinate, format, scheme).toString(); };
    CString text = u'(' + textOf(point.x) + u',' + textOf(point.y);
    // The number of coordinates follows the kind of the value: a flat one is written as "(x,y)"
    // and a spatial one as "(x,y,z)".
    if (value.kind() == spatialKind()) text += u',' + textOf(point.z);
    return text + u')';
}

CString VyreCoordinatesTypeInfo::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    return formatValue(value, getFormatInfo(object), object.database());
}

const VyreEnumMapStatic* VyreCoordinatesTypeInfo::getFormatComponentEnumMap() const {
    return cachedMap(kComponentList, {kUnitComponent, kPrecisionComponent, kRoundingComponent, kSignComponent});
}
const VyreEnumMap* VyreCoordinatesTypeInfo::getUnitEnumMap() const {
    return cachedMap(kUnitList, UnitChoices::coordinates);
}

// --- lists ---

bool VyreAttributeTypeInfoArray::validateValue(const VyreAttribute& value, OxDbObjectId, CString* message,
                                               char16_t) const {
    return value.kind() == VyreAttribute::kULONGPTRLIST || value.kind() == VyreAttribute::kULONGLIST ||
           value.kind() == VyreAttribute::kDOUBLEARRAY ||
           refuseKind(message, u"kULONGPTRLIST', non-'kULONGLIST', or non - 'kDOUBLEARRAY", value);
}

CString VyreAttributeTypeInfoArray::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                OxDbDatabase* drawing) const {
    OxArray<double> numbers;
    // Other kinds of list have no text. A result other than 0 from getDoubleArray means that the
    // value can't be read as a list of numbers.
    if ((listKind_ != kDistances && listKind_ != kDirections) || value.getDoubleArray(numbers)) return {};

    const auto [unit, scheme] = VyreUnitConverter::getDrawingUnits(drawing, true);
    const VyreUnitConverter toShownUnit(unit, scheme, format.getUnit());
    CString texts;
    for (double& number : numbers) {
        CString text;
        // Directions are stored in radians and don't depend on the drawing's unit. If the format
        // uses degrees, a stored value of about 1.5708 becomes 90 before the direction is written.
        if (listKind_ == kDirections) {
            number = VyreStringAngular(0).convertAngleUnits(number, kRadian, format.getUnit());
            text = VyreDirection(number, format, true).toString();
        } else if (!toShownUnit.convertValue(number)) {
            text = VyreDistance(number, format, scheme).formatValue();
        } else {
            continue;
        }
        // Compares addresses to recognise the first number, so the loop variable must remain a
        // reference; a copy would never have the address of the first element. The break goes
        // before each later text, so none follows the last one.
        if (&number != numbers.begin()) texts += OxDbMText::paragraphBreak();
        texts += text;
    }
    return texts;
}

const VyreEnumMapStatic* VyreAttributeTypeInfoArray::getFormatComponentEnumMap() const {
    if (listKind_ == kDistances)
        return cachedMap(kComponentList, {kUnitComponent, kPrecisionComponent, kRoundingComponent, kSignComponent});
    if (listKind_ != kDirections) return nullptr;
    return cachedMap(kComponentList,
                     {kUnitComponent, kNumberFormComponent, kPrecisionComponent, kRoundingComponent,
                      kDirectionComponent, kCaseComponent, kDirectionStyleComponent, kDecimalSymbolComponent,
                      kDropZeroFractionComponent, kDropLeadingZerosComponent, kOutputComponent});
}
KivULongList VyreAttributeTypeInfoArray::getFormatValues(const IVyreAttributeBin* bin) const {
    KivULongList codes = VyreAttributeTypeInfo::getFormatValues(bin);
    // The sign isn't among the components that getFormatComponentEnumMap lists for directions, so
    // its code is added here. A code of 0 adds nothing.
    if (listKind_ == kDirections)
        if (const std::uint32_t sign = getFormatValue(kSignComponent, bin)) codes.push_back(sign);
    return codes;
}
const VyreEnumMap* VyreAttributeTypeInfoArray::getUnitEnumMap() const {
    // Distances and directions have separate lists of units, because the former are lengths and
    // the latter angles. Other kinds of list get a null pointer, as they do from the other
    // functions that return such maps.
    if (listKind_ == kDistances) return cachedMap(kUnitList, UnitChoices::listedDistances);
    return listKind_ == kDirections ? cachedMap(kUnitList, {kRadian, kDegree, kGrad}) : nullptr;
}
const VyreEnumMap* VyreAttributeTypeInfoArray::getUnitFormatEnumMap() const {
    if (listKind_ != kDirections) return nullptr;
    return cachedMap(kNumberFormList,
                     {kDecimalForm, kDmsSymbols, kDmsSpacedSymbols, kDmsDecimal, kDmsDashes, kDmsSpaces});
}
const VyreEnumMap* VyreAttributeTypeInfoArray::getAngleFormatEnumMap() const {
    return listKind_ == kDirections
               ? cachedMap(kAngleFormatList, {kNamesAround, kNamesAroundSpaced, kLettersAround, kLettersAroundSpaced})
               : nullptr;
}
const VyreEnumMap* VyreAttributeTypeInfoArray::getFormatEnumMap2609() const {
    if (listKind_ != kDirections) return nullptr;
    return cachedMap(kOutputList, {kWholeText, kLeftOfDecimalSymbol, kRightOfDecimalSymbol, kDecimalSymbolOnly,
                                   kDegreesOnly, kMinutesOnly, kSecondsOnly});
}

// --- file times ---

static constexpr std::int64_t secondsFrom1601To1970 = FILETIME::ticksTo1970 / ticksPerSecond;

bool VyreAttributeTypeInfoFileTime::validateValue(const VyreAttribute& value, OxDbObjectId, CString* message,
                                                  char16_t) const {
    return value.kind() == VyreAttribute::kFILETIME || refuseKind(message, u"kFiletime", value);
}

CString VyreAttributeTypeInfoFileTime::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    const auto time = value.value<FILETIME>();
    // The local time serves only to find the year. The text is made from the UTC seconds, which
    // localTime converts itself; passing it local seconds would apply the offset twice.
    const auto localTicks = toLocalFileTime(time);
    const auto local = localTicks ? toSystemTime(*localTicks) : std::nullopt;
    // Local years from 1900 to 1969 give an empty text. Earlier years pass this test and are shown
    // as second 0, the start of 1970 in UTC.
    if (!local || (local->year >= 1900 && local->year < 1970)) return {};
    // File times count ticks of 100 nanoseconds from 1601, whereas localTime expects seconds from
    // 1970. The start of 1970 is 11,644,473,600 seconds after the start of 1601, so it becomes 0
    // here.
    const std::int64_t seconds = static_cast<std::int64_t>(time.ticks()) / ticksPerSecond - secondsFrom1601To1970;
    const auto shown = localTime(local->year < 1900 ? 0 : seconds);
    return shown ? formatTime(u"%c", *shown) : CString();
}

bool VyreAttributeTypeInfoFileTime::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId,
                                               CString*) const {
    const auto date = Machine::current().locale.readDate(text);
    const auto local = date ? toSystemTime(*date) : std::nullopt;
    const auto localTicks = local ? toFileTime(*local) : std::nullopt;
    // If one of the three steps above fails, the later ones are skipped and localTicks is empty.
    // The kind is checked here too, before anything is stored.
    if (!localTicks || value.kind() != VyreAttribute::kFILETIME) return false;
    const auto ticks = static_cast<std::int64_t>(localTicks->ticks());
    // The offset can change during the year, for example with daylight saving time, so it is
    // looked up for the typed date and not for today. The clock is given local seconds counted
    // from 1970.
    const Clock::Offset offset = Machine::current().clock.offsetAtLocal(ticks / ticksPerSecond - secondsFrom1601To1970);
    // Local time minus the offset is UTC. With an offset of 3600 seconds, a typed time of 14:00 is
    // stored as 13:00.
    const std::int64_t utcTicks = ticks - offset.seconds * ticksPerSecond;
    // A date at the very start of 1601 can fall before the first tick once a positive offset is
    // subtracted. File times have no negative values, so such a date is refused.
    if (utcTicks < 0) return false;
    value.setValue<FILETIME>(FILETIME::ofTicks(utcTicks));
    return true;
}
