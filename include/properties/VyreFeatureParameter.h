#pragma once

#include <vector>

#include "attributes/VyreEnumMap.h"
#include "palette/ComObject.h"

class OxDbDwgFiler;

// One parameter of a feature: a named value for the property palette, which only shows it. Product entities list theirs
// in VyreDbEntity::getFeatureParameters.
//
// Operations that copy a value throw `_com_error` where that fails.
class VyreFeatureParameter {
public:
    VyreFeatureParameter() = default;
    VyreFeatureParameter(const CString& name, const CString& displayName, const VARIANT& value)
        : name(name), displayName(displayName), value_(copyOf(value)) {}
    VyreFeatureParameter(const VyreFeatureParameter& other);
    VyreFeatureParameter(VyreFeatureParameter&&) = default;
    VyreFeatureParameter& operator=(VyreFeatureParameter other) noexcept;

    // By the texts and the tag.
    bool operator==(const VyreFeatureParameter& other) const;

    OwnedVariant getValue() const { return copyOf(*value_); }
    void setValue(const VARIANT& value) { value_ = copyOf(value); }
    // The values that it may have. The parameter keeps a copy.
    const VyreEnumMap* getEnumSource() const { return enumSource_.get(); }
    void setEnumSource(const VyreEnumMap& source) { enumSource_ = source.clone(); }
    // As the palette shows it: a number with a unit is the text "12.500000 m".
    OwnedVariant displayValue() const;

    // Integers come back as VT_INT and numbers as VT_R8; values of other types are filed without content. Reading stops
    // at the first failure.
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer) const;
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, std::int16_t version);
    static Quarn::ErrorStatus writeValue(const VARIANT& value, OxDbDwgFiler* filer);
    static Quarn::ErrorStatus readValue(OwnedVariant& value, OxDbDwgFiler* filer, std::int16_t version);
    // Keeps those that were read whole.
    static Quarn::ErrorStatus writeList(const std::vector<VyreFeatureParameter>& list, OxDbDwgFiler* filer);
    static Quarn::ErrorStatus readList(std::vector<VyreFeatureParameter>& list, OxDbDwgFiler* filer,
                                       std::int16_t version);

    CString name, displayName, extraText1, extraText2, extraText3;
    std::int32_t unitType = 0;  // of the unit engine (KivUnit); 0 for none
    std::int32_t tag = 0;
    bool enabled = true, extraFlag = true;

private:
    static OwnedVariant copyOf(const VARIANT& value);

    OwnedVariant value_;
    std::unique_ptr<VyreEnumMap> enumSource_;
};
