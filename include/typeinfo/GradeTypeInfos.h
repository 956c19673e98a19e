#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// The base class for grades, slopes and percentages. They are stored as a plain ratio and shown as "2%", "20‰", "1:50"
// or "0.02".
//
// Each derived class offers other notations. If `needsSettings` returns true, the class needs an object or a drawing
// with settings. Without settings, it refuses all text and shows nothing.
class VyreRatioNotationTypeInfo : public VyreAttributeTypeInfoDouble {
public:
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;

protected:
    using VyreAttributeTypeInfoDouble::VyreAttributeTypeInfoDouble;

    virtual bool needsSettings() const { return true; }
    virtual CString showRatio(double ratio, const VyreFormatInfo& format) const;
    // Returns the ratio that the text stands for. If the text can't be read, sets `reason` to an error message.
    virtual double readRatio(const CString& text, const VyreFormatInfo& format, CString& reason) const;
};

class VyreAttributeTypeInfoPercent : public VyreRatioNotationTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoPercent);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPercent);
    explicit VyreAttributeTypeInfoPercent(std::uint32_t rangeMode = kWithinBounds);
    const VyreEnumMap* getUnitFormatEnumMap() const override;

protected:
    CString showRatio(double ratio, const VyreFormatInfo& format) const override;
    double readRatio(const CString& text, const VyreFormatInfo& format, CString& reason) const override;
};

// A ratio, shown in the notation from the settings or in a fixed notation. With a fixed notation, no settings are
// needed. If this notation is "1:n" or "n:1", the attribute contains n: 50 is shown as "1:50".
class VyreAttributeTypeInfoRatio : public VyreRatioNotationTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoRatio);
    explicit VyreAttributeTypeInfoRatio(std::uint32_t rangeMode) : VyreRatioNotationTypeInfo(rangeMode) {}
    const VyreEnumMap* getUnitFormatEnumMap() const override;

    // `format` is the fixed notation (`VyreNumberForm`), or 0 for the notation in the settings.
    void setFixedGradeFormat(std::uint32_t format) { fixedFormat_ = format; }

protected:
    bool needsSettings() const override { return !fixedFormat_; }
    VyreFormatInfo getObjectFormat(OxDbObjectId object) const override;
    CString showRatio(double ratio, const VyreFormatInfo& format) const override;
    double readRatio(const CString& text, const VyreFormatInfo& format, CString& reason) const override;

private:
    std::uint32_t fixedFormat_ = 0;
};

class VyreAttributeTypeInfoGradeSlope : public VyreRatioNotationTypeInfo {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoGradeSlope);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoGradeSlope);
    explicit VyreAttributeTypeInfoGradeSlope(std::uint32_t rangeMode = kWithinBounds);
    const VyreEnumMap* getUnitFormatEnumMap() const override;
};
// A grade that can be shown as a percentage, a decimal number or per mille, but not as a ratio such as "1:50".
class VyreAttributeTypeInfoGrade : public VyreAttributeTypeInfoGradeSlope {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoGrade);
    explicit VyreAttributeTypeInfoGrade(std::uint32_t rangeMode);
    const VyreEnumMap* getUnitFormatEnumMap() const override;

protected:
    bool needsSettings() const override { return false; }
};
// A slope that is always shown as a ratio, such as "1:50".
class VyreAttributeTypeInfoSlope : public VyreAttributeTypeInfoGradeSlope {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoSlope);
    explicit VyreAttributeTypeInfoSlope(std::uint32_t rangeMode);
    const VyreEnumMap* getUnitFormatEnumMap() const override;

protected:
    bool needsSettings() const override { return false; }
};
