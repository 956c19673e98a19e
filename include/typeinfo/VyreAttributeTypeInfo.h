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
class UnloadingModule;

// The editor that the property palette opens for a value.
enum VyreEditorKind : std::uint32_t {
    kNoEditor = 0,
    kTextEditor = 1,
    kListEditor = 2,
    kDialogEditor = 6,  // opens the dialog of the type info's host callback
    kUnitEditor = 7,
    kColorEditor = 8,
    kPointModeEditor = 9,
    kLineWeightEditor = 10,
    kHatchPatternEditor = 11,
    kPlainUnitEditor = 12
};

enum class VyreUnitConversion { Done, NothingToConvert, Failed };

// Is notified when a type info begins or stops being used by more than one value.
class VyreTypeInfoUseListener {
public:
    virtual void sharedChanged(const bool& shared) = 0;

protected:
    ~VyreTypeInfoUseListener() = default;
};

// The meaning of an attribute: how its values are shown, read from typed text, checked and converted, and how the
// property palette presents them. A `VyreAttribute` only knows its id and value. Everything else is in the type info of
// its id:
//
//     const VyreAttribute width = …;
//     const VyreAttributeTypeInfo* info = VyreAttribute::getTypeInfo(width.id(), drawing);
//     info->formatValueForObject(width, road.getDrawingSettings());  // "12.50m"
//
// If a function refuses a value or typed text, it returns false and sets `message`, which may be null, to the reason.
// No function throws an exception.
//
// Type infos in the registry have a reference count, so don't delete them. Don't reorder the virtual functions: other
// modules are compiled against this order.
//
// To add a class of type infos:
//
//     1. Choose the header with the most similar classes, such as QuantityTypeInfos.h, and derive the new class from
//        one of them. Classes usually differ only in the values that their constructors set:
//
//            class VyreAttributeTypeInfoTime : public VyreAttributeTypeInfoDouble {
//                VYRE_TYPE_INFO(VyreAttributeTypeInfoTime);  // defines `duplicate`
//
//                explicit VyreAttributeTypeInfoTime(std::uint32_t rangeMode = kWithinBounds)
//                    : VyreAttributeTypeInfoDouble(rangeMode) {
//                    setUp({.editor = kTextEditor,
//                           .settingsGroup = kTimeSettings,
//                           .unitSettingId = kTimeSettings | VyreFormatPart::Unit});
//                }
//
//     2. For a quantity with a unit, derive the class from VyreMeasuredTypeInfo. Add the quantity to `VyreMeasured`,
//        and a row at the same position to the table in MeasuredTypeInfo.cpp.
//     3. If users can choose other units or formats than in the base class, override the functions that list them:
//
//            const VyreEnumMap* getUnitEnumMap() const override { return cachedMap(kUnitList, {kMetre, kFoot}); }
//
//     4. Write a copy constructor only if copies must not have all the data of the original.
//     5. If the host must know the class by its name, add `VYRE_DECLARE_CLASS` to the class, and a line with the class,
//        its base class and the id of its display name to the source file. The host creates objects without arguments,
//        so all parameters of the constructor need default values.
//
//            VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoArea, VyreAttributeTypeInfoDouble, 21091)
//
//     6. To use the class in the tables of attributes and settings, add a short name to Src/typeinfo/TypeInfoNames.h.
class VyreAttributeTypeInfo : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfo);

    using ValueMap = std::map<std::uint32_t, CString>;
    static constexpr char16_t noTyping = 0xFFFF;

    // `unitSettingId` is the drawing's setting for the unit in which values are shown, or 0 if there is none.
    explicit VyreAttributeTypeInfo(std::uint32_t unitSettingId = 0) { copied_.unitSettingId = unitSettingId; }
    // The copy isn't registered and has no uses. It can be edited, and has no category name of its own.
    VyreAttributeTypeInfo(const VyreAttributeTypeInfo& other);
    VyreAttributeTypeInfo& operator=(const VyreAttributeTypeInfo&) = delete;
    ~VyreAttributeTypeInfo() override;

    virtual bool isReadOnly(std::uint32_t /*id*/, OxDbObjectId /*object*/) const { return copied_.readOnly; }
    virtual std::unique_ptr<VyreAttributeTypeInfo> duplicate() const = 0;

    // --- values ---
    // `object` is the node of the settings tree that determines the unit and the format. Don't pass an entity, because
    // it has no such settings.
    virtual bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const = 0;
    // `typed` is the character that the user has just typed, or `noTyping`.
    virtual bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                               char16_t typed) const = 0;
    virtual CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                OxDbDatabase* drawing) const = 0;
    virtual CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const = 0;
    // Returns the result of `formatValue` for use in multiline text, where braces, carets and backslashes have a
    // special meaning.
    virtual CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const;
    // Converts a value from the unit in which it is stored to the unit of the format.
    virtual VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                            OxDbDatabase* drawing) const;
    virtual VyreUnitConversion convertUnitsForObject(VyreAttribute& value, OxDbObjectId object) const;
    // If the values are object ids, returns the object with this name. Otherwise returns the null id.
    virtual OxDbObjectId getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const;

    // --- the values to choose from ---
    // A type info has at most one enum map. In list mode, it can have any number of them. It owns the maps.
    virtual const VyreEnumMap* getEnumMapAt(std::size_t index) const;
    virtual const VyreEnumMap* getEnumMap() const { return getEnumMapAt(0); }
    // If there is no enum map, `map` is left unchanged.
    virtual void cloneEnumMapAt(std::size_t index, std::unique_ptr<VyreEnumMap>& map) const;
    virtual void cloneEnumMap(std::unique_ptr<VyreEnumMap>& map) const;
    virtual bool usesEnumMapList() const { return copied_.usesEnumMapList; }
    // The base class always switches list mode off, whatever the argument is.
    virtual void resetEnumMapList(const bool&) { copied_.usesEnumMapList = false; }
    // Gets the number of values in each enum map, and returns how many maps there are.
    virtual int getEnumMapSizes(std::vector<std::uint32_t>& sizes, OxDbDatabase* drawing) const;
    // Replaces the enum map. Null removes it. In list mode, this adds a map instead.
    virtual void setEnumMap(std::unique_ptr<VyreEnumMap> map);
    // Returns the number that a name in the value's editor stands for, or -1 if this type info has no such names.
    virtual std::int32_t findNamedValue(const CString&) const { return -1; }
    // Strings for single values. If there are none, `getValueMap` returns null and `copyValueMap` returns false.
    virtual const ValueMap* getValueMap() const { return copied_.valueMap ? &*copied_.valueMap : nullptr; }
    virtual bool copyValueMap(ValueMap& map) const;
    virtual void setValueMap(const ValueMap& map) { copied_.valueMap = map; }

    // --- the format settings that users can choose when text shows the value in a special format ---
    // These functions return null if a setting doesn't apply. The number in a name is the first code in the list.
    virtual const VyreEnumMap* getAttributeEnumMap() const;  // units for the drawing's unit setting
    virtual const VyreEnumMapStatic* getFormatComponentEnumMap() const { return findCachedMap(kComponentList); }
    virtual const VyreEnumMap* getUnitEnumMap() const { return findCachedMap(kUnitList); }
    virtual const VyreEnumMap* getPrecisionEnumMap(std::uint32_t numberForm) const;
    virtual const VyreEnumMap* getRoundingEnumMap() const;
    virtual const VyreEnumMap* getFormatEnumMap2449() const;
    virtual const VyreEnumMap* getUnitFormatEnumMap() const { return findCachedMap(kNumberFormList); }
    virtual const VyreEnumMap* getAngleFormatEnumMap() const;
    virtual const VyreEnumMap* getFormatEnumMap2593() const;
    virtual const VyreEnumMap* getFormatEnumMap2609() const { return findCachedMap(kOutputList); }
    virtual const VyreEnumMap* getFormatEnumMap2785() const;
    virtual const VyreEnumMap* getFormatEnumMap2657() const;
    virtual const VyreEnumMap* getFormatEnumMap2801() const;
    virtual const VyreEnumMap* getFormatEnumMap2817() const;
    virtual const VyreEnumMap* getBaseCharEnumMap() const;
    virtual const VyreEnumMap* getFormatEnumMap2673() const;
    virtual const VyreEnumMap* getFormatEnumMap2705() const;
    virtual const VyreEnumMap* getFormatEnumMap2707() const;
    virtual const VyreEnumMap* getMinDisplayWidthEnumMap() const;

    // --- the format settings of an object, as codes ---
    // `getFormatValues` returns the codes of all components that the type info has, or none if `bin` is null. Classes
    // whose settings don't come from the object override `getFormatValue`.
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

    // --- the format settings of an object, by its id ---
    KivULongList getFormatSettings(OxDbObjectId object) const;
    std::uint32_t getFormatValueForObject(std::uint32_t component, OxDbObjectId object) const;
    // Returns all settings together, as they are needed to format a number.
    VyreFormatInfo getFormatInfo(OxDbObjectId object) const;

    // --- presentation ---
    // Strings are loaded from the resource modules by their ids, unless a string has been set.
    CString getDisplayName() const;
    CString getDescription() const;
    CString getCategoryName() const;
    void setDisplayName(const CString& text) { copied_.displayName = text; }
    void setDescription(const CString& text) { copied_.description = text; }
    void setCategoryName(const CString& text) { categoryName_ = text; }
    void setDisplayNameId(std::uint32_t id) { copied_.displayNameId = id; }
    void setDescriptionId(std::uint32_t id) { copied_.descriptionId = id; }
    // The string for the display name can come from a different module than the others.
    void setDisplayNameModule(const CString& module) { copied_.displayNameModule = module; }
    void setResourceModule(const CString& module) { copied_.resourceModule = module; }
    // The module for `getDefaultResourceInstance`, which returns null if the name is empty.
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
    // Filters that select attributes by category refuse hidden attributes.
    bool isHidden() const { return copied_.hidden; }
    void setHidden(bool hidden) { copied_.hidden = hidden; }
    bool isEditable() const { return editable_; }
    void setEditable(bool editable) { editable_ = editable; }
    // If this is false, class nodes only return the attribute's value for the key `VyreDbClassNode::classValueKey`.
    bool isUserAttribute() const { return copied_.userAttribute; }
    void setUserAttribute(bool userAttribute) { copied_.userAttribute = userAttribute; }
    // The node in the settings tree that defines the attribute, if a user has defined it.
    OxDbObjectId getDefinitionNodeId() const { return definitionNode_; }
    void setDefinitionNodeId(OxDbObjectId node) { definitionNode_ = node; }

    void setCallback(VyreHostCallback callback) { copied_.callback = callback; }
    // Returns false if there is no callback.
    bool invokeCallback(void* edit) const { return copied_.callback && copied_.callback(edit); }

    // --- data for other modules, and the placeholder that field codes show for a missing value ---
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

    // --- numbers that are shown as words ---
    // If this id is set, the enum map shows and reads the values of attributes with this id, whatever the class does
    // with other attributes. `getEnumValueId` returns true if the id is set and the map has values.
    bool getEnumValueId(std::uint32_t& id) const;
    void setEnumValueId(std::uint32_t id) { copied_.enumValueId = id; }
    // These functions return false if the enum map isn't used for the value. The class must then handle the value
    // itself.
    bool formatValueByEnumMap(CString& text, const VyreAttribute& value, OxDbObjectId object) const;
    bool formatValueByEnumMap(CString& text, const VyreAttribute& value, const VyreFormatInfo& format,
                              OxDbDatabase* drawing) const;
    bool parseValueByEnumMap(const CString& text, VyreAttribute& value) const;
    bool validateValueByEnumMap(const VyreAttribute& value, OxDbObjectId object, CString* message,
                                char16_t typed) const;

    // --- registration ---
    // Code that shares a registered type info must add a reference. When it releases the last reference, it must delete
    // the type info. `SharedTypeInfo` does both.
    void addReference() { ++references_; }
    [[nodiscard]] int releaseReference() { return --references_; }
    std::uint32_t getRegistrationNumber() const { return registrationNumber_; }
    void setRegistrationNumber(std::uint32_t number) { registrationNumber_ = number; }
    static std::uint32_t incrementRegistrationCounter() { return ++registrationCounter_; }
    static std::uint32_t getRegistrationCounter() { return registrationCounter_; }
    static void resetRegistrationCounter() { registrationCounter_ = 0; }
    // Removes the enum maps and the callback that belong to the module.
    void forget(const UnloadingModule& module);

    // --- number of values of a user-defined attribute, including those in class nodes and in erased objects ---
    int getUseCount() const { return useCount_; }
    int incrementUseCount() { return addToUseCount(1); }
    int decrementUseCount();
    int addToUseCount(int count);
    void addUseListener(VyreTypeInfoUseListener& listener);
    void removeUseListener(VyreTypeInfoUseListener& listener);

    // --- host callbacks: see HostCallbacks.h; the second table contains the hooks ---
    static const VyreHostCallbackTable& callbackTable();
    static void setCallbackTable(const VyreHostCallbackTable& table);
    static const VyreHostCallbackTable& secondCallbackTable();
    static void setSecondCallbackTable(const VyreHostCallbackTable& table);

    // Returns how much memory the type info has allocated, in bytes. `includeSelf` adds the size of the object itself.
    std::uint64_t getMemorySize(bool includeSelf) const;

protected:
    // The values that constructors pass to `setUp`. Members that aren't named get the defaults below, even if the base
    // class has set other values.
    struct Traits {
        VyreEditorKind editor = kNoEditor;
        std::uint32_t settingsGroup = 0;  // settings for the format of the values
        std::uint32_t unitSettingId = 0;
        VyreHostCallbackIndex callback = kNoHostCallback;
    };
    void setUp(const Traits& traits);
    static VyreHostCallback hostCallback(VyreHostCallbackIndex index);
    // For classes that can have a list of enum maps.
    void setUsesEnumMapList(bool usesList) { copied_.usesEnumMapList = usesList; }

    // The format settings for which a type info can offer a list of choices. `cachedMap` returns these choices as an
    // enum map, which is created at the first call and then kept. `codes` are the codes in FormatEnumerations.h or, for
    // `kUnitList`, unit codes (UnitTable.h).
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
    const VyreEnumMapStatic* cachedMap(FormatList list, std::initializer_list<std::uint32_t> codes) const;
    const VyreEnumMapStatic* findCachedMap(FormatList list) const { return formatMaps_[list].get(); }

    // Return the size of the object itself, and of the memory that only the derived class has allocated.
    virtual std::uint64_t objectSize() const { return sizeof *this; }
    virtual std::uint64_t ownMemory() const { return 0; }

private:
    // Everything that a copy takes over unchanged.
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

    // Returns whether the enum map is used for this value.
    bool isEnumValue(const VyreAttribute& value) const;
    // Returns an enum map of all codes from `first` to `last` that have a string.
    const VyreEnumMap* cachedMapOfRange(FormatList list, std::uint32_t first, std::uint32_t last) const;
    const VyreEnumMapStatic* createCachedMap(FormatList list, const KivULongList& codes) const;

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

// Use this in each class whose `duplicate` must return an object of the same class. Without it, `duplicate` returns an
// object of the base class.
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

// Defines a class that the host knows by its name, so that other modules can create its objects, check for the class,
// and list it.
#define VYRE_DEFINE_TYPE_INFO_CLASS(Class, Parent, nameId)                                       \
    VYRE_DEFINE_CLASS(Class, Parent, .creator = oxrxCreate<Class>, .module = vyreResourceModule, \
                      .displayNameId = nameId)
