#pragma once

#include "typeinfo/VyreAttributeTypeInfo.h"
#include "typeinfo/VyreNumberRange.h"

// The limit for all numbers in drawings, unless a type info sets another one.
inline constexpr double vyreNumberLimit = 1e24;

// Numbers without a unit, and the base class for everything that is stored as a double: lengths, areas, angles, grades,
// stations and so on.
//
// The range mode says which numbers are allowed. The bounds of the range are only checked in mode kWithinBounds, which
// `setRange` selects. If an attribute is an expression, its last result is shown and converted.
//
// Classes for quantities with a unit store numbers in a unit that doesn't depend on settings. They convert a number
// when it is shown or typed.
class VyreAttributeTypeInfoDouble : public VyreAttributeTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoDouble);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDouble);

    explicit VyreAttributeTypeInfoDouble(std::uint32_t rangeMode = kAnyNumber);
    VyreAttributeTypeInfoDouble(const VyreAttributeTypeInfoDouble& other);

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    // If a ratio is too steep to be shown, sets `message` to a warning, but still accepts the value.
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // Infinity is shown as a string that can be changed in the drawing's settings.
    CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                            OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getFormatEnumMap2609() const override;
    bool setRangeFromAttributes(const VyreAttribute& minimum, const VyreAttribute& maximum,
                                const bool* minimumInclusive, const bool* maximumInclusive) override;
    bool getRangeAsAttributes(VyreAttribute& minimum, VyreAttribute& maximum, bool* minimumInclusive,
                              bool* maximumInclusive) const override;

    // Bounds beyond `vyreNumberLimit` are replaced by this limit.
    virtual void setRange(double minimum, double maximum, bool minimumInclusive, bool maximumInclusive);
    virtual void getRange(double& minimum, double& maximum, bool& minimumInclusive, bool& maximumInclusive) const;
    virtual void setRangeMode(std::uint32_t mode) { rangeMode_ = mode; }
    virtual std::uint32_t getRangeMode() const { return rangeMode_; }
    // If set, the sign is shown according to the object's settings for plain numbers, instead of the settings for this
    // kind of value.
    virtual void setUseObjectSignFormat(bool use) { options_.objectSign = use; }
    virtual bool getUseObjectSignFormat() const { return options_.objectSign; }
    // Gets the bounds as they are shown in messages.
    virtual void formatRange(CString& minimum, CString& maximum, int precision) const;
    virtual void getRangeErrorMessage(CString& message, int precision) const;
    virtual void setInfinityAllowed(bool allowed) { options_.infinity = allowed; }
    virtual bool isInfinityAllowed() const { return options_.infinity; }
    // Whether users can choose a unit when a property-field code shows the value.
    virtual bool isUnitAware() const { return unitAwareness_ != UnitAwareness::Never; }
    // If set, all digits are shown, whatever the settings say.
    virtual void setFullPrecision(const bool& full) { options_.fullPrecision = full; }

protected:
    // Whether `isUnitAware` returns true. With `UntilCopied`, it returns true for this object, but false for its
    // copies.
    enum class UnitAwareness : std::uint8_t { Never, UntilCopied, Always };
    void setUnitAwareness(UnitAwareness awareness) { unitAwareness_ = awareness; }

    // Returns the format that the object's settings specify. Derived classes may change it. `getShownFormat` also
    // applies `setFullPrecision`.
    virtual VyreFormatInfo getObjectFormat(OxDbObjectId object) const { return getFormatInfo(object); }
    VyreFormatInfo getShownFormat(OxDbObjectId object) const;

    // Stores a number in a plain double. An expression is left unchanged.
    static void storeNumber(VyreAttribute& value, double number) {
        if (value.kind() == VyreAttribute::kDOUBLE) value.setValue<double>(number);
    }

    // The steps of a validation: check the range mode, explain why a number isn't allowed, and check whether the number
    // is valid at all.
    bool obeysRule(double number) const;
    void explainRule(const VyreAttribute& value, OxDbObjectId object, CString& message) const;
    static bool checkDigits(const VyreAttribute& value, CString* message);
    struct RangeTexts {
        CString value, minimum, maximum;
    };
    virtual RangeTexts formatForRange(const VyreAttribute& value, OxDbObjectId object) const;
    void explainRange(const VyreAttribute& value, const RangeTexts& texts, CString& message) const;

    VyreNumberRange<double> range_{-vyreNumberLimit, vyreNumberLimit};

private:
    struct Options {
        bool objectSign = false, infinity = false, fullPrecision = false;
    };

    std::uint32_t rangeMode_;
    Options options_;
    UnitAwareness unitAwareness_ = UnitAwareness::Never;
};
