#pragma once

#include "settings/base/SettingIds.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// Points and vectors with two or three coordinates, shown as "(10.00m,20.00m)". The object's settings for coordinates
// determine the format. Users separate typed coordinates by commas, blanks or parentheses. A coordinate without a unit
// is in the drawing's unit.
class VyreCoordinatesTypeInfo : public VyreAttributeTypeInfo {
public:
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getUnitEnumMap() const override;

protected:
    struct Rule {
        bool isVector = false;  // if false, the values are points
        bool allowsFlat = true, allowsSpatial = true;
        const char16_t* kindNames;  // the allowed kinds of values, for error messages
    };
    explicit VyreCoordinatesTypeInfo(const Rule& rule) : rule_(rule) { setUp({.settingsGroup = kCoordinateSettings}); }

private:
    VyreAttribute::Kind flatKind() const { return rule_.isVector ? VyreAttribute::k2DVECTOR : VyreAttribute::k2DPOINT; }
    VyreAttribute::Kind spatialKind() const {
        return rule_.isVector ? VyreAttribute::k3DVECTOR : VyreAttribute::k3DPOINT;
    }

    Rule rule_;
};

class VyreAttributeTypeInfoPoint : public VyreCoordinatesTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPoint);

    VyreAttributeTypeInfoPoint() : VyreCoordinatesTypeInfo({.kindNames = u"k2DPOINT' or non-'k3DPOINT"}) {}

protected:
    using VyreCoordinatesTypeInfo::VyreCoordinatesTypeInfo;
};

// VyreAttributeTypeInfoPoint2d only accepts points with two coordinates, VyreAttributeTypeInfoPoint3d only points with
// three.
class VyreAttributeTypeInfoPoint2d : public VyreAttributeTypeInfoPoint {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPoint2d);

    VyreAttributeTypeInfoPoint2d() : VyreAttributeTypeInfoPoint({.allowsSpatial = false, .kindNames = u"k2DPOINT"}) {}
};
class VyreAttributeTypeInfoPoint3d : public VyreAttributeTypeInfoPoint {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPoint3d);

    VyreAttributeTypeInfoPoint3d() : VyreAttributeTypeInfoPoint({.allowsFlat = false, .kindNames = u"k3DPOINT"}) {}
};

// A vector. When users type a vector, they can leave out the last coordinates, which are then 0.
class VyreAttributeTypeInfoVector : public VyreCoordinatesTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoVector);

    VyreAttributeTypeInfoVector()
        : VyreCoordinatesTypeInfo({.isVector = true, .kindNames = u"k2DVECTOR' or non-'k3DVECTOR"}) {}
};

// Lists of numbers. Only lists of distances and directions can be shown, and only in labels, with each number on a new
// line. The property palette shows an empty string.
class VyreAttributeTypeInfoArray : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoArray);

    enum ListKind : std::uint32_t { kNumbers = 0, kDistances = 1, kDirections = 2 };

    explicit VyreAttributeTypeInfoArray(std::uint32_t listKind = kNumbers) : listKind_(listKind) {}
    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute&, OxDbObjectId) const override { return {}; }
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override;
    const VyreEnumMap* getUnitEnumMap() const override;
    const VyreEnumMap* getUnitFormatEnumMap() const override;
    const VyreEnumMap* getAngleFormatEnumMap() const override;
    const VyreEnumMap* getFormatEnumMap2609() const override;
    // For lists of directions, the result includes the code for the sign, although users can't change this setting.
    KivULongList getFormatValues(const IVyreAttributeBin* bin) const override;
    std::uint32_t getSettingsGroupId() const override {
        return listKind_ == kDistances ? kDistanceSettings : listKind_ == kDirections ? kDirectionSettings : 0u;
    }

    virtual void setListKind(std::uint32_t listKind) { listKind_ = listKind; }
    virtual std::uint32_t getListKind() const { return listKind_; }

private:
    std::uint32_t listKind_;
};

// A date and time, shown and typed in the user's time zone and format. Times from 1900 to 1969 are shown as an empty
// string, and times before 1900 as the first of January 1970.
class VyreAttributeTypeInfoFileTime : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoFileTime);

    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const override {
        return formatValueForObject(value, OxDbObjectId());
    }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};
