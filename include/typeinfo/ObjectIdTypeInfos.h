#pragma once

#include "geometry/OxArray.h"
#include "typeinfo/VyreAttributeTypeInfo.h"

// References to objects of the drawing, shown by the names of the objects. Users choose an object in a dialog and can't
// type its name.
class VyreAttributeTypeInfoObjectId : public VyreAttributeTypeInfo {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoObjectId);

    VyreAttributeTypeInfoObjectId() : VyreAttributeTypeInfoObjectId(kNoHostCallback) {}
    bool parseValue(const CString&, VyreAttribute&, OxDbObjectId, CString*) const override { return false; }
    // Accepts references of all kinds, including those to objects in other drawings.
    bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                       char16_t typed) const override;
    CString formatValue(const VyreAttribute& value, const VyreFormatInfo&, OxDbDatabase*) const override {
        return formatValueForObject(value, OxDbObjectId());
    }
    // If an object has no name, its id is shown.
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;

    // Whether the property palette shows this as a reference to the object's owner.
    virtual bool isOwnerReference() const { return isOwnerReference_; }
    virtual void setOwnerReference(const bool& isOwner) { isOwnerReference_ = isOwner; }
    // What is shown for a null id: 1 "<none>", 2 "<default>", 3 "<not set>", 4 "<by layer>", any other code an empty
    // string.
    virtual void setNullIdTextCode(std::uint32_t code) { nullIdTextCode_ = code; }
    virtual std::uint32_t getNullIdTextCode() const { return nullIdTextCode_; }
    // A number that belongs to the dialog. The type info stores it for other modules, but doesn't use it. The same
    // applies to the "words" in the classes below.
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

// Type infos that only differ in their dialog.
template <VyreHostCallbackIndex dialog>
class VyreObjectIdTypeInfo : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreObjectIdTypeInfo);

    VyreObjectIdTypeInfo() : VyreAttributeTypeInfoObjectId(dialog) {}
};
using VyreAttributeTypeInfoImportToSite = VyreObjectIdTypeInfo<kImportToSite>;
using VyreAttributeTypeInfoTableStyleId = VyreObjectIdTypeInfo<kChooseTableStyle>;
using VyreAttributeTypeInfoBandStyleId = VyreObjectIdTypeInfo<kChooseBandStyle>;
using VyreAttributeTypeInfoLabelSetStyleId = VyreObjectIdTypeInfo<kChooseLabelSetStyle>;

// A label style. This type info can have several enum maps instead of one (`usesEnumMapList`).
class VyreAttributeTypeInfoLabelStyleId : public VyreObjectIdTypeInfo<kChooseLabelStyle> {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoLabelStyleId);

    void resetEnumMapList(const bool& usesList) override { setUsesEnumMapList(usesList); }
    const std::uint32_t& labelStyleWord() const { return labelStyleWord_; }
    void setLabelStyleWord(const std::uint32_t& word) { labelStyleWord_ = word; }

private:
    std::uint32_t labelStyleWord_ = 0;
};

// --- records of the drawing's tables ---

// Treats the value as an object id, whatever its kind is.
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

// Layers and linetypes can also be found by their names. Any value is valid.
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

// A plot style. "ERROR" is shown if the drawing has no dictionary of plot styles.
class VyreAttributeTypeInfoPlotStyleId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPlotStyleId);

    VyreAttributeTypeInfoPlotStyleId() : VyreAttributeTypeInfoObjectId(kChoosePlotStyle) {}
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// A layout, shown as "Plan (paper)". If the layout doesn't exist any more, the model layout of the object's drawing is
// shown.
class VyreAttributeTypeInfoPageLayOutId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoPageLayOutId);

    VyreAttributeTypeInfoPageLayOutId() : VyreAttributeTypeInfoObjectId(kChoosePageLayout) {}
    bool validateValue(const VyreAttribute&, OxDbObjectId, CString*, char16_t) const override { return true; }
    CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const override;
};

// An entity that users can choose from a list.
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
// The enum map determines which styles users can choose (settings/styles/StyleEnumMaps.h).

class VyreAttributeTypeInfoEntityStyleId : public VyreAttributeTypeInfoObjectId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoEntityStyleId);

    VyreAttributeTypeInfoEntityStyleId() : VyreAttributeTypeInfoEntityStyleId(kChooseEntityStyle) {}
    OxDbObjectId getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const override;

protected:
    explicit VyreAttributeTypeInfoEntityStyleId(VyreHostCallbackIndex dialog) : VyreAttributeTypeInfoObjectId(dialog) {}
};

// `duplicate` returns a VyreAttributeTypeInfoEntityStyleId with the same dialog, not an object of these classes.
class VyreAttributeTypeInfoGradingCriteriaSetId : public VyreAttributeTypeInfoEntityStyleId {
public:
    VyreAttributeTypeInfoGradingCriteriaSetId() : VyreAttributeTypeInfoEntityStyleId(kChooseGradingCriteriaSet) {}
};
class VyreAttributeTypeInfoGradingCriteriaId : public VyreAttributeTypeInfoEntityStyleId {
public:
    VyreAttributeTypeInfoGradingCriteriaId() : VyreAttributeTypeInfoEntityStyleId(kChooseGradingCriteria) {}
};

// A list of styles, shown as "Main road, Path" or, if abbreviated, as "Main road, ...".
class VyreAttributeTypeInfoEntityStyleIdVector : public VyreAttributeTypeInfoEntityStyleId {
    VYRE_TYPE_INFO(VyreAttributeTypeInfoEntityStyleIdVector);

    VyreAttributeTypeInfoEntityStyleIdVector() = default;
    // Accepts the value if there is at least one style and all of them are valid.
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
