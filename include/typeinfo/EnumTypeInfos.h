#pragma once

#include <span>

#include "typeinfo/VyreAttributeTypeInfo.h"
#include "units/FormatCodes.h"
#include "units/UnitTable.h"

// A choice from a list of words. The enum map contains the words and the value that each word stands for. Without an
// enum map, the type info refuses all text and all values, and shows nothing.
//
// The attribute contains the value of the choice, which is a number or an object id. If the attribute contains text,
// this text is shown unchanged.
class VyreAttributeTypeInfoEnum : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoEnum);

    explicit VyreAttributeTypeInfoEnum(std::unique_ptr<VyreEnumMap> choices = nullptr);
    // Reads the word of a choice. If the enum map supports typed numbers, the value of a choice can also be typed as a
    // number. Never sets `message`.
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override {
        return cachedMap(kComponentList, {kCaseComponent});
    }

    // Attribute ids that other modules can store here: a list for each choice, and a list for the whole attribute. This
    // class doesn't use them.
    using IdsByValue = std::vector<std::vector<std::uint32_t>>;
    virtual void setLinkedAttributeIds(IdsByValue idsByValue, KivULongList ids);
    virtual IdsByValue& getLinkedAttributeIdsByValue() { return linkedIdsByValue_; }
    virtual KivULongList& getLinkedAttributeIds() { return linkedIds_; }

protected:
    explicit VyreAttributeTypeInfoEnum(std::span<const VyreCodeText> choices);
    std::uint64_t ownMemory() const override;

private:
    KivULongList linkedIds_;
    IdsByValue linkedIdsByValue_;
};

// Enumerations whose choices never change. `choices` contains the value of each choice and the id of its string.
template <const auto& choices>
class VyreEnumTypeInfo : public VyreAttributeTypeInfoEnum {
    VYRE_TYPE_INFO(VyreEnumTypeInfo);

    VyreEnumTypeInfo() : VyreAttributeTypeInfoEnum(std::span<const VyreCodeText>(choices)) {}
};
namespace VyreEnumChoices {
inline constexpr VyreCodeText rotationDir[] = {{0, 21074}, {1, 21075}};
inline constexpr VyreCodeText pointDesc[] = {{0, 21071}, {1, 21073}, {2, 21070}, {3, 21072}};
inline constexpr VyreCodeText landXMLAngularUnits[] = {{0, 21064}, {1, 21065}, {2, 21066}, {3, 21067}};
inline constexpr VyreCodeText landXMLLinearUnits[] = {{30, 21068}, {54, 21069}};  // foot, survey foot
inline constexpr VyreCodeText conflictResolution[] = {{0, 21060}, {1, 21061}, {2, 21059}};
inline constexpr VyreCodeText xmlFieldType[] = {{0, 21080}, {1, 21082}, {2, 21081}};
inline constexpr VyreCodeText surfaceDataImport[] = {{0, 21079}, {1, 21078}};
inline constexpr VyreCodeText surfaceDataExport[] = {{0, 21077}, {1, 21076}};
inline constexpr VyreCodeText footToMeterConversion[] = {{kStandardUnits, 21062}, {kSurveyUnits, 21063}};
inline constexpr VyreCodeText drawingUnits[] = {{kMetre, 21057},      {kDecimetre, 21054}, {kCentimetre, 21053},
                                                {kMillimetre, 21058}, {kFoot, 21055},      {kInch, 21056}};
}  // namespace VyreEnumChoices
using VyreAttributeTypeInfoEnumRotationDir = VyreEnumTypeInfo<VyreEnumChoices::rotationDir>;
using VyreAttributeTypeInfoEnumPointDesc = VyreEnumTypeInfo<VyreEnumChoices::pointDesc>;
using VyreAttributeTypeInfoEnumLandXMLAngularUnits = VyreEnumTypeInfo<VyreEnumChoices::landXMLAngularUnits>;
using VyreAttributeTypeInfoEnumLandXMLLinearUnits = VyreEnumTypeInfo<VyreEnumChoices::landXMLLinearUnits>;
using VyreAttributeTypeInfoEnumConflictResolution = VyreEnumTypeInfo<VyreEnumChoices::conflictResolution>;
using VyreAttributeTypeInfoEnumXMLFieldType = VyreEnumTypeInfo<VyreEnumChoices::xmlFieldType>;
using VyreAttributeTypeInfoEnumSurfaceDataImport = VyreEnumTypeInfo<VyreEnumChoices::surfaceDataImport>;
using VyreAttributeTypeInfoEnumSurfaceDataExport = VyreEnumTypeInfo<VyreEnumChoices::surfaceDataExport>;
using VyreAttributeTypeInfoEnumFootToMeterConversion = VyreEnumTypeInfo<VyreEnumChoices::footToMeterConversion>;
using VyreAttributeTypeInfoEnumKivDbSetupVarsDrawingUnits = VyreEnumTypeInfo<VyreEnumChoices::drawingUnits>;

// Enumerations whose choices depend on a code, such as the unit of an angle. Set the code by `setCode`, and get the
// choices by `cloneEnumMap`: the other functions don't use the code. The choices can't be replaced, so `setEnumMap`
// does nothing.
class VyreComputedEnumTypeInfo : public VyreAttributeTypeInfoEnum {
public:
    void setEnumMap(std::unique_ptr<VyreEnumMap>) override {}
    virtual void setCode(std::uint32_t code) { code_ = code; }
    virtual std::uint32_t getCode() const { return code_; }

protected:
    explicit VyreComputedEnumTypeInfo(std::uint32_t code) : code_(code) {}

private:
    std::uint32_t code_;
};

// The choices for a precision: numbers of decimals, or steps of minutes and seconds. Pass the notation of the number
// (`VyreNumberForm`) to `setCode`, because the choices depend on it.
class VyreAttributeTypeInfoEnumPrecision : public VyreComputedEnumTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoEnumPrecision);

    VyreAttributeTypeInfoEnumPrecision() : VyreComputedEnumTypeInfo(kDecimalForm) {}
    void cloneEnumMap(std::unique_ptr<VyreEnumMap>& map) const override;
};

// The notations in which an angle can be shown, such as DD.MMSS. Pass the unit of the angle to `setCode`, because only
// degrees have more than one notation.
class VyreAttributeTypeInfoEnumAngularFormat : public VyreComputedEnumTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoEnumAngularFormat);

    VyreAttributeTypeInfoEnumAngularFormat() : VyreComputedEnumTypeInfo(kDegree) {}
    // Only copies can read and show values. This constructor gives the copy all notations of degrees, whatever unit was
    // passed to `setCode`.
    VyreAttributeTypeInfoEnumAngularFormat(const VyreAttributeTypeInfoEnumAngularFormat& other);
    void cloneEnumMap(std::unique_ptr<VyreEnumMap>& map) const override;
};

// A choice between names that a user has entered. `setEnumMap` sets these names.
class VyreAttributeTypeInfoUserDefinedEnum : public VyreAttributeTypeInfoEnum {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoUserDefinedEnum);
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoUserDefinedEnum);
};
