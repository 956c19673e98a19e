/*
 * Restricts real numbers by sign, or to numbers other than 0. The mode passed to the constructor
 * selects a row of a constant table, and that row supplies the starting range, the host callback,
 * the unit awareness and the format components. A later setRange can change the range but not the
 * mode, so validateValue looks at both the current range and the rule of the mode.
 */
#include "typeinfo/SignRuleTypeInfos.h"

#include <limits>

#include "typeinfo/Refusal.h"

struct VyreSignRuleTypeInfo::Rule {
    double minimum, maximum;
    // Returns whether a number has the required sign. Only a number that equals the minimum of the range is checked,
    // because `setRange` may have set a minimum that breaks the rule.
    bool (*hasSign)(double number);
    VyreHostCallbackIndex callback;
    UnitAwareness unitAwareness;
    std::initializer_list<std::uint32_t> components;
};

namespace {

// `smallest` is about 2.2e-16 and keeps 0 out of a range that starts or ends next to it. A number
// such as 1e-17 is below it and so falls outside the starting range for positive numbers.
constexpr double limit = vyreNumberLimit, smallest = std::numeric_limits<double>::epsilon();
constexpr bool any(double) {
    return true;
}

// An initializer_list only refers to its array. These lists are constants at namespace scope, so
// the arrays last as long as the table rows that copy the lists.
constexpr std::initializer_list<std::uint32_t> grouped = {kPrecisionComponent,     kRoundingComponent,
                                                          kDecimalSymbolComponent, kGroupingSymbolComponent,
                                                          kGroupingComponent,      kOutputComponent},
                                               plain = {kPrecisionComponent, kRoundingComponent, kOutputComponent},
                                               sign = {kPrecisionComponent, kRoundingComponent, kSignComponent,
                                                       kOutputComponent};

}  // namespace

// clang-format off
constinit const VyreSignRuleTypeInfo::Rule VyreSignRuleTypeInfo::rules[] = {  // one row per mode from kNotZero on
    {-limit, limit, any, kEditSignedNumber, UnitAwareness::Never, sign},
    {0, limit, any, kEditSignedNumber, UnitAwareness::Always, grouped},
    {-limit, 0, [](double number) { return number <= 0; }, kEditSignedNumber, UnitAwareness::UntilCopied, plain},
    {smallest, limit, [](double number) { return number > 0; }, kEditPositiveNumber, UnitAwareness::UntilCopied, grouped},
    {-limit, -smallest, [](double number) { return number < 0; }, kEditSignedNumber, UnitAwareness::Never, sign},
};
// clang-format on

const VyreSignRuleTypeInfo::Rule& VyreSignRuleTypeInfo::rule() const {
    // The mode is the index, so the rows must keep the order of the modes, and sign_ must be a
    // mode that has a row.
    return rules[sign_ - kNotZero];
}

VyreSignRuleTypeInfo::VyreSignRuleTypeInfo(VyreRangeMode sign, std::uint32_t rangeMode)
    : VyreAttributeTypeInfoDouble(rangeMode), sign_(sign) {
    // rule() reads sign_, which the initializer list above has already set.
    range_ = {rule().minimum, rule().maximum};
    setCallback(hostCallback(rule().callback));
    setUnitAwareness(rule().unitAwareness);
}

const VyreEnumMapStatic* VyreSignRuleTypeInfo::getFormatComponentEnumMap() const {
    return cachedMap(kComponentList, rule().components);
}

// For kNotNegative, the range stays as the base class leaves it. In the other modes the caller's
// bounds are stored exactly as given.
void VyreSignRuleTypeInfo::setRange(double minimum, double maximum, bool minimumInclusive, bool maximumInclusive) {
    VyreAttributeTypeInfoDouble::setRange(minimum, maximum, minimumInclusive, maximumInclusive);
    if (sign_ != kNotNegative) range_ = {minimum, maximum, minimumInclusive, maximumInclusive};
}

bool VyreSignRuleTypeInfo::validateValue(const VyreAttribute& value, OxDbObjectId, CString* message, char16_t) const {
    const char16_t* const name = value.getAttrNameText(true);
    const bool isNonNegative = sign_ == kNotNegative, isPlain = value.kind() == VyreAttribute::kDOUBLE;
    if (!isPlain && isNonNegative) refuseKind(message, u"kDOUBLE", value);
    // "Error: the value of attribute '%s' isn't a real number."
    if (!isPlain && !isNonNegative) refuse(message, 19520, name);

    // This comes before the range test so that 0 gets its own message even if the range includes
    // it. Negative zero also compares equal to 0.
    const double number = value.getNumber();
    // "The value can't be 0."
    if (sign_ == kNotZero && number == 0) return refuse(message, 19535);
    // For example, after setRange(0, 10) with both bounds inclusive, the range contains 0, but the
    // rule for positive numbers still refuses it.
    if (range_.contains(number) && (number != range_.minimum || rule().hasSign(number))) return true;
    // openBounds selects the variant of the text, so the variants need consecutive ids. Each 6 is
    // the precision that "%.*f" takes before its number.
    if (isNonNegative)
        // "%.*f isn't valid for %s: from %.*f to %.*f."
        return refuse(message, 20454 + range_.openBounds(), 6, number, name, 6, range_.minimum, 6, range_.maximum);
    // getRangeErrorMessage needs a string to write to, so null is tested here. The refuse function
    // does that test itself.
    if (message) getRangeErrorMessage(*message, 6);
    return false;
}
