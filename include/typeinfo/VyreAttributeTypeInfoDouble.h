#pragma once

#include "typeinfo/VyreAttributeTypeInfo.h"
#include "typeinfo/VyreNumberRange.h"

// What the numbers of all drawings stay within, unless a type info says otherwise.
inline constexpr double vyreNumberLimit = 1e24;

// Numbers without a unit, and the root of everything that is a double: lengths, areas, angles, grades, stations, …
//
// A rule says which numbers are allowed; the range applies to kWithinBounds alone, which setRange chooses. Values that
// are expressions count as what they gave last, wherever a number is shown or converted.
//
// Families with a unit keep their numbers in one that doesn't depend on settings. They convert when a value is shown
// and back when one is typed.
class VyreAttributeTypeInfoDouble : public VyreAttributeTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoDouble);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDouble);

    explicit VyreAttributeTypeInfoDouble(std::uint32_t rangeMode = kAnyNumber);
    VyreAttributeTypeInfoDouble(const VyreAttributeTypeInfoDouble& other);

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    // Warns of ratios that are too steep to show, which are allowed all the same.
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // Infinity has a text of its own among the drawing's settings.
    CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                            OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getFormatEnumMap2609() const override;
    bool setRangeFromAttributes(const VyreAttribute& minimum, const VyreAttribute& maximum,
                                const bool* minimumInclusive, const bool* maximumInclusive) override;
    bool getRangeAsAttributes(VyreAttribute& minimum, VyreAttribute& maximum, bool* minimumInclusive,
                              bool* maximumInclusive) const override;

    // Bounds beyond vyreNumberLimit are cut to it.
    virtual void setRange(double minimum, double maximum, bool minimumInclusive, bool maximumInclusive);
    virtual void getRange(double& minimum, double& maximum, bool& minimumInclusive, bool& maximumInclusive) const;
    virtual void setRangeMode(std::uint32_t mode) { rangeMode_ = mode; }
    virtual std::uint32_t getRangeMode() const { return rangeMode_; }
    // The sign as the object's settings for plain numbers say, whatever the type info's own are.
    virtual void setUseObjectSignFormat(bool use) { options_.objectSign = use; }
    virtual bool getUseObjectSignFormat() const { return options_.objectSign; }
    // The bounds for messages.
    virtual void formatRange(CString& minimum, CString& maximum, int precision) const;
    virtual void getRangeErrorMessage(CString& message, int precision) const;
    virtual void setInfinityAllowed(bool allowed) { options_.infinity = allowed; }
    virtual bool isInfinityAllowed() const { return options_.infinity; }
    // Whether property fields offer the unit settings.
    virtual bool isUnitAware() const { return unitAwareness_ != UnitAwareness::Never; }
    // All digits, whatever the settings say.
    virtual void setFullPrecision(const bool& full) { options_.fullPrecision = full; }

protected:
    // In some classes a copy is no longer unit-aware.
    enum class UnitAwareness : std::uint8_t { Never, UntilCopied, Always };
    void setUnitAwareness(UnitAwareness awareness) { unitAwareness_ = awareness; }

    // What the object's settings ask for; a class may have more to say. `getShownFormat` adds the full precision.
    virtual VyreFormatInfo getObjectFormat(OxDbObjectId object) const { return getFormatInfo(object); }
    VyreFormatInfo getShownFormat(OxDbObjectId object) const;

    // Only plain doubles take it; an expression stays what it is.
    static void storeNumber(VyreAttribute& value, double number) {
        if (value.kind() == VyreAttribute::kDOUBLE) value.setValue<double>(number);
    }

    // The steps of a validation: the rule, why a number breaks it, and whether it has digits at all.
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
