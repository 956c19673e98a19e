#pragma once

#include "typeinfo/VyreAttributeTypeInfoDouble.h"

// What is kept as a plain ratio and shown as "2%", "20‰", "1:50" or "0.02": grades, slopes, percentages.
//
// Classes differ in the notations that they offer, and in whether they need settings: without an object, or without
// settings in the drawing, some have nothing to show or read.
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
    // A text that can't be read leaves a reason.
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

// It may have a notation of its own, a VyreNumberForm. Then it needs no settings, and a ratio is taken as it is: 50 is
// "1:50".
class VyreAttributeTypeInfoRatio : public VyreRatioNotationTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoRatio);
    explicit VyreAttributeTypeInfoRatio(std::uint32_t rangeMode) : VyreRatioNotationTypeInfo(rangeMode) {}
    const VyreEnumMap* getUnitFormatEnumMap() const override;

    // 0: that of the settings.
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
// Only as percentage, plain number or share of a thousand.
class VyreAttributeTypeInfoGrade : public VyreAttributeTypeInfoGradeSlope {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoGrade);
    explicit VyreAttributeTypeInfoGrade(std::uint32_t rangeMode);
    const VyreEnumMap* getUnitFormatEnumMap() const override;

protected:
    bool needsSettings() const override { return false; }
};
// Only as ratio.
class VyreAttributeTypeInfoSlope : public VyreAttributeTypeInfoGradeSlope {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoSlope);
    explicit VyreAttributeTypeInfoSlope(std::uint32_t rangeMode);
    const VyreEnumMap* getUnitFormatEnumMap() const override;

protected:
    bool needsSettings() const override { return false; }
};
