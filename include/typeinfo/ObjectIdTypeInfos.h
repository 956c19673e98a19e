#pragma once

#include "geometry/OxArray.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// References to objects of the drawing, shown by the names of these objects. Users choose an object in a dialog and
// can't type its name.
class VyreAttributeTypeInfoObjectId : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoObjectId);

    VyreAttributeTypeInfoObjectId() : VyreAttributeTypeInfoObjectId(kNoHostCallback) {}
    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    // Accepts all kinds of references, including references to objects in other drawings.
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const override {
        return formatValueForObject(value, OxDbObjectId());
    }
    // Returns the name of the object to which `value` refers, or the object's id if it has no name. Returns an empty
    // string if the object is erased.
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;

    // Whether the attribute refers to the owner of its object. Only the property palette uses this.
    virtual bool isOwnerReference() const { return isOwnerReference_; }
    virtual void setOwnerReference(const bool& isOwner) { isOwnerReference_ = isOwner; }
    // A code for the text that is shown if the attribute refers to no object: 1 "<none>", 2 "<default>", 3 "<not set>",
    // 4 "<by layer>". For any other code, nothing is shown.
    virtual void setNullIdTextCode(std::uint32_t code) { nullIdTextCode_ = code; }
    virtual std::uint32_t getNullIdTextCode() const { return nullIdTextCode_; }
    // A number for the dialogs of other modules. This class stores the number, but doesn't use it. Derived classes
    // store such numbers too: `labelStyleWord` and `entityWord`.
    const std::uint32_t& idWord() const { return idWord_; }
    void setIdWord(const std::uint32_t& word) { idWord_ = word; }

protected:
    explicit VyreAttributeTypeInfoObjectId(VyreHostCallbackIndex dialog);
    CString nullIdText() const;
    static CString nameOfRecord(OxDbObjectId id);

private:
    std::uint32_t nullIdTextCode_ = 0, idWord_ = 0;
    bool isOwnerReference_ = false;
};

// References that only differ in the dialog in which users choose an object.
template <VyreHostCallbackIndex dialog>
class VyreObjectIdTypeInfo : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreObjectIdTypeInfo);

    VyreObjectIdTypeInfo() : VyreAttributeTypeInfoObjectId(dialog) {}
};
using VyreAttributeTypeInfoImportToSite = VyreObjectIdTypeInfo<kImportToSite>;
using VyreAttributeTypeInfoTableStyleId = VyreObjectIdTypeInfo<kChooseTableStyle>;
using VyreAttributeTypeInfoBandStyleId = VyreObjectIdTypeInfo<kChooseBandStyle>;
using VyreAttributeTypeInfoLabelSetStyleId = VyreObjectIdTypeInfo<kChooseLabelSetStyle>;

// A reference to a label style. After `resetEnumMapList(true)`, the type info can have several lists of styles (enum
// maps) from which users choose, instead of one.
class VyreAttributeTypeInfoLabelStyleId : public VyreObjectIdTypeInfo<kChooseLabelStyle> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLabelStyleId);

    void resetEnumMapList(const bool& usesList) override { setUsesEnumMapList(usesList); }
    const std::uint32_t& labelStyleWord() const { return labelStyleWord_; }
    void setLabelStyleWord(const std::uint32_t& word) { labelStyleWord_ = word; }

private:
    std::uint32_t labelStyleWord_ = 0;
};

// --- records of the drawing's tables ---

// References to table records, such as blocks and views. Attributes of all kinds are read as if they contained an
// object id.
template <VyreHostCallbackIndex dialog>
class VyreRecordIdTypeInfo : public VyreObjectIdTypeInfo<dialog> {
    VYRE_TYPE_INFO(VyreRecordIdTypeInfo);
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId) const override {
        return this->nameOfRecord(value.value<OxDbObjectId>());
    }
};
using VyreAttributeTypeInfoBlockId = VyreRecordIdTypeInfo<kChooseBlock>;
using VyreAttributeTypeInfoViewId = VyreRecordIdTypeInfo<kChooseView>;
using VyreAttributeTypeInfoUCSId = VyreRecordIdTypeInfo<kChooseUcs>;
using VyreAttributeTypeInfoViewportId = VyreRecordIdTypeInfo<kChooseViewport>;

class VyreAttributeTypeInfoTextStyleId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoTextStyleId);

    VyreAttributeTypeInfoTextStyleId();
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// References to layers and linetypes. `getObjectIdFromName` finds a layer or linetype by its name. `validateValue`
// accepts every value.
class VyreAttributeTypeInfoLayerId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLayerId);

    VyreAttributeTypeInfoLayerId() : VyreAttributeTypeInfoObjectId(kChooseLayer) {}
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return true; }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    OxDbObjectId getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const override;
};

class VyreAttributeTypeInfoLineTypeId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLineTypeId);

    VyreAttributeTypeInfoLineTypeId() : VyreAttributeTypeInfoObjectId(kChooseLineType) {}
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return true; }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
    // Searches the working drawing if `drawing` is null.
    OxDbObjectId getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const override;
};

// --- entries in the drawing's dictionaries ---

// A reference to a plot style. "ERROR" is shown if the drawing has no dictionary of plot styles.
class VyreAttributeTypeInfoPlotStyleId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPlotStyleId);

    VyreAttributeTypeInfoPlotStyleId() : VyreAttributeTypeInfoObjectId(kChoosePlotStyle) {}
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// A reference to a layout, shown as "Plan (paper)". If the layout doesn't exist any more, the name of the drawing's
// model layout is shown instead.
class VyreAttributeTypeInfoPageLayOutId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPageLayOutId);

    VyreAttributeTypeInfoPageLayOutId() : VyreAttributeTypeInfoObjectId(kChoosePageLayout) {}
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return true; }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// A reference to an entity that users choose from a list. Other modules store the list here. This class doesn't use it.
class VyreAttributeTypeInfoEntityId : public VyreObjectIdTypeInfo<kChooseEntity> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoEntityId);

    using List = OxArray<std::uint64_t>;
    const std::uint32_t& entityWord() const { return entityWord_; }
    void setEntityWord(const std::uint32_t& word) { entityWord_ = word; }
    const List& entityList() const { return entityList_; }
    void setEntityList(const List& list) { entityList_ = list; }
    void setEntityList(std::uint64_t entry) {
        entityList_ = List();
        entityList_.append(entry);
    }
    void appendEntityList(const List& list) { entityList_.append(list); }
    int appendEntity(std::uint64_t entry) { return entityList_.append(entry); }

protected:
    std::uint64_t ownMemory() const override { return entityList_.physicalLength() * sizeof(std::uint64_t); }

private:
    std::uint32_t entityWord_ = 0;
    List entityList_;
};

class VyreAttributeTypeInfoMaterialStyleId : public VyreAttributeTypeInfoEntityId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoMaterialStyleId);
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

class VyreAttributeTypeInfoDisplayRepresentationId : public VyreAttributeTypeInfoEntityId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoDisplayRepresentationId);
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// --- styles of the product ---
// Users choose a style from the type info's enum map (see settings/styles/StyleEnumMaps.h).

class VyreAttributeTypeInfoEntityStyleId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoEntityStyleId);

    VyreAttributeTypeInfoEntityStyleId() : VyreAttributeTypeInfoEntityStyleId(kChooseEntityStyle) {}
    OxDbObjectId getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const override;

protected:
    explicit VyreAttributeTypeInfoEntityStyleId(VyreHostCallbackIndex dialog) : VyreAttributeTypeInfoObjectId(dialog) {}
};

// These two classes only choose the dialog. They don't override `duplicate`, so their copies are objects of the class
// VyreAttributeTypeInfoEntityStyleId that open the same dialog.
class VyreAttributeTypeInfoGradingCriteriaSetId : public VyreAttributeTypeInfoEntityStyleId {
public:
    VyreAttributeTypeInfoGradingCriteriaSetId() : VyreAttributeTypeInfoEntityStyleId(kChooseGradingCriteriaSet) {}
};
class VyreAttributeTypeInfoGradingCriteriaId : public VyreAttributeTypeInfoEntityStyleId {
public:
    VyreAttributeTypeInfoGradingCriteriaId() : VyreAttributeTypeInfoEntityStyleId(kChooseGradingCriteria) {}
};

// A list of references to styles, shown as "Main road, Path". If `abbreviate` is set, only the first style is shown:
// "Main road, ...".
class VyreAttributeTypeInfoEntityStyleIdVector : public VyreAttributeTypeInfoEntityStyleId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoEntityStyleIdVector);

    VyreAttributeTypeInfoEntityStyleIdVector() = default;
    // Accepts the value if the list contains at least one style and all styles are valid.
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                        OxDbDatabase* drawing) const override {
        return formatValue(value, format, drawing, false);
    }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override {
        return formatValueForObject(value, object, false);
    }
    virtual CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format, OxDbDatabase* drawing,
                                bool abbreviate) const;
    virtual CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object, bool abbreviate) const;

protected:
    using VyreAttributeTypeInfoEntityStyleId::VyreAttributeTypeInfoEntityStyleId;
};

class VyreAttributeTypeInfoFeatureLineStylePriority : public VyreAttributeTypeInfoEntityStyleIdVector {
public:
    VyreAttributeTypeInfoFeatureLineStylePriority()
        : VyreAttributeTypeInfoEntityStyleIdVector(kOrderFeatureLineStyles) {}
};
