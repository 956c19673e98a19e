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
    const VyreEnumMap* getFormatComponentEnumMap() const override;
    // Takes any bounds, but for numbers that may be 0 or more.
    void setRange(double minimum, double maximum, bool minimumInclusive, bool maximumInclusive) override;

protected:
    struct Rule;
    static const Rule nonNegative, nonNegativeNonZero, nonPositive, nonPositiveNonZero, nonZero;

    VyreSignRuleTypeInfo(const Rule& rule, std::uint32_t rangeMode);

private:
    const Rule* rule_;
};

class VyreAttributeTypeInfoNonNegativeDouble : public VyreSignRuleTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoNonNegativeDouble);
    explicit VyreAttributeTypeInfoNonNegativeDouble(std::uint32_t rangeMode = kNotNegative)
        : VyreSignRuleTypeInfo(nonNegative, rangeMode) {}
};
class VyreAttributeTypeInfoNonNegativeNonZeroDouble : public VyreSignRuleTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoNonNegativeNonZeroDouble);
    explicit VyreAttributeTypeInfoNonNegativeNonZeroDouble(std::uint32_t rangeMode = kPositive)
        : VyreSignRuleTypeInfo(nonNegativeNonZero, rangeMode) {}
};
class VyreAttributeTypeInfoNonPositiveDouble : public VyreSignRuleTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoNonPositiveDouble);
    explicit VyreAttributeTypeInfoNonPositiveDouble(std::uint32_t rangeMode = kNotPositive)
        : VyreSignRuleTypeInfo(nonPositive, rangeMode) {}
};
class VyreAttributeTypeInfoNonPositiveNonZeroDouble : public VyreSignRuleTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoNonPositiveNonZeroDouble);
    explicit VyreAttributeTypeInfoNonPositiveNonZeroDouble(std::uint32_t rangeMode = kNegative)
        : VyreSignRuleTypeInfo(nonPositiveNonZero, rangeMode) {}
};
class VyreAttributeTypeInfoNonZeroDouble : public VyreSignRuleTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoNonZeroDouble);
    explicit VyreAttributeTypeInfoNonZeroDouble(std::uint32_t rangeMode = kNotZero)
        : VyreSignRuleTypeInfo(nonZero, rangeMode) {}
};
