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
    kDialogEditor = 6,  // a dialog, opened by the type info's host callback
    kUnitEditor = 7,
    kColorEditor = 8,
    kPointModeEditor = 9,
    kLineWeightEditor = 10,
    kHatchPatternEditor = 11,
    kPlainUnitEditor = 12
};

enum class VyreUnitConversion { Done, NothingToConvert, Failed };

// A listener for the number of values that use a type info. `shared` is true if this number has risen above 1, and
// false if it has fallen to 1 or 0.
class VyreTypeInfoUseListener {
public:
    virtual void sharedChanged(const bool& shared) = 0;

protected:
    ~VyreTypeInfoUseListener() = default;
};

// The meaning of an attribute: how its values are shown, read from typed text, checked and converted, and how the
// property palette presents them. A `VyreAttribute` only knows its id and value. Everything else is in the type info
// for this id:
//
//     const VyreAttribute width = …;
//     const VyreAttributeTypeInfo* info = VyreAttribute::getTypeInfo(width.id(), drawing);
//     info->formatValueForObject(width, road.getDrawingSettings());  // "12.50m"
//
// If a function refuses a value or typed text, it returns false and sets `message` to the reason. `message` may be
// null. No function throws an exception.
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
//            };
//
//     2. For a quantity with a unit, derive the class from VyreMeasuredTypeInfo. Add the quantity to `VyreMeasured`,
//        and a row at the same position to the table in MeasuredTypeInfo.cpp.
//     3. If users can choose other units or formats than in the base class, override the functions that list them:
//
//            const VyreEnumMap* getUnitEnumMap() const override { return cachedMap(kUnitList, {kMetre, kFoot}); }
//
//     4. Write a copy constructor only if copies must not have all the data of the original.
//     5. If the host must know the class by its name, add `VYRE_DECLARE_CLASS` to the class. Add the line below to the
//        source file, with the class, its base class and the id of its display name. The host creates objects without
//        arguments, so all parameters of the constructor need default values.
//
//            VYRE_DEFINE_TYPE_INFO_CLASS(VyreAttributeTypeInfoArea, VyreAttributeTypeInfoDouble, 21091)
//
//     6. To use the class in the tables of attributes and settings, add a short name to Src/typeinfo/TypeInfoNames.h.
class VyreAttributeTypeInfo : public OxRxObject {
    VYRE_DECLARE_CLASS(VyreAttributeTypeInfo);

    using ValueMap = std::map<std::uint32_t, CString>;
    static constexpr char16_t noTyping = 0xFFFF;

    // `unitSettingId` is the id of the drawing's setting for the unit in which values are shown, or 0 if there is none.
    explicit VyreAttributeTypeInfo(std::uint32_t unitSettingId = 0) { copied_.unitSettingId = unitSettingId; }
    // The copy isn't registered, and no value uses it yet. It is editable and has no category name, whatever the
    // original has.
    VyreAttributeTypeInfo(const VyreAttributeTypeInfo& other);
    VyreAttributeTypeInfo& operator=(const VyreAttributeTypeInfo&) = delete;
    ~VyreAttributeTypeInfo() override;

    virtual bool isReadOnly(std::uint32_t /*id*/, OxDbObjectId /*object*/) const { return copied_.readOnly; }
    virtual std::unique_ptr<VyreAttributeTypeInfo> duplicate() const = 0;

    // --- values ---
    // `object` is a node of the settings tree. Its settings determine the unit and the format. Don't pass an entity,
    // because entities have no such settings.
    virtual bool parseValue(const CString& text, VyreAttribute& value, OxDbObjectId object, CString* message) const = 0;
    // Checks whether a value is allowed. `typed` is the character that the user has just typed, or `noTyping` if the
    // user isn't typing.
    virtual bool validateValue(const VyreAttribute& value, OxDbObjectId object, CString* message,
                               char16_t typed) const = 0;
    virtual CString formatValue(const VyreAttribute& value, const VyreFormatInfo& format,
                                OxDbDatabase* drawing) const = 0;
    virtual CString formatValueForObject(const VyreAttribute& value, OxDbObjectId object) const = 0;
    // Returns the text of `formatValue`, escaped for multiline text, where braces, carets and backslashes have a
    // special meaning.
    virtual CString formatValueText(const VyreAttribute& value, const VyreFormatInfo& format,
                                    OxDbDatabase* drawing) const;
    // Converts a value from the unit in which it is stored to the unit of the format.
    virtual VyreUnitConversion convertUnits(VyreAttribute& value, const VyreFormatInfo& format,
                                            OxDbDatabase* drawing) const;
    virtual VyreUnitConversion convertUnitsForObject(VyreAttribute& value, OxDbObjectId object) const;
    // Returns the id of the object with this name. If the attribute doesn't contain object ids, returns the null id.
    virtual OxDbObjectId getObjectIdFromName(const CString& name, OxDbDatabase* drawing) const;

    // --- the values to choose from ---
    // An enum map is a list of values from which users choose, with a name for each value. A type info owns one enum
    // map or none. In list mode, which some classes support, it can own several enum maps.
    virtual const VyreEnumMap* getEnumMapAt(std::size_t index) const;
    virtual const VyreEnumMap* getEnumMap() const { return getEnumMapAt(0); }
    // Sets `map` to a copy of an enum map. If the type info doesn't have this enum map, `map` is left unchanged.
    virtual void cloneEnumMapAt(std::size_t index, std::unique_ptr<VyreEnumMap>& map) const;
    virtual void cloneEnumMap(std::unique_ptr<VyreEnumMap>& map) const;
    virtual bool usesEnumMapList() const { return copied_.usesEnumMapList; }
    // Switches list mode on or off. The base class doesn't support list mode, so it always switches it off.
    virtual void resetEnumMapList(const bool&) { copied_.usesEnumMapList = false; }
    // Sets `sizes` to the number of values in each enum map, and returns the number of enum maps.
    virtual int getEnumMapSizes(std::vector<std::uint32_t>& sizes, OxDbDatabase* drawing) const;
    // Replaces the enum map, or removes it if `map` is null. In list mode, adds `map` to the other enum maps instead.
    virtual void setEnumMap(std::unique_ptr<VyreEnumMap> map);
    // Returns the number for a name that the user chooses, such as 1 for the colour "Red". Returns -1 if this class has
    // no such names.
    virtual std::int32_t findNamedValue(const CString&) const { return -1; }
    // A value map contains strings for certain values. The type info only stores it for other modules. If there is no
    // value map, `getValueMap` returns null and `copyValueMap` returns false.
    virtual const ValueMap* getValueMap() const { return copied_.valueMap ? &*copied_.valueMap : nullptr; }
    virtual bool copyValueMap(ValueMap& map) const;
    virtual void setValueMap(const ValueMap& map) { copied_.valueMap = map; }

    // --- the choices for each setting of a number format ---
    // Users can choose a format for each value that is shown in text. A function returns null if its setting doesn't
    // apply to this class. The number in a function's name is the first code in its list (FormatEnumerations.h).
    virtual const VyreEnumMap* getAttributeEnumMap() const;  // the units for the setting `getUnitSettingId`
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
    // A component is one setting of a format, such as the precision (VyreFormatComponent). `bin` contains the object's
    // settings, and may be null. `getFormatValues` returns the codes of all components. Classes that show all objects'
    // values in the same format override `getFormatValue`.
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
    // Returns all format settings of the object in the form that functions for formatting numbers need.
    VyreFormatInfo getFormatInfo(OxDbObjectId object) const;

    // --- presentation ---
    // Each string is loaded from a resource module by its id, unless a function such as `setDisplayName` has set the
    // string itself.
    CString getDisplayName() const;
    CString getDescription() const;
    CString getCategoryName() const;
    void setDisplayName(const CString& text) { copied_.displayName = text; }
    void setDescription(const CString& text) { copied_.description = text; }
    void setCategoryName(const CString& text) { categoryName_ = text; }
    void setDisplayNameId(std::uint32_t id) { copied_.displayNameId = id; }
    void setDescriptionId(std::uint32_t id) { copied_.descriptionId = id; }
    // The resource module that contains the display name. If it isn't set, the display name is loaded from the module
    // for the other strings, which `setResourceModule` sets.
    void setDisplayNameModule(const CString& module) { copied_.displayNameModule = module; }
    void setResourceModule(const CString& module) { copied_.resourceModule = module; }
    // Sets the module whose handle `getDefaultResourceInstance` returns. If the name is empty, that function returns
    // null.
    void setDefaultResourceModule(const CString& module) { copied_.instanceModule = module; }
    void* getDefaultResourceInstance() const;

    std::uint32_t getCategory() const { return copied_.category; }  // the id of an atom
    void setCategory(std::uint32_t category) { copied_.category = category; }
    std::uint32_t getSubCategory() const { return copied_.subCategory; }
    void setSubCategory(std::uint32_t category) { copied_.subCategory = category; }
    std::uint32_t getEditorKind() const { return copied_.editorKind; }
    void setEditorKind(std::uint32_t kind) { copied_.editorKind = kind; }
    std::uint32_t getUnitSettingId() const { return copied_.unitSettingId; }

    void setReadOnly(bool readOnly) { copied_.readOnly = readOnly; }
    // Filters that select attributes by category leave out hidden attributes.
    bool isHidden() const { return copied_.hidden; }
    void setHidden(bool hidden) { copied_.hidden = hidden; }
    bool isEditable() const { return editable_; }
    void setEditable(bool editable) { editable_ = editable; }
    // Used for attributes that users define: whether a class can have a value for the attribute, which applies to all
    // objects of the class without a value of their own. If this is false, `VyreDbClassNode::getAttribute` ignores a
    // stored value unless it is called with the key `classValueKey`.
    bool isUserAttribute() const { return copied_.userAttribute; }
    void setUserAttribute(bool userAttribute) { copied_.userAttribute = userAttribute; }
    // For a user-defined attribute, the node in the settings tree that contains its definition.
    OxDbObjectId getDefinitionNodeId() const { return definitionNode_; }
    void setDefinitionNodeId(OxDbObjectId node) { definitionNode_ = node; }

    void setCallback(VyreHostCallback callback) { copied_.callback = callback; }
    // Opens the dialog in which users edit the value. Returns false if there is no callback.
    bool invokeCallback(void* edit) const { return copied_.callback && copied_.callback(edit); }

    // --- data for other modules ---
    // The type info only stores these data. The placeholder is shown in text if an object has no value for the
    // attribute.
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
    // The enum value id is the id of an attribute whose values are shown and typed as words from the enum map. The
    // class handles all other attributes as usual. `getEnumValueId` returns false if no id is set or the enum map is
    // empty.
    bool getEnumValueId(std::uint32_t& id) const;
    void setEnumValueId(std::uint32_t id) { copied_.enumValueId = id; }
    // Format, read or check a value by the enum map. These functions return false if the enum map isn't used for the
    // value. The derived class must then handle the value itself.
    bool formatValueByEnumMap(CString& text, const VyreAttribute& value, OxDbObjectId object) const;
    bool formatValueByEnumMap(CString& text, const VyreAttribute& value, const VyreFormatInfo& format,
                              OxDbDatabase* drawing) const;
    bool parseValueByEnumMap(const CString& text, VyreAttribute& value) const;
    bool validateValueByEnumMap(const VyreAttribute& value, OxDbObjectId object, CString* message,
                                char16_t typed) const;

    // --- registration ---
    // Code that keeps a pointer to a registered type info must add a reference. When it releases the last reference, it
    // must delete the type info. `SharedTypeInfo` does both.
    void addReference() { ++references_; }
    [[nodiscard]] int releaseReference() { return --references_; }
    std::uint32_t getRegistrationNumber() const { return registrationNumber_; }
    void setRegistrationNumber(std::uint32_t number) { registrationNumber_ = number; }
    static std::uint32_t incrementRegistrationCounter() { return ++registrationCounter_; }
    static std::uint32_t getRegistrationCounter() { return registrationCounter_; }
    static void resetRegistrationCounter() { registrationCounter_ = 0; }
    // Called when a module is unloaded. Removes the callback and the enum maps whose code is in this module.
    void forget(const UnloadingModule& module);

    // --- use count ---
    // The number of values that a user-defined attribute has. This includes the values in erased objects and in the
    // class nodes of the settings tree.
    int getUseCount() const { return useCount_; }
    int incrementUseCount() { return addToUseCount(1); }
    int decrementUseCount();
    int addToUseCount(int count);
    void addUseListener(VyreTypeInfoUseListener& listener);
    void removeUseListener(VyreTypeInfoUseListener& listener);

    // --- host callbacks (HostCallbacks.h) ---
    // The first table contains the callbacks that type infos store. The second table contains the hooks that these
    // callbacks call.
    static const VyreHostCallbackTable& callbackTable();
    static void setCallbackTable(const VyreHostCallbackTable& table);
    static const VyreHostCallbackTable& secondCallbackTable();
    static void setSecondCallbackTable(const VyreHostCallbackTable& table);

    // Returns how much memory the type info has allocated, in bytes. `includeSelf` adds the size of the object itself.
    std::uint64_t getMemorySize(bool includeSelf) const;

protected:
    // The properties that a constructor sets by `setUp`. Properties that the constructor doesn't name get the default
    // values below, even if the base class has set other values.
    struct Traits {
        VyreEditorKind editor = kNoEditor;
        std::uint32_t settingsGroup = 0;  // the group of settings that contains the format
        std::uint32_t unitSettingId = 0;
        VyreHostCallbackIndex callback = kNoHostCallback;
    };
    void setUp(const Traits& traits);
    static VyreHostCallback hostCallback(VyreHostCallbackIndex index);
    // Switches list mode on or off. In list mode, a type info can have several enum maps.
    void setUsesEnumMapList(bool usesList) { copied_.usesEnumMapList = usesList; }

    // The settings of a number format, such as the precision. `cachedMap` returns the choices for a setting as an enum
    // map. The first call creates this enum map from `codes`, and later calls return the same one. `codes` are the
    // codes in FormatEnumerations.h or, for `kUnitList`, unit codes (UnitTable.h).
    enum FormatList {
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
    const VyreEnumMapStatic* cachedMap(FormatList list, std::initializer_list<std::uint32_t> codes) const {
        return formatMaps_[list] ? formatMaps_[list] : sharedMap(list, codes);
    }
    const VyreEnumMapStatic* findCachedMap(FormatList list) const { return formatMaps_[list]; }

    // The parts of `getMemorySize` that depend on the derived class: the size of the object itself, and the memory that
    // the members of the derived class have allocated.
    virtual std::uint64_t objectSize() const { return sizeof *this; }
    virtual std::uint64_t ownMemory() const { return 0; }

private:
    // The members that the copy constructor copies unchanged.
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

    // Returns whether the value is shown as a word from the enum map.
    bool isEnumValue(const VyreAttribute& value) const;
    // Returns an enum map of the codes from `first` to `last`. Codes without a string are left out.
    const VyreEnumMap* cachedMapOfRange(FormatList list, std::uint32_t first, std::uint32_t last) const;
    const VyreEnumMapStatic* sharedMap(FormatList list, std::vector<std::uint32_t> codes) const;

    Copied copied_;
    CString categoryName_;
    std::unique_ptr<VyreEnumMap> enumMap_;
    std::vector<std::unique_ptr<VyreEnumMap>> enumMapList_;
    mutable const VyreEnumMapStatic* formatMaps_[kFormatListCount] = {};
    mutable std::unique_ptr<VyreEnumMap> settingUnitMap_;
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

// Use this macro in each class whose copies must belong to the same class. Without it, `duplicate` returns an object of
// the base class.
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

// Registers a class with the host by its name. Other modules can then find the class, create its objects, and check
// whether an object belongs to it.
#define VYRE_DEFINE_TYPE_INFO_CLASS(Class, Parent, nameId)                                       \
    VYRE_DEFINE_CLASS(Class, Parent, .creator = oxrxCreate<Class>, .module = vyreResourceModule, \
                      .displayNameId = nameId)
