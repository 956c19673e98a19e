#pragma once

#include "Utils/KivULongList.h"
#include "typeinfo/SharedTypeInfo.h"
#include "typeinfo/TextTypeInfos.h"

// Shows the result of an expression. Another type info, for example that of a distance, formats the number and provides
// the format settings. Users can't type a value, because expressions are defined for a whole class of objects.
//
// If an expression has no value, an empty string is shown, or the error if the drawing's settings ask for it.
class VyreAttributeTypeInfoExpression final : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoExpression);
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfoExpression);

    // `result` is the type info that formats the results. If it is null, they are shown as plain numbers.
    explicit VyreAttributeTypeInfoExpression(std::unique_ptr<VyreAttributeTypeInfo> result = nullptr);
    VyreAttributeTypeInfoExpression(const VyreAttributeTypeInfoExpression& other);

    VyreAttributeTypeInfo& getResultTypeInfo() const { return *result_; }
    // Sets the type info that formats the results. `result` can have several owners, for example also the registry of
    // type infos. The last owner deletes it.
    void setResultTypeInfo(VyreAttributeTypeInfo& result) { result_ = SharedTypeInfo(&result); }
    // Returns whether type infos of this class can format a result. Only those for numbers can.
    static bool isValidResultClass(const OxRxClass* oxClass);

    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    bool validateValue(const VyreAttribute& value, OxDbObjectId, CString*, char16_t) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing) const override;
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                            OxDbDatabase* drawing) const override;

    // --- forwarded to the type info of the result ---
    OxDbObjectId getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const override {
        return result_->getObjectIdFromName(name, drawing);
    }
    const VyreEnumMap* getEnumMap() const override { return result_->getEnumMap(); }
    void cloneEnumMap(std::unique_ptr<VyreEnumMap>& map) const override { result_->cloneEnumMap(map); }
    void setEnumMap(std::unique_ptr<VyreEnumMap> map) override { result_->setEnumMap(std::move(map)); }
    std::int32_t findNamedValue(const CString& name) const override { return result_->findNamedValue(name); }
    const ValueMap* getValueMap() const override { return result_->getValueMap(); }
    bool copyValueMap(ValueMap& map) const override { return result_->copyValueMap(map); }
    void setValueMap(const ValueMap& map) override { result_->setValueMap(map); }
    const VyreEnumMap* getPrecisionEnumMap(std::uint32_t numberForm) const override {
        return result_->getPrecisionEnumMap(numberForm);
    }
    KivULongList getFormatValues(const IVyreAttributeBin* bin) const override { return result_->getFormatValues(bin); }
    std::uint32_t getFormatValue(std::uint32_t component, const IVyreAttributeBin* bin) const override {
        return result_->getFormatValue(component, bin);
    }
    const VyreEnumMapStatic* getFormatComponentEnumMap() const override { return result_->getFormatComponentEnumMap(); }
#define VYRE_MAP_OF_RESULT(name)               \
    const VyreEnumMap* name() const override { \
        return result_->name();                \
    }
    VYRE_MAP_OF_RESULT(getAttributeEnumMap)
    VYRE_MAP_OF_RESULT(getUnitEnumMap)
    VYRE_MAP_OF_RESULT(getRoundingEnumMap)
    VYRE_MAP_OF_RESULT(getFormatEnumMap2449)
    VYRE_MAP_OF_RESULT(getUnitFormatEnumMap)
    VYRE_MAP_OF_RESULT(getAngleFormatEnumMap)
    VYRE_MAP_OF_RESULT(getFormatEnumMap2593)
    VYRE_MAP_OF_RESULT(getFormatEnumMap2609)
    VYRE_MAP_OF_RESULT(getFormatEnumMap2785)
    VYRE_MAP_OF_RESULT(getFormatEnumMap2657)
    VYRE_MAP_OF_RESULT(getBaseCharEnumMap)
    VYRE_MAP_OF_RESULT(getFormatEnumMap2673)
    VYRE_MAP_OF_RESULT(getFormatEnumMap2705)
    VYRE_MAP_OF_RESULT(getFormatEnumMap2707)
    VYRE_MAP_OF_RESULT(getMinDisplayWidthEnumMap)
#undef VYRE_MAP_OF_RESULT

private:
    template <class FormatNumber>
    CString format(const VyreAttribute& value, OxDbObjectId settings, FormatNumber&& formatNumber) const;

    SharedTypeInfo result_;  // never null
};

// The type info of attributes that contain the definition of an expression: the text that a user has typed. The text
// may only use the attributes in the list that `setAttributeIdList` sets.
class VyreAttributeTypeInfoExpressionDefString final : public VyreAttributeTypeInfoString {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoExpressionDefString);

    VyreAttributeTypeInfoExpressionDefString()
        : VyreAttributeTypeInfoString(kAnyCharacter, {.editor = kDialogEditor, .callback = kEditExpressionDefinition}) {
    }
    // Compiles the text. If this fails, returns false, but still stores the text in `value`, so that the user can
    // correct it.
    bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId, CString* message) const override;
    bool validateValue(const VyreAttribute& value, OxDbObjectId, CString*, char16_t) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const override;

    void setAttributeIdList(const KivULongList& ids) { permittedIds_ = ids; }
    void getAttributeIdList(KivULongList& ids) const { ids = permittedIds_; }

private:
    KivULongList permittedIds_;
};
