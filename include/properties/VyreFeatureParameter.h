#pragma once

#include <vector>

#include "attributes/VyreEnumMap.h"
#include "palette/ComObject.h"

class OxDbDwgFiler;

// A parameter of a feature: a named value that the property palette shows, but can't change. Product entities return
// their parameters in VyreDbEntity::getFeatureParameters.
//
// Functions that copy a value throw `_com_error` if this fails.
class VyreFeatureParameter {
public:
    VyreFeatureParameter() = default;
    VyreFeatureParameter(const CString& name, const CString& displayName, const VARIANT& value)
        : name(name), displayName(displayName), value_(copyOf(value)) {}
    VyreFeatureParameter(const VyreFeatureParameter& other);
    VyreFeatureParameter(VyreFeatureParameter&&) = default;
    VyreFeatureParameter& operator=(VyreFeatureParameter other) noexcept;

    // Compares the strings and the tag, but not the value.
    bool operator==(const VyreFeatureParameter& other) const;

    OwnedVariant getValue() const { return copyOf(*value_); }
    void setValue(const VARIANT& value) { value_ = copyOf(value); }
    // The possible values. The parameter stores a copy of the map.
    const VyreEnumMap* getEnumSource() const { return enumSource_.get(); }
    void setEnumSource(const VyreEnumMap& source) { enumSource_ = source.clone(); }
    // Returns the value as the palette shows it. If a number has a unit, this is text such as "12.500000 m".
    OwnedVariant displayValue() const;

    // VT_I4 is read back as VT_INT, and VT_R4 as VT_R8. A value whose type `writeValue` doesn't support is lost.
    // Reading stops at the first error.
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, std::int16_t version);
    static Quarn::ErrorStatus writeValue(const VARIANT& value, OxDbDwgFiler* filer);
    static Quarn::ErrorStatus readValue(OwnedVariant& value, OxDbDwgFiler* filer, std::int16_t version);
    // If reading fails, `list` contains the parameters that were read completely.
    static Quarn::ErrorStatus writeList(const std::vector<VyreFeatureParameter>& list, OxDbDwgFiler* filer);
    static Quarn::ErrorStatus readList(std::vector<VyreFeatureParameter>& list, OxDbDwgFiler* filer,
                                       std::int16_t version);

    CString name, displayName, extraText1, extraText2, extraText3;
    std::int32_t unitType = 0;  // unit code of KivUnit, or 0 for none
    std::int32_t tag = 0;
    bool enabled = true, extraFlag = true;

private:
    static OwnedVariant copyOf(const VARIANT& value);

    OwnedVariant value_;
    std::unique_ptr<VyreEnumMap> enumSource_;
};
