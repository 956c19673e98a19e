#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// Numbers that must have a certain sign, such as the length of a pipe, which can't be negative.
//
// The attribute can also contain an expression instead of a plain number. `validateValue` then checks the result of the
// expression. If the result is valid, `validateValue` returns true, but still sets `message` to a warning that the
// value isn't a plain number. The range mode is stored, but not used.
class VyreSignRuleTypeInfo : public VyreAttributeTypeInfoDouble {
public:
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    // Sets the range. If the rule is kNotNegative, bounds beyond `vyreNumberLimit` are replaced by this limit. With
    // other rules, the bounds are used as they are.
    void setRange(double minimum, double maximum, bool minimumInclusive, bool maximumInclusive) override;

protected:
    // `sign` is the rule for all values of the class: one of the values of `VyreRangeMode` from kNotZero on.
    VyreSignRuleTypeInfo(VyreRangeMode sign, std::uint32_t rangeMode);

private:
    struct Rule;
    static const Rule rules[];
    const Rule& rule() const;

    VyreRangeMode sign_;
};

template <VyreRangeMode sign>
class VyreSignedDoubleTypeInfo : public VyreSignRuleTypeInfo {
    VYRE_TYPE_INFO(VyreSignedDoubleTypeInfo);
    explicit VyreSignedDoubleTypeInfo(std::uint32_t rangeMode = sign) : VyreSignRuleTypeInfo(sign, rangeMode) {}
};
using VyreAttributeTypeInfoNonNegativeDouble = VyreSignedDoubleTypeInfo<kNotNegative>;
using VyreAttributeTypeInfoNonNegativeNonZeroDouble = VyreSignedDoubleTypeInfo<kPositive>;
using VyreAttributeTypeInfoNonPositiveDouble = VyreSignedDoubleTypeInfo<kNotPositive>;
using VyreAttributeTypeInfoNonPositiveNonZeroDouble = VyreSignedDoubleTypeInfo<kNegative>;
using VyreAttributeTypeInfoNonZeroDouble = VyreSignedDoubleTypeInfo<kNotZero>;
