/*
 * Parses, checks and formats attribute values that are plain numbers, and keeps the range such a
 * number must obey. Texts and values go to the enum map first, so a word that stands for a special
 * value is settled before the number rules apply. Which rule applies depends on the range mode:
 * `kWithinBounds` compares the number with `range_`, while the modes about sign and zero compare
 * it with 0. `setRange` switches to `kWithinBounds` and so replaces the rule chosen in the
 * constructor.
 */
#include "typeinfo/VyreAttributeTypeInfoDouble.h"

#include <algorithm>
#include <limits>

#include "attributes/GeneralAttributes.h"
#include "settings/base/DrawingSettings.h"
#include "settings/base/SettingIds.h"
#include "text/Numbers.h"
#include "typeinfo/Refusal.h"
#include "units/DecimalNumber.h"
#include "units/VyreString.h"

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoDouble, VyreAttributeTypeInfo, 21101)

namespace {

// `epsilon` is about 2.2e-16, the gap between 1 and the next double, not the smallest positive
// double. It only serves as the stored bound for `kPositive` and `kNegative`: 1e-20 is below it
// and still passes `obeysRule`.
constexpr double infinity = std::numeric_limits<double>::infinity(), smallest = std::numeric_limits<double>::epsilon();

// The ids of the settings for the sign of plain numbers and for the text that stands for infinity.
constexpr std::uint32_t numberSign = kNumberSettings | VyreFormatPart::Sign, infinityText = kGeneralAnnotationInfinity;

}  // namespace

VyreAttributeTypeInfoDouble::VyreAttributeTypeInfoDouble(std::uint32_t rangeMode) : rangeMode_(rangeMode) {
    setUp({.editor = kTextEditor, .settingsGroup = kNumberSettings});
    setMessageId(19505);
    // In these modes, the bounds are only shown in messages. `obeysRule` checks the numbers without them.
    if (rangeMode == kNotNegative) range_.minimum = 0;
    if (rangeMode == kNotPositive) range_.maximum = 0;
    if (rangeMode == kPositive) range_.minimum = smallest;
    if (rangeMode == kNegative) range_.maximum = -smallest;
}

// A copy takes over the range and its mode together, since neither makes sense without the other.
// Of the unit awareness only `Always` survives; any other state becomes `Never` in the copy.
VyreAttributeTypeInfoDouble::VyreAttributeTypeInfoDouble(const VyreAttributeTypeInfoDouble& other)
    : VyreAttributeTypeInfo(other),
      range_(other.range_),
      rangeMode_(other.rangeMode_),
      options_(other.options_),
      unitAwareness_(other.unitAwareness_ == UnitAwareness::Always ? UnitAwareness::Always : UnitAwareness::Never) {}

// --- reading ---

bool VyreAttributeTypeInfoDouble::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object,
                                             CString* message) const {
    if (parseValueByEnumMap(text, value)) return true;
    // The decimal symbol comes from the object's format, so a number can't be read without a valid
    // object. This fails without a message. Words from the enum map don't need the object and have
    // been handled above.
    if (!object.isValid()) return false;
    CString plain = text;
    // With a comma as the decimal symbol, "2,5" becomes "2.5", the form that is passed to
    // `readDouble`.
    plain.Replace(getObjectFormat(object).getDecimalSymbol(), u".");
    std::u16string_view rest;
    const double number = readDouble(plain, &rest);
    // "'%1!s!' is not a valid number."
    if (!rest.empty()) return refuse(message, 19525, text);
    // The value is stored only after the whole text has been read, so text with a remainder, such
    // as "2.5x", leaves it as it was. The message for that case quotes `text` and not `plain`, so
    // that users see what they typed.
    storeNumber(value, number);
    return true;
}

// --- validation ---

bool VyreAttributeTypeInfoDouble::validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                                                char16_t typed) const {
    // A value that the enum map accepts is valid whatever its number is, so the rules below don't
    // apply to it.
    if (validateValueByEnumMap(value, object, message, typed)) return true;
    if (value.kind() != VyreAttribute::kDOUBLE) return refuseKind(message, u"kDOUBLE", value);
    const double number = value.getNumber();
    // Positive infinity must pass before the rule is checked, because `setRange` cuts bounds down
    // to `vyreNumberLimit` and infinity would lie outside them. Negative infinity gets no such
    // exception.
    if (isInfinityAllowed() && number == infinity) return true;

    const bool obeys = obeysRule(number);
    if (!obeys && message) explainRule(value, object, *message);
    // The text about steep ratios replaces a range message if there is one, but doesn't affect the
    // result. A filled message therefore doesn't mean that the number was refused; only the return
    // value tells.
    if (message && number >= 1e8) {
        const int form = getFormatInfo(object).getFormatCode();
        // "The ratio is so steep that it is shown as vertical or level."
        if (form == kRatioOneToN || form == kRatioNToOne) *message = vyreText(19530);
    }
    // The digits are checked only if the number obeys its rule. Otherwise this check could
    // overwrite the message that explains the rule.
    return obeys && checkDigits(value, message);
}

// Only `kWithinBounds` looks at `range_`. The other cases compare exactly with 0, without a
// tolerance, and a mode without a case here has no rule.
bool VyreAttributeTypeInfoDouble::obeysRule(double number) const {
    switch (getRangeMode()) {
        case kWithinBounds:
            return range_.contains(number);
        case kNotZero:
            return number != 0;
        case kNotNegative:
            return number >= 0;
        case kNotPositive:
            return number <= 0;
        case kPositive:
            return number > 0;
        case kNegative:
            return number < 0;
        default:
            return true;
    }
}

// Call this only for a number that `obeysRule` has refused. That leaves `kWithinBounds` and the
// five modes that compare with 0, so the index into `reasons` fits its five entries. A new mode
// with a rule needs an entry here too.
void VyreAttributeTypeInfoDouble::explainRule(const VyreAttribute& value, OxDbObjectId object, CString& message) const {
    // "%1!s! can't be 0." and similar messages
    constexpr std::uint32_t reasons[] = {19516, 19514, 19515, 19517, 19513};  // one for each mode from kNotZero on
    if (getRangeMode() == kWithinBounds)
        explainRange(value, formatForRange(value, object), message);
    else
        message = vyreFormattedText(reasons[getRangeMode() - kNotZero], value.getAttrNameText(true));
}

// The ids of the messages for the different kinds of bounds are consecutive, and `openBounds()`
// selects one. If it returns 1, the id is 19510 here, while `getRangeErrorMessage` counts down
// from its first id and uses 21051.
void VyreAttributeTypeInfoDouble::explainRange(const VyreAttribute& value, const RangeTexts& texts,
                                               CString& message) const {
    // "%1!s! is %2!s!; it must lie from %3!s! to %4!s!."
    message = vyreFormattedText(19509 + range_.openBounds(), value.getAttrNameText(true), texts.value, texts.minimum,
                                texts.maximum);
}

VyreAttributeTypeInfoDouble::RangeTexts VyreAttributeTypeInfoDouble::formatForRange(const VyreAttribute& value,
                                                                                    OxDbObjectId object) const {
    // Each bound is put into a copy of the refused attribute and formatted like it, so the three
    // numbers in the message look alike and can be compared.
    const auto bound = [&](double number) {
        VyreAttribute copy(value);
        copy.setValue<double>(number);
        return formatValueForObject(copy, object);
    };
    // Bounds beyond `vyreNumberLimit` are shown as that limit, so that a range without an end
    // still gives a readable number.
    return {formatValueForObject(value, object), bound(std::max(range_.minimum, -vyreNumberLimit)),
            bound(std::min(range_.maximum, vyreNumberLimit))};
}

bool VyreAttributeTypeInfoDouble::checkDigits(const VyreAttribute& value, CString* message) {
    // "%1!s! isn't a number that can be used."
    return DecimalNumber(value.getNumber()).status() >= 0 || refuse(message, 19518, value.getAttrNameText(true));
}

// --- formatting ---

VyreFormatInfo VyreAttributeTypeInfoDouble::getShownFormat(OxDbObjectId object) const {
    VyreFormatInfo format = getObjectFormat(object);
    // Such a high precision would pad short numbers with zeros, so trailing zeros are dropped
    // along with it.
    if (options_.fullPrecision) {
        format.setPrecision(25);
        format.setZeroSuppression(kDropTrailingZeros);
    }
    return format;
}

CString VyreAttributeTypeInfoDouble::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    CString text;
    // Two cases end here: without a valid object the text is empty, and otherwise it is what the
    // enum map has filled in.
    if (!object.isValid() || formatValueByEnumMap(text, value, object)) return text;
    VyreFormatInfo format = getShownFormat(object);
    // This replaces the sign format that came with the object's format, so it must happen after
    // `getShownFormat` and before the number is formatted.
    if (getUseObjectSignFormat()) format.setSignFormat(readObjectSetting(object, numberSign).value<std::int32_t>());
    return formatValue(value, format, object.database());
}

CString VyreAttributeTypeInfoDouble::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                                 OxDbDatabase* drawing) const {
    CString text;
    if (formatValueByEnumMap(text, value, format, drawing)) return text;
    return VyreString(value.getNumber(), format).toString();
}

CString VyreAttributeTypeInfoDouble::formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                                                     OxDbDatabase* drawing) const {
    // Finite numbers and negative infinity are less than `infinity` and go to the base class.
    // Positive infinity has no digits to show and gets its text from the settings for
    // `VyreDbEntity`.
    if (value.getNumber() < infinity) return VyreAttributeTypeInfo::formatValueText(value, format, drawing);
    CString text;
    readObjectSetting(findClassNode(drawing, oxrxFindOxRxClass(u"VyreDbEntity"), true), infinityText).getString(text);
    return text;
}

const VyreEnumMapStatic* VyreAttributeTypeInfoDouble::getFormatComponentEnumMap() const {
    return cachedMap(kComponentList, {kPrecisionComponent, kRoundingComponent, kDecimalSymbolComponent,
                                      kGroupingSymbolComponent, kGroupingComponent, kSignComponent, kOutputComponent});
}
const VyreEnumMap* VyreAttributeTypeInfoDouble::getFormatEnumMap2609() const {
    return cachedMap(kOutputList, {kWholeText, kLeftOfDecimalSymbol, kRightOfDecimalSymbol, kDecimalSymbolOnly});
}

// --- the range ---

bool VyreAttributeTypeInfoDouble::setRangeFromAttributes(const VyreAttribute& minimum, const VyreAttribute& maximum,
                                                         const bool* minimumInclusive, const bool* maximumInclusive) {
    // Nothing changes unless both bounds are doubles. The flags are dereferenced right after this,
    // so both pointers must be set.
    if (minimum.kind() != VyreAttribute::kDOUBLE || maximum.kind() != VyreAttribute::kDOUBLE) return false;
    setRange(minimum.getNumber(), maximum.getNumber(), *minimumInclusive, *maximumInclusive);
    return true;
}

bool VyreAttributeTypeInfoDouble::getRangeAsAttributes(VyreAttribute& minimum, VyreAttribute& maximum,
                                                       bool* minimumInclusive, bool* maximumInclusive) const {
    double from = 0, to = 0;
    // The bounds are returned in every mode, not only in `kWithinBounds`. For `kNotNegative`, for
    // example, the minimum is the 0 from the constructor.
    getRange(from, to, *minimumInclusive, *maximumInclusive);
    minimum.changeAttrIdTo(VyreAttribute::kDOUBLE);
    minimum.setValue<double>(from);
    maximum.changeAttrIdTo(VyreAttribute::kDOUBLE);
    maximum.setValue<double>(to);
    return true;
}

void VyreAttributeTypeInfoDouble::setRange(double minimum, double maximum, bool minimumInclusive,
                                           bool maximumInclusive) {
    // Without this mode, `obeysRule` would ignore the new bounds. They are cut to
    // `vyreNumberLimit` on both sides, so a caller can pass infinity for an open end.
    setRangeMode(kWithinBounds);
    range_ = {std::max(minimum, -vyreNumberLimit), std::min(maximum, vyreNumberLimit), minimumInclusive,
              maximumInclusive};
}

void VyreAttributeTypeInfoDouble::getRange(double& minimum, double& maximum, bool& minimumInclusive,
                                           bool& maximumInclusive) const {
    minimum = range_.minimum;
    maximum = range_.maximum;
    minimumInclusive = range_.minimumInclusive;
    maximumInclusive = range_.maximumInclusive;
}

void VyreAttributeTypeInfoDouble::formatRange(CString& minimum, CString& maximum, int precision) const {
    minimum.Format(range_.minimum < 1e-15 ? u"%.*E" : u"%.*f", precision, range_.minimum);
    // From 1e15 on, the maximum is written with an exponent to keep it short: 1e20 with a
    // precision of 2 gives "1.00E+20" instead of 21 digits before the point.
    maximum.Format(range_.maximum >= 1e15 ? u"%.*E" : u"%.*f", precision, range_.maximum);
}

void VyreAttributeTypeInfoDouble::getRangeErrorMessage(CString& message, int precision) const {
    CString minimum, maximum;
    formatRange(minimum, maximum, precision);
    message = vyreFormattedText(21052 - range_.openBounds(), minimum, maximum);  // "Enter a value from %1!s! to %2!s!."
}
