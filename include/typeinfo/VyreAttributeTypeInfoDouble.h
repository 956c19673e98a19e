#pragma once

#include "typeinfo/VyreAttributeTypeInfo.h"
#include "typeinfo/VyreNumberRange.h"

// The largest number that is allowed in drawings, unless a type info sets another limit. The limit for negative numbers
// is -1e24.
inline constexpr double vyreNumberLimit = 1e24;

// Numbers without a unit, and the base class for everything that is stored as a double: lengths, areas, angles, grades,
// stations and so on.
//
// The range mode (`VyreRangeMode`) says which numbers are allowed, for example only positive ones. `setRange` sets two
// bounds and selects the mode kWithinBounds. The other modes ignore the bounds. If the attribute contains an
// expression, the last result of this expression is shown and converted.
//
// Derived classes for quantities don't store numbers in the unit that users see. They convert a number when it is shown
// or typed.
class VyreAttributeTypeInfoDouble : public VyreAttributeTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoDouble);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDouble);

    explicit VyreAttributeTypeInfoDouble(std::uint32_t rangeMode = kAnyNumber);
    VyreAttributeTypeInfoDouble(const VyreAttributeTypeInfoDouble& other);

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    // If the value is a ratio that is too steep to be shown, accepts the value, but sets `message` to a warning.
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // For infinity, returns a string that users can change in the drawing's settings.
    CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                            OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getFormatEnumMap2609() const override;
    bool setRangeFromAttributes(const VyreAttribute& minimum, const VyreAttribute& maximum,
                                const bool* minimumInclusive, const bool* maximumInclusive) override;
    bool getRangeAsAttributes(VyreAttribute& minimum, VyreAttribute& maximum, bool* minimumInclusive,
                              bool* maximumInclusive) const override;

    // Sets the allowed range. Bounds beyond `vyreNumberLimit` are replaced by this limit.
    virtual void setRange(double minimum, double maximum, bool minimumInclusive, bool maximumInclusive);
    virtual void getRange(double& minimum, double& maximum, bool& minimumInclusive, bool& maximumInclusive) const;
    virtual void setRangeMode(std::uint32_t mode) { rangeMode_ = mode; }
    virtual std::uint32_t getRangeMode() const { return rangeMode_; }
    // Selects how the sign is shown: according to the object's settings for plain numbers if `use` is true, otherwise
    // according to its settings for this quantity.
    virtual void setUseObjectSignFormat(bool use) { options_.objectSign = use; }
    virtual bool getUseObjectSignFormat() const { return options_.objectSign; }
    // Sets `minimum` and `maximum` to the text of the bounds, as it is shown in messages.
    virtual void formatRange(CString& minimum, CString& maximum, int precision) const;
    virtual void getRangeErrorMessage(CString& message, int precision) const;
    virtual void setInfinityAllowed(bool allowed) { options_.infinity = allowed; }
    virtual bool isInfinityAllowed() const { return options_.infinity; }
    // Whether values need a unit when they are shown in text. If the property-field code for such a value has no unit,
    // the unit from the settings is added to the code (see VyrePropertyField.h).
    virtual bool isUnitAware() const { return unitAwareness_ != UnitAwareness::Never; }
    // If set, all decimals of a number are shown, whatever the settings say.
    virtual void setFullPrecision(const bool& full) { options_.fullPrecision = full; }

protected:
    // What `isUnitAware` returns. With `UntilCopied`, it returns true for the original type info, but false for its
    // copies.
    enum class UnitAwareness : std::uint8_t { Never, UntilCopied, Always };
    void setUnitAwareness(UnitAwareness awareness) { unitAwareness_ = awareness; }

    // Returns the number format from the object's settings, which derived classes may change. `getShownFormat` returns
    // the same format, but with all decimals if `setFullPrecision` was called.
    virtual VyreFormatInfo getObjectFormat(OxDbObjectId object) const { return getFormatInfo(object); }
    VyreFormatInfo getShownFormat(OxDbObjectId object) const;

    // Stores the number if the attribute contains a plain double. An attribute with an expression is left unchanged.
    static void storeNumber(VyreAttribute& value, double number) {
        if (value.kind() == VyreAttribute::kDOUBLE) value.setValue<double>(number);
    }

    // The steps of `validateValue`. `obeysRule` checks the range mode, `explainRule` says why a number isn't allowed,
    // and `checkDigits` refuses infinity and NaN.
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
