#pragma once

#include "geometry/OxArray.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// References to objects of the drawing, shown by the objects' names. Users choose them in a dialog; none is typed.
class VyreAttributeTypeInfoObjectId : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoObjectId);

    VyreAttributeTypeInfoObjectId() : VyreAttributeTypeInfoObjectId(kNoHostCallback) {}
    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    // References of all kinds, also into other drawings.
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const override {
        return formatValueForObject(value, OxDbObjectId());
    }
    // An object without a name is shown by its id.
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;

    // Whether the palette shows the reference as one to the owner.
    virtual bool isOwnerReference() const { return isOwnerReference_; }
    virtual void setOwnerReference(const bool& isOwner) { isOwnerReference_ = isOwner; }
    // What stands for no object: 1 "<none>", 2 "<default>", 3 "<not set>", 4 "<by layer>", else nothing.
    virtual void setNullIdTextCode(std::uint32_t code) { nullIdTextCode_ = code; }
    virtual std::uint32_t getNullIdTextCode() const { return nullIdTextCode_; }
    // Of the dialog; only kept. So are the words of the classes below.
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

// Those that differ in their dialog alone.
template <VyreHostCallbackIndex dialog>
class VyreObjectIdTypeInfo : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreObjectIdTypeInfo);

    VyreObjectIdTypeInfo() : VyreAttributeTypeInfoObjectId(dialog) {}
};
using VyreAttributeTypeInfoImportToSite = VyreObjectIdTypeInfo<kImportToSite>;
using VyreAttributeTypeInfoTableStyleId = VyreObjectIdTypeInfo<kChooseTableStyle>;
using VyreAttributeTypeInfoBandStyleId = VyreObjectIdTypeInfo<kChooseBandStyle>;
using VyreAttributeTypeInfoLabelSetStyleId = VyreObjectIdTypeInfo<kChooseLabelSetStyle>;

// It can hold a list of enum maps.
class VyreAttributeTypeInfoLabelStyleId : public VyreObjectIdTypeInfo<kChooseLabelStyle> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLabelStyleId);

    void resetEnumMapList(const bool& usesList) override { setUsesEnumMapList(usesList); }
    const std::uint32_t& labelStyleWord() const { return labelStyleWord_; }
    void setLabelStyleWord(const std::uint32_t& word) { labelStyleWord_ = word; }

private:
    std::uint32_t labelStyleWord_ = 0;
};

// --- records of the drawing's tables ---

// The value is taken for an id, whatever its kind.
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

// Layers and linetypes are also found by their names, and any value is valid.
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
    // In the working drawing, when none is given.
    OxDbObjectId getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const override;
};

// --- entries of its dictionaries ---

// Those of the object's drawing, or of the working one; "ERROR" without one.
class VyreAttributeTypeInfoPlotStyleId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPlotStyleId);

    VyreAttributeTypeInfoPlotStyleId() : VyreAttributeTypeInfoObjectId(kChoosePlotStyle) {}
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// "Plan (paper)". A layout that is gone is shown as the model layout of the object's drawing.
class VyreAttributeTypeInfoPageLayOutId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPageLayOutId);

    VyreAttributeTypeInfoPageLayOutId() : VyreAttributeTypeInfoObjectId(kChoosePageLayout) {}
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return true; }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// The list says what can be chosen.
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
// `setEnumMap` says which ones users can choose from (settings/styles/StyleEnumMaps.h).

class VyreAttributeTypeInfoEntityStyleId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoEntityStyleId);

    VyreAttributeTypeInfoEntityStyleId() : VyreAttributeTypeInfoEntityStyleId(kChooseEntityStyle) {}
    OxDbObjectId getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const override;

protected:
    explicit VyreAttributeTypeInfoEntityStyleId(VyreHostCallbackIndex dialog) : VyreAttributeTypeInfoObjectId(dialog) {}
};

// Their duplicates are plain style ids with the same dialog.
class VyreAttributeTypeInfoGradingCriteriaSetId : public VyreAttributeTypeInfoEntityStyleId {
public:
    VyreAttributeTypeInfoGradingCriteriaSetId() : VyreAttributeTypeInfoEntityStyleId(kChooseGradingCriteriaSet) {}
};
class VyreAttributeTypeInfoGradingCriteriaId : public VyreAttributeTypeInfoEntityStyleId {
public:
    VyreAttributeTypeInfoGradingCriteriaId() : VyreAttributeTypeInfoEntityStyleId(kChooseGradingCriteria) {}
};

// Several styles: "Main road, Path", or abbreviated "Main road, ...".
class VyreAttributeTypeInfoEntityStyleIdVector : public VyreAttributeTypeInfoEntityStyleId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoEntityStyleIdVector);

    VyreAttributeTypeInfoEntityStyleIdVector() = default;
    // There must be at least one, and each must be valid.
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
