#pragma once

#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "Utils/ModuleText.h"
#include "attributes/Categories.h"
#include "attributes/VyreAttribute.h"
#include "attributes/VyreEnumMap.h"
#include "frame/base/ClassRegistration.h"
#include "runtime/OxDbObjectId.h"
#include "settings/base/SettingIds.h"
#include "typeinfo/FormatEnumerations.h"
#include "typeinfo/HostCallbacks.h"
#include "units/VyreFormatInfo.h"

class IVyreAttributeBin;
class LeavingModule;

// The editor that the property palette opens for a value.
enum VyreEditorKind : std::uint32_t {
    kNoEditor = 0,
    kTextEditor = 1,
    kListEditor = 2,
    kDialogEditor = 6,  // the type info's host callback
    kUnitEditor = 7,
    kColorEditor = 8,
    kPointModeEditor = 9,
    kLineWeightEditor = 10,
    kHatchPatternEditor = 11,
    kPlainUnitEditor = 12
};

enum class VyreUnitConversion { Done, NothingToConvert, Failed };

// Hears when a type info starts or ends being used by several values.
class VyreTypeInfoUseListener {
public:
    virtual void sharedChanged(const bool& shared) = 0;

protected:
    ~VyreTypeInfoUseListener() = default;
};

// What an attribute id means: how its values are shown, read from what users type, checked and converted, and how the
// property palette presents them. VyreAttribute holds a value and knows only its kind; everything else is asked here.
//
//     const VyreAttribute width = …;
//     const VyreAttributeTypeInfo* info = VyreAttribute::getTypeInfo(width.id(), drawing);
//     info->formatValueForObject(width, road.getDrawingSettings());  // "12.50m"
//
// How to add a class. A number with a unit is a row in MeasuredTypeInfo.cpp. Any other belongs to a family, which has
// one header and one source file; its classes differ in a few values and seldom in an operation, so a class is mostly a
// constructor:
//
//     class VyreAttributeTypeInfoTime : public VyreAttributeTypeInfoDouble {
//         VYRE_TYPE_INFO(VyreAttributeTypeInfoTime);      // it can be duplicated
//         VYRE_DECLARE_CLASS(VyreAttributeTypeInfoTime);  // only for classes that the host knows by name
//
//         explicit VyreAttributeTypeInfoTime(std::uint32_t rangeMode = 1) : VyreAttributeTypeInfoDouble(rangeMode) {
//             setUp({.editor = kTextEditor,
//                    .settingsGroup = kTimeSettings,
//                    .unitSettingId = kTimeSettings | VyreFormatPart::Unit});
//         }
//
// and the source file ends with the table of those that the host knows: class, parent there, id of the display name.
// The host makes objects by the constructor without arguments, so give defaults.
//
//     VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoArea, VyreAttributeTypeInfoDouble, 21091)
//
// A copy is made by the copy constructor: write one only where a copy loses something. Lists of codes are kept maps:
//
//     const VyreEnumMap* getUnitEnumMap() const override { return keepMap(kUnitList, {kMetre, kFoot}); }
//
// A refused value or text answers false and says why in `message`, which may be null. Nothing is thrown.
//
// Objects that the registry keeps are counted; nobody else deletes them. The order of the operations is part of the
// interface.
class VyreAttributeTypeInfo : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfo);

    using ValueMap = std::map<std::uint32_t, CString>;
    static constexpr char16_t noTyping = 0xFFFF;

    // `unitSettingId`: the drawing's setting that says in which unit the values are shown; 0 for none.
    explicit VyreAttributeTypeInfo(std::uint32_t unitSettingId = 0) { copied_.unitSettingId = unitSettingId; }
    // The copy isn't registered and not in use. It can be edited, and its category text is empty.
    VyreAttributeTypeInfo(const VyreAttributeTypeInfo& other);
    VyreAttributeTypeInfo& operator=(const VyreAttributeTypeInfo&) = delete;
    ~VyreAttributeTypeInfo() override;

    virtual bool isReadOnly(std::uint32_t /*id*/, OxDbObjectId /*object*/) const { return copied_.readOnly; }
    virtual std::unique_ptr<VyreAttributeTypeInfo> duplicate() const = 0;

    // --- values ---
    // `object`: the node of the settings tree that says in which unit and format. An entity says nothing of it.
    virtual bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const = 0;
    // `typed`: the character that was just typed, or `noTyping`.
    virtual bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                               char16_t typed) const = 0;
    virtual CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                OxDbDatabase* drawing) const = 0;
    virtual CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const = 0;
    // `formatValue` for use in multiline text, where braces, carets and backslashes mean something.
    virtual CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const;
    // From the unit in which values are kept into that of the format.
    virtual VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                            OxDbDatabase* drawing) const;
    virtual VyreUnitConversion convertUnitsForObject(VyreAttribute& value, OxDbObjectId object) const;
    // Of values that are object ids; else the null id.
    virtual OxDbObjectId getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const;

    // --- the values to choose from ---
    // There is one map, or in list mode any number. The type info owns them.
    virtual const VyreEnumMap* getEnumMapAt(std::size_t index) const;
    virtual const VyreEnumMap* getEnumMap() const { return getEnumMapAt(0); }
    // `map` stays when there is none.
    virtual void cloneEnumMapAt(std::size_t index, std::unique_ptr<VyreEnumMap>& map) const;
    virtual void cloneEnumMap(std::unique_ptr<VyreEnumMap>& map) const;
    virtual bool usesEnumMapList() const { return copied_.usesEnumMapList; }
    // The base only leaves list mode, whatever is asked for.
    virtual void resetEnumMapList(const bool&) { copied_.usesEnumMapList = false; }
    // How many values each map has; answers how many maps there are.
    virtual int getEnumMapSizes(std::vector<std::uint32_t>& sizes, OxDbDatabase* drawing) const;
    // Replaces the map, also by none. In list mode it adds one.
    virtual void setEnumMap(std::unique_ptr<VyreEnumMap> map);
    // The place of a special value among the names that the editor offers; -1 for any other text.
    virtual std::int32_t findNamedValue(const CString&) const { return -1; }
    // Texts for single values; null, or false, without any.
    virtual const ValueMap* getValueMap() const { return copied_.valueMap ? &*copied_.valueMap : nullptr; }
    virtual bool copyValueMap(ValueMap& map) const;
    virtual void setValueMap(const ValueMap& map) { copied_.valueMap = map; }

    // --- the format settings to choose from, for texts that show a value in a format of their own ---
    // Null where a setting doesn't apply. The number in a name is the first code of the list.
    virtual const VyreEnumMap* getAttributeEnumMap() const;  // units of the drawing's unit setting
    virtual const VyreEnumMapStatic* getFormatComponentEnumMap() const { return keptMap(kComponentList); }
    virtual const VyreEnumMap* getUnitEnumMap() const { return keptMap(kUnitList); }
    virtual const VyreEnumMap* getPrecisionEnumMap(std::uint32_t numberForm) const;
    virtual const VyreEnumMap* getRoundingEnumMap() const;
    virtual const VyreEnumMap* getFormatEnumMap2449() const;
    virtual const VyreEnumMap* getUnitFormatEnumMap() const { return keptMap(kNumberFormList); }
    virtual const VyreEnumMap* getAngleFormatEnumMap() const;
    virtual const VyreEnumMap* getFormatEnumMap2593() const;
    virtual const VyreEnumMap* getFormatEnumMap2609() const { return keptMap(kOutputList); }
    virtual const VyreEnumMap* getFormatEnumMap2785() const;
    virtual const VyreEnumMap* getFormatEnumMap2657() const;
    virtual const VyreEnumMap* getFormatEnumMap2801() const;
    virtual const VyreEnumMap* getFormatEnumMap2817() const;
    virtual const VyreEnumMap* getBaseCharEnumMap() const;
    virtual const VyreEnumMap* getFormatEnumMap2673() const;
    virtual const VyreEnumMap* getFormatEnumMap2705() const;
    virtual const VyreEnumMap* getFormatEnumMap2707() const;
    virtual const VyreEnumMap* getMinDisplayWidthEnumMap() const;

    // --- the format settings that apply to an object, as codes ---
    // The codes of all components that the type info has. `bin` may be null: then there are none. Classes with settings
    // of their own say so in `getFormatValue`.
    virtual KivULongList getFormatValues(const IVyreAttributeBin* bin) const;
    virtual std::uint32_t getFormatValue(std::uint32_t component, const IVyreAttributeBin* bin) const;
    virtual std::uint32_t getSettingsGroupId() const { return copied_.settingsGroupId; }

    // --- the range of numeric values ---
    virtual bool setRangeFromAttributes(const VyreAttribute& /*minimum*/, const VyreAttribute& /*maximum*/,
                                        const bool* /*minimumInclusive*/, const bool* /*maximumInclusive*/) {
        return false;
    }
    virtual bool getRangeAsAttributes(VyreAttribute& /*minimum*/, VyreAttribute& /*maximum*/,
                                      bool* /*minimumInclusive*/, bool* /*maximumInclusive*/) const {
        return false;
    }

    // --- for an object ---
    KivULongList getFormatSettings(OxDbObjectId object) const;
    std::uint32_t getFormatValueForObject(std::uint32_t component, OxDbObjectId object) const;
    // All settings at once: what every number is shown with.
    VyreFormatInfo getFormatInfo(OxDbObjectId object) const;

    // --- presentation ---
    // Texts come from the resource modules by id, unless one was given.
    CString getDisplayName() const;
    CString getDescription() const;
    CString getCategoryName() const;
    void setDisplayName(const CString& text) { copied_.displayName = text; }
    void setDescription(const CString& text) { copied_.description = text; }
    void setCategoryName(const CString& text) { categoryName_ = text; }
    void setDisplayNameId(std::uint32_t id) { copied_.displayNameId = id; }
    void setDescriptionId(std::uint32_t id) { copied_.descriptionId = id; }
    // The name's text may come from a module of its own.
    void setDisplayNameModule(const CString& module) { copied_.displayNameModule = module; }
    void setResourceModule(const CString& module) { copied_.resourceModule = module; }
    // The module that `getDefaultResourceInstance` finds; null for none.
    void setDefaultResourceModule(const CString& module) { copied_.instanceModule = module; }
    void* getDefaultResourceInstance() const;

    std::uint32_t getCategory() const { return copied_.category; }  // an atom
    void setCategory(std::uint32_t category) { copied_.category = category; }
    std::uint32_t getSubCategory() const { return copied_.subCategory; }
    void setSubCategory(std::uint32_t category) { copied_.subCategory = category; }
    std::uint32_t getEditorKind() const { return copied_.editorKind; }
    void setEditorKind(std::uint32_t kind) { copied_.editorKind = kind; }
    std::uint32_t getUnitSettingId() const { return copied_.unitSettingId; }

    void setReadOnly(bool readOnly) { copied_.readOnly = readOnly; }
    // Hidden ones have no category where attributes are filtered by it.
    bool isHidden() const { return copied_.hidden; }
    void setHidden(bool hidden) { copied_.hidden = hidden; }
    bool isEditable() const { return editable_; }
    void setEditable(bool editable) { editable_ = editable; }
    // Without it, a class answers for the attribute only under its special table key.
    bool isUserAttribute() const { return copied_.userAttribute; }
    void setUserAttribute(bool userAttribute) { copied_.userAttribute = userAttribute; }
    // The settings node that defines a user's attribute.
    OxDbObjectId getDefinitionNodeId() const { return definitionNode_; }
    void setDefinitionNodeId(OxDbObjectId node) { definitionNode_ = node; }

    void setCallback(VyreHostCallback callback) { copied_.callback = callback; }
    // False without one.
    bool invokeCallback(void* edit) const { return copied_.callback && copied_.callback(edit); }

    // --- kept for other modules ---
    const CString& getPlaceholder() const { return copied_.placeholder; }
    void setPlaceholder(const CString& text) { copied_.placeholder = text; }
    std::uint32_t getMessageId() const { return copied_.messageId; }
    void setMessageId(std::uint32_t id) { copied_.messageId = id; }
    bool getExtraFlag() const { return extraFlag_; }
    void setExtraFlag(bool flag) { extraFlag_ = flag; }
    std::uint32_t getExtraWord() const { return copied_.extraWord; }
    void setExtraWord(std::uint32_t word) { copied_.extraWord = word; }
    std::uintptr_t getOwnerData() const { return copied_.ownerData; }
    void setOwnerData(std::uintptr_t data) { copied_.ownerData = data; }

    // --- numbers that have words ---
    // Values of this one id are shown and read by the enum map, whatever the class does with others. True when there is
    // such an id and the map has values.
    bool getEnumValueId(std::uint32_t& id) const;
    void setEnumValueId(std::uint32_t id) { copied_.enumValueId = id; }
    // False when the value isn't one of them, so that the class goes on by itself.
    bool formatValueByEnumMap(CString& text, const VyreAttribute& value, OxDbObjectId object) const;
    bool formatValueByEnumMap(CString& text, const VyreAttribute& value, const VyreFormatInfo& format,
                              OxDbDatabase* drawing) const;
    bool parseValueByEnumMap(const CString& text, VyreAttribute& value) const;
    bool validateValueByEnumMap(const VyreAttribute& value, OxDbObjectId object, CString* message,
                                char16_t typed) const;

    // --- life in the registry ---
    // Whoever else shares a registered type info counts as a holder too, and deletes it when none is left.
    void addReference() { ++references_; }
    [[nodiscard]] int releaseReference() { return --references_; }
    std::uint32_t getRegistrationNumber() const { return registrationNumber_; }
    void setRegistrationNumber(std::uint32_t number) { registrationNumber_ = number; }
    static std::uint32_t incrementRegistrationCounter() { return ++registrationCounter_; }
    static std::uint32_t getRegistrationCounter() { return registrationCounter_; }
    static void resetRegistrationCounter() { registrationCounter_ = 0; }
    // Lets go of the module's enum maps and callback.
    void forget(const LeavingModule& module);

    // --- how many values of a user-defined attribute there are, also of classes and of erased objects ---
    int getUseCount() const { return useCount_; }
    int incrementUseCount() { return addToUseCount(1); }
    int decrementUseCount();
    int addToUseCount(int count);
    void addUseListener(VyreTypeInfoUseListener& listener);
    void removeUseListener(VyreTypeInfoUseListener& listener);

    // --- host callbacks, see HostCallbacks.h ---
    static const VyreHostCallbackTable& callbackTable();
    static void setCallbackTable(const VyreHostCallbackTable& table);
    static const VyreHostCallbackTable& secondCallbackTable();
    static void setSecondCallbackTable(const VyreHostCallbackTable& table);

    // What it owns, for the product's report of its memory.
    std::uint64_t getMemorySize(bool includeSelf) const;

protected:
    // What constructors set. Fields that aren't named get the values here, whatever the base class had set.
    struct Traits {
        VyreEditorKind editor = kNoEditor;
        std::uint32_t settingsGroup = 0;  // where the settings of the values' format are
        std::uint32_t unitSettingId = 0;
        VyreHostCallbackIndex callback = kNoHostCallback;
    };
    void setUp(const Traits& traits);
    static VyreHostCallback hostCallback(VyreHostCallbackIndex index);
    // For classes that can have a list of enum maps.
    void setUsesEnumMapList(bool usesList) { copied_.usesEnumMapList = usesList; }

    // The maps of format settings: made at the first request, then kept. `keepMap` takes the codes to list; for units
    // these are unit codes, which it turns into those of settings.
    enum FormatList {
        kDrawingUnitList,
        kComponentList,
        kUnitList,
        kPrecisionList,
        kAnglePrecisionList,
        kRoundingList,
        kCaseList,
        kNumberFormList,
        kAngleFormatList,
        kSignList,
        kOutputList,
        kDirectionStyleList,
        kDecimalSymbolList,
        kGroupingSymbolList,
        kGroupingList,
        kStationSymbolList,
        kStationSymbolPositionList,
        kZeroFractionList,
        kLeadingZerosList,
        kMinimumWidthList,
        kFormatListCount
    };
    const VyreEnumMapStatic* keepMap(FormatList list, std::initializer_list<std::uint32_t> codes) const;
    const VyreEnumMapStatic* keptMap(FormatList list) const { return formatMaps_[list].get(); }

    // The object's own size, and what a class owns beside the base's members.
    virtual std::uint64_t objectSize() const { return sizeof *this; }
    virtual std::uint64_t ownMemory() const { return 0; }

private:
    // Everything that a copy takes over as it is.
    struct Copied {
        CString displayNameModule, resourceModule, instanceModule = vyreResourceModule, placeholder = u"???";
        CString displayName, description;
        std::optional<ValueMap> valueMap;
        std::uintptr_t ownerData = 0;
        VyreHostCallback callback = nullptr;
        std::uint32_t category = VyreCategory::General;
        std::uint32_t subCategory = 0, editorKind = kNoEditor;
        std::uint32_t displayNameId = 0, descriptionId = 0, messageId = 0;
        std::uint32_t unitSettingId = 0, settingsGroupId = 0, enumValueId = 0, extraWord = 0;
        bool usesEnumMapList = false, readOnly = false, hidden = false, userAttribute = true;
    };

    // Whether the enum map is responsible for it.
    bool isEnumValue(const VyreAttribute& value) const;
    // A map of all codes from `first` to `last` that have a text.
    const VyreEnumMap* keepAll(FormatList list, std::uint32_t first, std::uint32_t last) const;
    const VyreEnumMapStatic* keepMapOf(FormatList list, const KivULongList& codes) const;

    Copied copied_;
    CString categoryName_;
    std::unique_ptr<VyreEnumMap> enumMap_;
    std::vector<std::unique_ptr<VyreEnumMap>> enumMapList_;
    mutable std::unique_ptr<VyreEnumMapStatic> formatMaps_[kFormatListCount];
    std::vector<VyreTypeInfoUseListener*> useListeners_;
    OxDbObjectId definitionNode_;
    std::uint32_t registrationNumber_ = 0;
    int references_ = 0, useCount_ = 0;
    bool editable_ = true, extraFlag_ = false;

    static std::uint32_t registrationCounter_;
};

inline std::uint64_t memoryUsage(const VyreAttributeTypeInfo& info, bool includeSelf) {
    return info.getMemorySize(includeSelf);
}

// In every class that can be duplicated as itself. One without it gives duplicates of its base class.
#define VYRE_TYPE_INFO(Class)                                           \
protected:                                                              \
    std::uint64_t objectSize() const override {                         \
        return sizeof(Class);                                           \
    }                                                                   \
                                                                        \
public:                                                                 \
    std::unique_ptr<VyreAttributeTypeInfo> duplicate() const override { \
        return std::make_unique<Class>(*this);                          \
    }                                                                   \
    static_assert(true)

// A class that the host knows by name, so that other modules can make, test and list it.
#define VYRE_DEFINE_TYPE_INFO_CLASS(Class, Parent, nameId)                                       \
    VYRE_DEFINE_CLASS(Class, Parent, .creator = oxrxCreate<Class>, .module = vyreResourceModule, \
                      .displayNameId = nameId)
