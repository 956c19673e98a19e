/*
 * Reads, checks and shows whole numbers. The template `VyreWholeNumberTypeInfo` has the common
 * path for 32 and 64 bits: `parseValue` trims the text, lets `parseNumber` read it and stores the
 * number, while `validateValue` compares the stored number with the range that was set. The
 * unsigned class keeps its limits in the same signed fields and reinterprets them wherever they
 * are compared or shown. Point modes have a fixed list of their own, and `createIntTypeInfo`
 * chooses a class by its code.
 */
#include "typeinfo/IntegerTypeInfos.h"

#include <algorithm>
#include <cmath>

#include "text/Characters.h"
#include "text/Numbers.h"
#include "typeinfo/ColorAndLineWeightTypeInfos.h"
#include "typeinfo/IntValue.h"
#include "typeinfo/Refusal.h"
#include "typeinfo/TypeInfoMaker.h"
#include "units/VyreString.h"

VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoInt, VyreAttributeTypeInfo, 21102)

namespace {

template <class T>
constexpr VyreAttribute::Kind kindOf = sizeof(T) == 8 ? VyreAttribute::kINT64 : VyreAttribute::kINT;

// Reads an integer. Returns `Number` only if the text contains nothing else.
VyreNumberText readWhole(const CString& text, std::int64_t& number) {
    std::u16string_view rest;
    number = readInteger(text, 10, &rest);
    // Empty text needs its own test, because nothing is left over after reading it either.
    if (text.IsEmpty() || !rest.empty()) return VyreNumberText::NoNumber;
    // Only the two limits are ambiguous: they can be the typed number or the replacement for one
    // that is too large or too small.
    if (number != INT64_MAX && number != INT64_MIN) return VyreNumberText::Number;
    // If the number doesn't fit in 64 bits, `readInteger` returns the largest or smallest 64-bit integer. Compare the
    // digits to find out whether the text contains exactly this integer.
    CString limit, digits = text;
    limit.Format(u"%I64d", number);
    // Signs and leading zeros don't count in the comparison. "+09223372036854775807" has the same
    // digits as the limit and is accepted. "9223372036854775808" is also read as
    // 9223372036854775807, but its digits differ, so it is out of range.
    return digits.TrimLeft(u"+-0") == limit.TrimLeft(u'-') ? VyreNumberText::Number : VyreNumberText::OutOfRange;
}

// Reads a 32-bit integer. Text with ten or more characters may contain a number that is too large, so it is read as a
// double. Therefore, "1234567890.0" is accepted, although "5.0" isn't.
template <class T>
VyreNumberText parse32BitNumber(const CString& text, std::int32_t& number) {
    // With fewer than ten characters the number is at most 999999999, so the cast to 32 bits below
    // can't lose anything.
    if (text.GetLength() < 10) {
        std::int64_t whole = 0;
        const VyreNumberText read = readWhole(text, whole);
        if (read == VyreNumberText::Number) number = static_cast<std::int32_t>(whole);
        return read;
    }
    std::u16string_view rest;
    const double real = readDouble(text, &rest);
    // Text such as "12345678.5" ends here, because its value has a fractional part.
    if (!rest.empty() || real != std::trunc(real)) return VyreNumberText::NoNumber;
    // The limits are those of T and not of `number`, which is signed in both cases. This lets the
    // unsigned type accept 3000000000, while the signed one refuses it.
    if (real < std::numeric_limits<T>::min() || real > std::numeric_limits<T>::max()) return VyreNumberText::OutOfRange;
    // The step through 64 bits keeps the bits of large unsigned numbers. 3000000000 is stored as
    // -1294967296 and is 3000000000 again when read as unsigned. A direct cast from the double
    // would be undefined for such a number.
    number = static_cast<std::int32_t>(static_cast<std::int64_t>(real));
    return VyreNumberText::Number;
}

// Returns the message for a value that is out of range. T can be signed or unsigned.
template <class T>
CString rangeError(const VyreNumberRange<T>& range, const VyreAttribute& value) {
    // "%2!s! is %1!d!; it must lie from %3!d! to %4!d!."
    return vyreFormattedText(19521 + range.openBounds(), value.value<T>(), value.getAttrNameText(true), range.minimum,
                             range.maximum);
}

}  // namespace

// --- functions for all integers ---

template <class T>
VyreNumberText VyreWholeNumberTypeInfo<T>::parseNumber(const CString& text, T& number) const {
    // The 64-bit type can't use the reading as a double, because a double can't represent every
    // integer above 2^53.
    if constexpr (sizeof(T) == 8)
        return readWhole(text, number);
    else
        return parse32BitNumber<T>(text, number);
}

template <class T>
bool VyreWholeNumberTypeInfo<T>::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId,
                                            CString* message) const {
    CString typed = text, minimum, maximum;
    typed.Trim();
    T number = 0;
    switch (parseNumber(typed, number)) {
        case VyreNumberText::Number:
            if constexpr (sizeof(T) == 8) {
                if (value.kind() == kindOf<T>) value.template setValue<T>(number);
            } else {
                storeInt(value, number);
            }
            return true;
        case VyreNumberText::NoNumber:
            // "%1!s! must be a whole number."
            return refuse(message, 19508, value.getAttrNameText(true));
        // This means that the number doesn't fit the type. A number that fits but lies outside
        // `range_` is stored above, and `validateValue` refuses it. With a range from 0 to 10,
        // "50" is parsed successfully and fails only there.
        case VyreNumberText::OutOfRange:
            break;
    }
    formatRange(minimum, maximum);
    // "%1!s! is %2!s!; it must lie from %3!s! to %4!s!."
    return refuse(message, 19509 + range_.openBounds(), value.getAttrNameText(true), typed, minimum, maximum);
}

template <class T>
bool VyreWholeNumberTypeInfo<T>::validateValue(const VyreAttribute& value, OxDbObjectId, CString* message,
                                               char16_t typed) const {
    // The kind must be checked first, because the range check reads the value as a T.
    if (value.kind() != kindOf<T>) return refuseKind(message, u"kINT", value);
    // While the user types, each character is checked by itself. A character that isn't a digit is
    // refused without a message.
    if (typed != noTyping && !isDigit(typed)) return false;
    // Until `setRange` is called, every value of the type passes. `isInRange` and
    // `formatRangeError` are separate functions so that the unsigned class can replace the
    // comparison and the text.
    return !checksRange_ || isInRange(value) || refuse(message, formatRangeError(value));
}

template <class T>
void VyreWholeNumberTypeInfo<T>::setRange(T minimum, T maximum, bool minimumInclusive, bool maximumInclusive) {
    range_ = {minimum, maximum, minimumInclusive, maximumInclusive};
    checksRange_ = true;
}

template <class T>
void VyreWholeNumberTypeInfo<T>::getRange(T& minimum, T& maximum, bool& minimumInclusive,
                                          bool& maximumInclusive) const {
    minimum = range_.minimum;
    maximum = range_.maximum;
    minimumInclusive = range_.minimumInclusive;
    maximumInclusive = range_.maximumInclusive;
}

template <class T>
void VyreWholeNumberTypeInfo<T>::formatRange(CString& minimum, CString& maximum) const {
    // The format expects a 64-bit argument, so 32-bit limits must be widened first.
    minimum.Format(u"%I64d", std::int64_t{range_.minimum});
    maximum.Format(u"%I64d", std::int64_t{range_.maximum});
}

template <class T>
CString VyreWholeNumberTypeInfo<T>::getRangeErrorMessage() const {
    CString minimum, maximum;
    formatRange(minimum, maximum);
    // These message numbers run downwards, so the variant for open bounds is subtracted here,
    // although it is added for the other range messages.
    return vyreFormattedText(21052 - range_.openBounds(), minimum, maximum);  // "Enter a value from %1!s! to %2!s!."
}

template <class T>
CString VyreWholeNumberTypeInfo<T>::formatRangeError(const VyreAttribute& value) const {
    return rangeError(range_, value);
}

template <class T>
bool VyreWholeNumberTypeInfo<T>::isInRange(const VyreAttribute& value) const {
    return range_.contains(value.value<T>());
}

template <class T>
bool VyreWholeNumberTypeInfo<T>::setRangeFromAttributes(const VyreAttribute& minimum, const VyreAttribute& maximum,
                                                        const bool* minimumInclusive, const bool* maximumInclusive) {
    // Both limits must have the kind of this type. Otherwise the range stays as it was.
    if (minimum.kind() != kindOf<T> || maximum.kind() != kindOf<T>) return false;
    // The two flags are read without a check, so callers must pass valid pointers.
    setRange(minimum.value<T>(), maximum.value<T>(), *minimumInclusive, *maximumInclusive);
    return true;
}

template <class T>
bool VyreWholeNumberTypeInfo<T>::getRangeAsAttributes(VyreAttribute& minimum, VyreAttribute& maximum,
                                                      bool* minimumInclusive, bool* maximumInclusive) const {
    T lowest = 0, highest = 0;
    getRange(lowest, highest, *minimumInclusive, *maximumInclusive);
    // The kind must be changed before the value is set, because the caller's attributes may hold
    // another kind.
    minimum.changeAttrIdTo(kindOf<T>);
    maximum.changeAttrIdTo(kindOf<T>);
    minimum.setValue<T>(lowest);
    maximum.setValue<T>(highest);
    return true;
}

// The member functions are defined in this source file, so other files can use only the types that
// are instantiated here.
template class VyreWholeNumberTypeInfo<std::int32_t>;
template class VyreWholeNumberTypeInfo<std::int64_t>;

// --- formatting ---

namespace {

// Expects digits without a sign, because the whole length is passed as the length of the integer
// part.
void insertGrouping(CString& digits, const VyreFormatInfo& format) {
    VyreString::insertDigitGrouping(digits, digits.GetLength(), format.getDigitGrouping(),
                                    format.getDigitGroupingSymbol());
}

}  // namespace

CString VyreAttributeTypeInfoInt::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                              OxDbDatabase*) const {
    // The number is widened to 64 bits because the absolute value of -2147483648 doesn't fit in 32
    // bits.
    const std::int64_t number = value.value<std::int32_t>();
    CString text;
    text.Format(u"%I64d", std::abs(number));
    insertGrouping(text, format);
    // The sign is added after the grouping, so it isn't counted as a digit. The text no longer
    // shows whether the number was negative, so the number is passed as well.
    return VyreString::applySignFormat(text, static_cast<double>(number), format.getSignFormat());
}

CString VyreAttributeTypeInfoInt::formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const {
    return formatValue(value, getFormatInfo(object), object.database());
}

const VyreEnumMapStatic* VyreAttributeTypeInfoInt::getFormatComponentEnumMap() const {
    return cachedMap(kComponentList, {kSignComponent, kGroupingSymbolComponent, kGroupingComponent});
}

// The three components that an integer offers have fixed values here, and `bin` isn't used for
// them. Other components are left to the base class.
std::uint32_t VyreAttributeTypeInfoInt::getFormatValue(std::uint32_t component, const IVyreAttributeBin* bin) const {
    switch (component) {
        case kSignComponent:
            return kMinusSign;
        case kGroupingSymbolComponent:
            return kGroupingComma;
        case kGroupingComponent:
            return kNoGrouping;
        default:
            return VyreWholeNumberTypeInfo::getFormatValue(component, bin);
    }
}

CString VyreAttributeTypeInfoInt64::formatValueForObject(const VyreAttribute& value, OxDbObjectId) const {
    CString text;
    text.Format(u"%I64d", value.value<std::int64_t>());
    return text;
}

const VyreEnumMapStatic* VyreAttributeTypeInfoInt64::getFormatComponentEnumMap() const {
    return cachedMap(kComponentList, {kSignComponent});
}

// --- VyreAttributeTypeInfoUInt ---

static VyreNumberRange<std::uint32_t> asUnsigned(const VyreNumberRange<std::int32_t>& range) {
    // The casts keep the bits. Limits stored as 0 and -1 become 0 and 4294967295.
    return {static_cast<std::uint32_t>(range.minimum), static_cast<std::uint32_t>(range.maximum),
            range.minimumInclusive, range.maximumInclusive};
}

CString VyreAttributeTypeInfoUInt::formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                               OxDbDatabase*) const {
    CString text;
    text.Format(u"%u", value.value<std::uint32_t>());
    insertGrouping(text, format);
    return text;
}

const VyreEnumMapStatic* VyreAttributeTypeInfoUInt::getFormatComponentEnumMap() const {
    return cachedMap(kComponentList, {kGroupingSymbolComponent, kGroupingComponent});
}

void VyreAttributeTypeInfoUInt::formatRange(CString& minimum, CString& maximum) const {
    // The limits are stored as signed numbers, and "%u" shows them as unsigned: -1 appears as
    // 4294967295. The base version would show the minus sign.
    minimum.Format(u"%u", range_.minimum);
    maximum.Format(u"%u", range_.maximum);
}

CString VyreAttributeTypeInfoUInt::formatRangeError(const VyreAttribute& value) const {
    return rangeError(asUnsigned(range_), value);
}

bool VyreAttributeTypeInfoUInt::isInRange(const VyreAttribute& value) const {
    // Both the limits and the value must be unsigned here. In a signed comparison, 3000000000
    // would count as negative and lie below a minimum of 0.
    return asUnsigned(range_).contains(value.value<std::uint32_t>());
}

VyreNumberText VyreAttributeTypeInfoUInt::parseNumber(const CString& text, std::int32_t& number) const {
    return parse32BitNumber<std::uint32_t>(text, number);
}

// --- VyreAttributeTypeInfoNonZeroInt ---

bool VyreAttributeTypeInfoNonZeroInt::validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                                                    char16_t typed) const {
    // The base check runs first, so a wrong kind, a typed character or the range can already cause
    // a refusal. For the value 0, the message below is then used instead of any range message.
    const bool isValid = VyreAttributeTypeInfoInt::validateValue(value, object, message, typed);
    if (value.kind() != VyreAttribute::kINT || value.value<std::int32_t>()) return isValid;
    // "%1!s! can't be 0."
    return refuse(message, 20724, value.getAttrNameText(true));
}

void VyreAttributeTypeInfoNonZeroInt::setRange(std::int32_t minimum, std::int32_t maximum, bool minimumInclusive,
                                               bool maximumInclusive) {
    // A range is ignored if its limits are reversed or if 0 is one of its included limits, and the
    // earlier range stays in force. A range from -5 to 5 is accepted, because `validateValue`
    // refuses the 0 inside it.
    if (minimum <= maximum && !(minimum == 0 && minimumInclusive) && !(maximum == 0 && maximumInclusive))
        VyreAttributeTypeInfoInt::setRange(minimum, maximum, minimumInclusive, maximumInclusive);
}

// --- point modes ---

static constexpr std::int32_t pointModes[] = {0,  1,  2,  3,  4,  32, 33, 34, 35, 36,
                                              64, 65, 66, 67, 68, 96, 97, 98, 99, 100};

std::int32_t VyreAttributeTypeInfoPDMODE::findNamedValue(const CString& text) const {
    return toInt(text);
}

bool VyreAttributeTypeInfoPDMODE::parseValue(const CString& text, VyreAttribute& value, OxDbObjectId, CString*) const {
    return storeInt(value, findNamedValue(text));
}

bool VyreAttributeTypeInfoPDMODE::validateValue(const VyreAttribute& value, OxDbObjectId, CString* message,
                                                char16_t) const {
    return value.kind() == VyreAttribute::kINT || refuseKind(message, u"kINT", value);
}

std::span<const std::int32_t> VyreAttributeTypeInfoPDMODE::modeValues() {
    return pointModes;
}
std::int32_t VyreAttributeTypeInfoPDMODE::valueFromIndex(std::int32_t index) {
    // An index outside the list gives mode 0.
    return index >= 0 && index < std::ssize(pointModes) ? pointModes[index] : 0;
}
std::int32_t VyreAttributeTypeInfoPDMODE::indexFromValue(std::int32_t mode) {
    // Modes aren't consecutive, so the index is the position in the list: mode 32 has index 5, and
    // mode 100 has index 19. An unknown mode gives index 0, just like mode 0, so the result
    // doesn't show whether the mode was found.
    const auto* const found = std::ranges::find(pointModes, mode);
    return found == std::end(pointModes) ? 0 : static_cast<std::int32_t>(found - pointModes);
}

// --- type infos by their codes ---

std::unique_ptr<VyreAttributeTypeInfo> createIntTypeInfo(std::uint32_t kindCode) {
    // The position in this table is the code, so new entries belong at the end. An entry inserted
    // earlier would change the type of all codes after it.
    static constexpr TypeInfoMaker makers[] = {
        makeTypeInfo<VyreAttributeTypeInfoInt>,
        makeTypeInfo<VyreAttributeTypeInfoNonZeroInt>,
        makeTypeInfo<VyreAttributeTypeInfoNonNegativeInt>,
        makeTypeInfo<VyreAttributeTypeInfoNonNegativeNonZeroInt>,
        makeTypeInfo<VyreAttributeTypeInfoNonPositiveInt>,
        makeTypeInfo<VyreAttributeTypeInfoNonPositiveNonZeroInt>,
        makeTypeInfo<VyreAttributeTypeInfoColor>,
        makeTypeInfo<VyreAttributeTypeInfoPDMODE>,
        makeTypeInfo<VyreAttributeTypeInfoLineWeight>,
    };
    // Codes from 9 on have no entry and give the plain integer type, so the result is never chosen
    // from outside the table.
    return makers[kindCode < std::size(makers) ? kindCode : 0]();
}
