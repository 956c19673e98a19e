#pragma once

#include <limits>
#include <span>

#include "typeinfo/VyreAttributeTypeInfo.h"
#include "typeinfo/VyreNumberRange.h"

enum class VyreNumberText : std::uint32_t { Number, NoNumber, OutOfRange };

// Whole numbers, within a range whose ends count in or not. Texts are decimal; a range is checked by `validateValue`
// alone, so that users can type a number that is out of range and hear why it is refused.
template <class T>
class VyreWholeNumberTypeInfo : public VyreAttributeTypeInfo {
public:
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    // The attributes hold whole numbers of the same size.
    bool setRangeFromAttributes(const VyreAttribute& minimum, const VyreAttribute& maximum,
                                const bool* minimumInclusive, const bool* maximumInclusive) override;
    bool getRangeAsAttributes(VyreAttribute& minimum, VyreAttribute& maximum, bool* minimumInclusive,
                              bool* maximumInclusive) const override;

    // From then on the range is checked. Classes with a rule of their own keep the old one when the new one breaks it.
    virtual void setRange(T minimum, T maximum, bool minimumInclusive, bool maximumInclusive);
    virtual void getRange(T& minimum, T& maximum, bool& minimumInclusive, bool& maximumInclusive) const;
    virtual void formatRange(CString& minimum, CString& maximum) const;
    // What the user may enter.
    virtual CString getRangeErrorMessage() const;
    virtual CString formatRangeError(const VyreAttribute& value) const;
    virtual bool isInRange(const VyreAttribute& value) const;
    virtual VyreNumberText parseNumber(const CString& text, T& number) const;

protected:
    using Range = VyreNumberRange<T>;

    // The mode only says whether the range is checked from the start.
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
    // The same for all objects: "-1234567".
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

// From 0 to 4294967295. Ranges are given and kept as the same 32 bits.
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
    // 0 may not be an end that counts in.
    void setRange(std::int32_t minimum, std::int32_t maximum, bool minimumInclusive, bool maximumInclusive) override;
};

// Numbers of one sign: no range may leave `lowest` to `highest`.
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

// How the host shows points: a number for the figure, plus 32 for a circle and 64 for a square around it.
class VyreAttributeTypeInfoPDMODE : public VyreAttributeTypeInfoInt {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPDMODE);

    VyreAttributeTypeInfoPDMODE() { setUp({.editor = kPointModeEditor, .callback = kChoosePointMode}); }
    // The number at the start of the text, else 0.
    std::int32_t findNamedValue(const CString& text) const override;
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;

    // The 20 modes in the order in which users choose them. An unknown mode has index 0, a bad index mode 0.
    static std::span<const std::int32_t> modeValues();
    static std::int32_t valueFromIndex(std::int32_t index);
    static std::int32_t indexFromValue(std::int32_t mode);
};

// For other modules, which know the class by a code: 1 not zero, 2 not negative, 3 positive, 4 not positive, 5
// negative, 6 a colour, 7 a point mode, 8 a line weight. A plain one for any other code.
std::unique_ptr<VyreAttributeTypeInfo> createIntTypeInfo(std::uint32_t kindCode);
