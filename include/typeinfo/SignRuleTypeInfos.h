#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// Doubles that must have a certain sign: lengths of pipes, factors, depths.
//
// If the attribute isn't a plain double but, for example, an expression, its number is checked. If the number is valid,
// the value is accepted, although `message` says that it isn't a plain double. The range mode is stored, but not used.
class VyreSignRuleTypeInfo : public VyreAttributeTypeInfoDouble {
public:
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    // Limits the bounds to `vyreNumberLimit` only if the rule is kNotNegative.
    void setRange(double minimum, double maximum, bool minimumInclusive, bool maximumInclusive) override;

protected:
    // `sign` is the rule of the class: kNotZero or one of the values after it in `VyreRangeMode`.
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
