#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// Doubles that must keep a sign: lengths of pipes, factors, depths.
//
// A value that isn't a plain double, such as an expression, is checked by its number. It passes when that does,
// although the message says what it is. The range mode is only kept.
class VyreSignRuleTypeInfo : public VyreAttributeTypeInfoDouble {
public:
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    // Takes any bounds, but for numbers that may be 0 or more.
    void setRange(double minimum, double maximum, bool minimumInclusive, bool maximumInclusive) override;

protected:
    // `sign`: the class's rule, from kNotZero on.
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
