#pragma once

#include "typeinfo/MeasuredTypeInfo.h"

// Lengths, stored in the drawing's linear unit.
class VyreAttributeTypeInfoDistance : public VyreMeasuredTypeInfo<> {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoDistance);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDistance);
    explicit VyreAttributeTypeInfoDistance(std::uint32_t rangeMode = kWithinBounds)
        : VyreAttributeTypeInfoDistance(VyreMeasured::Distance, rangeMode) {}

protected:
    VyreAttributeTypeInfoDistance(VyreMeasured kind, std::uint32_t rangeMode) : VyreMeasuredTypeInfo(kind, rangeMode) {}
};

class VyreAttributeTypeInfoDimension : public VyreAttributeTypeInfoDistance {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoDimension);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDimension);
    explicit VyreAttributeTypeInfoDimension(std::uint32_t rangeMode = kWithinBounds)
        : VyreAttributeTypeInfoDistance(VyreMeasured::Dimension, rangeMode) {}
    VyreAttributeTypeInfoDimension(const VyreAttributeTypeInfoDimension& other) : VyreAttributeTypeInfoDistance(other) {
        setEditable(other.isEditable());
    }
};

// A single northing or easting. This class is registered with the host as derived from VyreAttributeTypeInfoDouble, so
// `isKindOf` doesn't recognise it as a VyreAttributeTypeInfoDistance.
class VyreAttributeTypeInfoCoordinate : public VyreAttributeTypeInfoDistance {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoCoordinate);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoCoordinate);
    explicit VyreAttributeTypeInfoCoordinate(std::uint32_t rangeMode = kWithinBounds)
        : VyreAttributeTypeInfoCoordinate(VyreMeasured::Coordinate, rangeMode) {}

protected:
    VyreAttributeTypeInfoCoordinate(VyreMeasured kind, std::uint32_t rangeMode)
        : VyreAttributeTypeInfoDistance(kind, rangeMode) {}
};

// A coordinate that belongs to a pair. Other modules can store three formats for the pair here. This class doesn't use
// them.
class VyreAttributeTypeInfoXYCoordinatePair : public VyreAttributeTypeInfoCoordinate {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoXYCoordinatePair);
    VyreAttributeTypeInfoXYCoordinatePair(std::uint32_t firstFormat, std::uint32_t rangeMode)
        : VyreAttributeTypeInfoCoordinate(VyreMeasured::CoordinatePair, rangeMode), firstFormat_(firstFormat) {}

    virtual void setFirstFormat(std::uint32_t format) { firstFormat_ = format; }
    virtual std::uint32_t getFirstFormat() const { return firstFormat_; }
    virtual void setSecondFormat(std::uint32_t format) { secondFormat_ = format; }
    virtual std::uint32_t getSecondFormat() const { return secondFormat_; }
    virtual void setThirdFormat(std::uint32_t format) { thirdFormat_ = format; }
    virtual std::uint32_t getThirdFormat() const { return thirdFormat_; }

private:
    std::uint32_t firstFormat_, secondFormat_ = 0, thirdFormat_ = 0;
};

// An elevation. This class is registered with the host as derived from VyreAttributeTypeInfoDouble, so `isKindOf`
// doesn't recognise it as a VyreAttributeTypeInfoDistance.
class VyreAttributeTypeInfoElevation : public VyreAttributeTypeInfoDistance {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoElevation);
    VYRE_TYPE_INFO(VyreAttributeTypeInfoElevation);
    explicit VyreAttributeTypeInfoElevation(std::uint32_t rangeMode = kWithinBounds)
        : VyreAttributeTypeInfoDistance(VyreMeasured::Elevation, rangeMode) {}
    VyreAttributeTypeInfoElevation(const VyreAttributeTypeInfoElevation& other) : VyreAttributeTypeInfoDistance(other) {
        setEditable(other.isEditable());
    }

    // Refuses a decimal point without digits.
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
};

// The elevation of a point that may have no elevation. A missing elevation is stored as -1e20 and shown as an empty
// string. To remove an elevation, users enter an empty string.
class VyreAttributeTypeInfoElevationPoint : public VyreAttributeTypeInfoElevation {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoElevationPoint);
    explicit VyreAttributeTypeInfoElevationPoint(std::uint32_t rangeMode) : VyreAttributeTypeInfoElevation(rangeMode) {}

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const override;
};

// Heights on a plotted sheet, such as the height of text, from -10 to 10 metres. They are always shown in millimetres
// or, in imperial drawings, in inches. A typed height is rounded to the decimals that are shown.
class VyreAttributeTypeInfoPlotHeight : public VyreMeasuredTypeInfo<> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPlotHeight);
    // `rule` is a `VyreRangeMode`, such as kPositive. A height must obey this rule and the limit of ten metres.
    // `setRange` replaces both by other bounds.
    explicit VyreAttributeTypeInfoPlotHeight(std::uint32_t rule);

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    std::uint32_t getFormatValue(std::uint32_t component, const IVyreAttributeBin* bin) const override;
    void setRange(double minimum, double maximum, bool minimumInclusive, bool maximumInclusive) override;

private:
    std::uint32_t rule_;
};
