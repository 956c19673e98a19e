#pragma once

#include <vector>

#include "attributes/VyreEnumMap.h"
#include "palette/ComObject.h"

class OxDbDwgFiler;

// A parameter of a feature: a named value that the property palette shows, but can't change. Product entities return
// their parameters in VyreDbEntity::getFeatureParameters.
//
// If a value can't be copied, the functions of this class throw `_com_error`.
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
    // The values that the parameter can have, with their names. Null if any value is allowed. `setEnumSource` stores a
    // copy of the map.
    const VyreEnumMap* getEnumSource() const { return enumSource_.get(); }
    void setEnumSource(const VyreEnumMap& source) { enumSource_ = source.clone(); }
    // Returns the value as the palette shows it. If a number has a unit, this is text such as "12.500000 m".
    OwnedVariant displayValue() const;

    // Write and read the parameter. Some values change their type: VT_I4 is read back as VT_INT, and VT_R4 as VT_R8. A
    // value is lost if `writeValue` doesn't support its type. Reading stops at the first error.
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, std::int16_t version);
    static Quarn::ErrorStatus writeValue(const VARIANT& value, OxDbDwgFiler* filer);
    static Quarn::ErrorStatus readValue(OwnedVariant& value, OxDbDwgFiler* filer, std::int16_t version);
    // Write and read a list of parameters. If reading fails, `list` contains the parameters that were read completely.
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
