#pragma once

#include <limits>
#include <span>

#include "typeinfo/VyreAttributeTypeInfo.h"
#include "typeinfo/VyreNumberRange.h"

enum class VyreNumberText : std::uint32_t { Number, NoNumber, OutOfRange };

// Integers within a range. Each bound of the range can be included or excluded. `parseValue` accepts every integer that
// T can hold. Only `validateValue` checks the range, and explains why a number is refused.
template <class T>
class VyreWholeNumberTypeInfo : public VyreAttributeTypeInfo {
public:
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    // Returns false if the attributes don't hold integers of the same size as T.
    bool setRangeFromAttributes(const VyreAttribute& minimum, const VyreAttribute& maximum,
                                const bool* minimumInclusive, const bool* maximumInclusive) override;
    bool getRangeAsAttributes(VyreAttribute& minimum, VyreAttribute& maximum, bool* minimumInclusive,
                              bool* maximumInclusive) const override;

    // Sets the range that `validateValue` checks. In a derived class with a rule, such as "not negative", this does
    // nothing if the range contains numbers that break the rule.
    virtual void setRange(T minimum, T maximum, bool minimumInclusive, bool maximumInclusive);
    virtual void getRange(T& minimum, T& maximum, bool& minimumInclusive, bool& maximumInclusive) const;
    virtual void formatRange(CString& minimum, CString& maximum) const;
    // Returns a message that says which values the user can enter.
    virtual CString getRangeErrorMessage() const;
    virtual CString formatRangeError(const VyreAttribute& value) const;
    virtual bool isInRange(const VyreAttribute& value) const;
    virtual VyreNumberText parseNumber(const CString& text, T& number) const;

protected:
    using Range = VyreNumberRange<T>;

    // If `rangeMode` is kAnyNumber, `validateValue` doesn't check the range until `setRange` is called.
    explicit VyreWholeNumberTypeInfo(std::uint32_t rangeMode, const Range& range = anyNumber)
        : range_(range), checksRange_(rangeMode != kAnyNumber) {}

    static constexpr Range anyNumber{std::numeric_limits<T>::min(), std::numeric_limits<T>::max()};
    Range range_;

private:
    bool checksRange_;
};
extern template class VyreWholeNumberTypeInfo<std::int32_t>;
extern template class VyreWholeNumberTypeInfo<std::int64_t>;

class VyreAttributeTypeInfoInt : public VyreWholeNumberTypeInfo<std::int32_t> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoInt);
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoInt);

    explicit VyreAttributeTypeInfoInt(std::uint32_t rangeMode = kAnyNumber)
        : VyreAttributeTypeInfoInt(rangeMode, anyNumber) {}
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    // Returns the same format for all objects: a minus sign and no grouping of digits, as in "-1234567".
    std::uint32_t getFormatValue(std::uint32_t component, const IVyreAttributeBin* bin) const override;

protected:
    VyreAttributeTypeInfoInt(std::uint32_t rangeMode, const Range& range) : VyreWholeNumberTypeInfo(rangeMode, range) {
        setUp({.editor = kTextEditor});
    }
};

class VyreAttributeTypeInfoInt64 : public VyreWholeNumberTypeInfo<std::int64_t> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoInt64);

    explicit VyreAttributeTypeInfoInt64(std::uint32_t rangeMode = kAnyNumber)
        : VyreWholeNumberTypeInfo(rangeMode > kNegative ? kAnyNumber : rangeMode) {
        setUp({.editor = kTextEditor});
    }
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const override {
        return formatValueForObject(value, OxDbObjectId());
    }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    std::uint32_t getFormatValue(std::uint32_t, const IVyreAttributeBin*) const override { return 0; }
};

// Integers from 0 to 4294967295. The functions for the range take signed integers with the same 32 bits: -1 stands for
// 4294967295.
class VyreAttributeTypeInfoUInt : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoUInt);

    VyreAttributeTypeInfoUInt() : VyreAttributeTypeInfoInt(kNotNegative, {0, -1}) { setEditorKind(kNoEditor); }
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    void formatRange(CString& minimum, CString& maximum) const override;
    CString formatRangeError(const VyreAttribute& value) const override;
    bool isInRange(const VyreAttribute& value) const override;
    VyreNumberText parseNumber(const CString& text, std::int32_t& number) const override;
};

class VyreAttributeTypeInfoNonZeroInt : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoNonZeroInt);

    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    // Does nothing if one of the bounds is 0 and included.
    void setRange(std::int32_t minimum, std::int32_t maximum, bool minimumInclusive, bool maximumInclusive) override;
};

// Integers from `lowest` to `highest`, for example only positive ones. `setRange` does nothing if the new range
// contains other numbers.
template <VyreRangeMode rangeMode, std::int32_t lowest, std::int32_t highest>
class VyreSignedIntTypeInfo : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreSignedIntTypeInfo);

    VyreSignedIntTypeInfo() : VyreAttributeTypeInfoInt(rangeMode, {lowest, highest}) {}
    void setRange(std::int32_t minimum, std::int32_t maximum, bool minimumInclusive, bool maximumInclusive) override {
        if (minimum <= maximum && minimum + std::int64_t{!minimumInclusive} >= lowest &&
            maximum - std::int64_t{!maximumInclusive} <= highest)
            VyreAttributeTypeInfoInt::setRange(minimum, maximum, minimumInclusive, maximumInclusive);
    }
};
using VyreAttributeTypeInfoNonNegativeInt = VyreSignedIntTypeInfo<kNotNegative, 0, INT32_MAX>;
using VyreAttributeTypeInfoNonPositiveInt = VyreSignedIntTypeInfo<kNotPositive, INT32_MIN, 0>;
using VyreAttributeTypeInfoNonNegativeNonZeroInt = VyreSignedIntTypeInfo<kPositive, 1, INT32_MAX>;
using VyreAttributeTypeInfoNonPositiveNonZeroInt = VyreSignedIntTypeInfo<kNegative, INT32_MIN, -1>;

// The symbol that the host draws for points. Its code is a number from 0 to 4 for the figure, plus 32 for a circle
// around the figure and 64 for a square.
class VyreAttributeTypeInfoPDMODE : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPDMODE);

    VyreAttributeTypeInfoPDMODE() { setUp({.editor = kPointModeEditor, .callback = kChoosePointMode}); }
    // Returns the number at the start of the text, or 0 if there is none.
    std::int32_t findNamedValue(const CString& text) const override;
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;

    // The codes of all 20 symbols, in the order in which users see them. `valueFromIndex` returns the code at a
    // position, or 0 if the position is invalid. `indexFromValue` returns the position of a code, or 0 if the code is
    // unknown.
    static std::span<const std::int32_t> modeValues();
    static std::int32_t valueFromIndex(std::int32_t index);
    static std::int32_t indexFromValue(std::int32_t mode);
};

// Creates a type info for other modules, which identify its class by a code: 1 not zero, 2 not negative, 3 positive, 4
// not positive, 5 negative, 6 colour, 7 point symbol, 8 line weight. For any other code, the type info accepts all
// integers.
std::unique_ptr<VyreAttributeTypeInfo> createIntTypeInfo(std::uint32_t kindCode);
