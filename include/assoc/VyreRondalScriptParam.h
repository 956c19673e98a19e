#pragma once

#include <optional>
#include <variant>
#include <vector>

#include "assoc/CopyableOptional.h"
#include "assoc/VyreRondalScriptParamEnumList.h"
#include "framework/KivReferences.h"
#include "geometry/OxGePoint3d.h"
#include "runtime/OxDbObjectId.h"

class IVyreAttributeBin;
class VyreAttribute;

// Links a script parameter to a parameter of another object. `objectId` identifies the object, and `attributeName` the
// parameter. The linked parameter then has the value of the other parameter.
struct VyreRondalScriptParamLink {
    OxDbObjectId objectId = {};
    // If `useProvider` is set, booleans, numbers and strings are read from this attribute bin and not from the object.
    // The three members for providers aren't filed.
    const IVyreAttributeBin* provider = nullptr;
    std::uint64_t providerData = 0;
    CString attributeName = {};
    bool isLinked = true;
    bool useProvider = false;

    template <class Fields>
    void fields(Fields& record, int version);
};

// A named value that a script passes to a part of a road: a width, a material, or the point where a curb begins.
//
// The kind of the value is decided when the parameter is created. Getters and setters for other kinds return false and
// change nothing. If the parameter is linked to a parameter of another object, the getters return the other parameter's
// value. If the link leads nowhere, they return the parameter's own value.
//
// Instead of text, the display name and the description may contain the id of a string in a resource module.
class VyreRondalScriptParam {
public:
    enum Kind : std::uint8_t { kNone, kBool, kInt, kDouble, kText, kObject, kPoint, kObjectList };
    // The kind of a parameter is the index of its type in this list. A point or a list may have no value.
    using Value = std::variant<std::monostate, bool, std::int32_t, double, CString, OxDbObjectId,
                               std::optional<OxGePoint3d>, std::optional<std::vector<KivObjectReference>>>;

    VyreRondalScriptParam() = default;
    explicit VyreRondalScriptParam(Kind kind) { setKind(kind); }
    explicit VyreRondalScriptParam(bool value) : VyreRondalScriptParam(Value(value)) {}
    explicit VyreRondalScriptParam(std::int32_t value) : VyreRondalScriptParam(Value(value)) {}
    explicit VyreRondalScriptParam(double value) : VyreRondalScriptParam(Value(value)) {}
    explicit VyreRondalScriptParam(const CString& value) : VyreRondalScriptParam(Value(value)) {}
    explicit VyreRondalScriptParam(const char16_t* value) : VyreRondalScriptParam(CString(value)) {}
    explicit VyreRondalScriptParam(OxDbObjectId value) : VyreRondalScriptParam(Value(value)) {}
    explicit VyreRondalScriptParam(const OxGePoint3d& value) : VyreRondalScriptParam(Value(std::optional(value))) {}
    explicit VyreRondalScriptParam(const std::vector<OxDbObjectId>& value);
    explicit VyreRondalScriptParam(const std::vector<KivObjectReference>& value)
        : VyreRondalScriptParam(Value(std::optional(value))) {}
    // Objects that are allocated one by one come from a memory pool.
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    // --- value ---
    // Setters return false if the parameter has another kind or is read-only.
    bool setValue(bool value) { return store(value); }
    bool setValue(std::int32_t value) { return store(value); }
    bool setValue(double value) { return store(value); }
    bool setValue(const CString& value) { return store(value); }
    bool setValue(const char16_t* value) { return store(CString(value)); }
    bool setValue(OxDbObjectId value) { return store(value); }
    bool setValue(const OxGePoint3d& value) { return store(std::optional(value)); }
    bool setValue(const std::vector<OxDbObjectId>& value);
    bool setValue(const std::vector<KivObjectReference>& value) { return store(std::optional(value)); }

    // Getters return false if the parameter has another kind, or if it is a point without a value. If links form a
    // cycle, the parameter's own value is returned.
    bool getValue(bool& value, bool ignoreLink = false) const;
    bool getValue(std::int32_t& value, bool ignoreLink = false) const;
    bool getValue(std::uint32_t& value, bool ignoreLink = false) const;
    bool getValue(double& value, bool ignoreLink = false) const;
    bool getValue(CString& value, bool ignoreLink = false) const;
    bool getValue(OxDbObjectId& value, bool ignoreLink = false) const;
    bool getValue(OxGePoint3d& value, bool ignoreLink = false) const;
    // The getters for lists ignore links. The first one appends to `value`.
    bool getValue(std::vector<OxDbObjectId>& value) const;
    bool getValue(std::vector<KivObjectReference>& value) const;

    // --- value as text ---
    // Returns the value in the units and formats of the object `context`. If `context` is null, the subassembly
    // settings of the working drawing are used. Only booleans and numbers can be converted; for other kinds, and if
    // there are no settings, the text is empty.
    CString& formatValue(CString& text, const OxDbObjectId& context) const;
    // Sets the value from typed text, even if the parameter is read-only. If the text isn't allowed, returns false and
    // explains the reason in `message`.
    bool setParamValueFromText(const CString& text, OxDbObjectId context, CString* message = nullptr);

    // --- flags ---
    Kind kind() const { return static_cast<Kind>(bits<0, 4>()); }
    bool isKind(Kind kind) const { return this->kind() == kind; }
    // If the kind changes, the value is reset.
    void setKind(Kind kind);
    // The parameter belongs to group 1 or 2, or to both groups if the value is 3.
    std::uint32_t group() const { return bits<4, 4>(); }
    void setGroup(std::uint32_t group) { setBits<4, 4>(group); }
    // From 0 to 4. Any other value is replaced by 0.
    std::uint32_t listMode() const { return bits<8, 4>(); }
    void setListMode(std::uint32_t mode) { setBits<8, 4>(mode > 4 ? 0 : mode); }
    // Restricts the numbers that users can type; see VyreRangeMode. It is only used if `rangeModeSet` is true.
    std::uint32_t rangeMode() const { return bits<12, 4>(); }
    void setRangeMode(std::uint32_t mode) {
        setBits<12, 4>(mode);
        setRangeModeSet(true);
    }
    bool rangeModeSet() const { return bits<30, 1>(); }
    void setRangeModeSet(bool set) { setBits<30, 1>(set); }
    // Used by other modules. True by default.
    bool invertedFlag() const { return !bits<29, 1>(); }
    void setInvertedFlag(bool flag) { setBits<29, 1>(!flag); }
    bool readOnly() const { return bits<31, 1>(); }
    void setReadOnly(bool readOnly) { setBits<31, 1>(readOnly); }

    // Selects how a boolean, a number or a string is shown. It is 0 for all other kinds: for these, the 16-bit setter
    // returns false.
    std::uint16_t displayType() const { return isPresented() ? static_cast<std::uint16_t>(displayType_) : 0; }
    bool setDisplayType(std::uint16_t type);
    bool setDisplayType(std::uint32_t type);
    // Used by other modules.
    std::uint16_t tag() const { return tag_; }
    void setTag(std::uint16_t tag) { tag_ = tag; }

    // --- strings ---
    const CString& displayName() const { return displayName_; }
    const CString& description() const { return description_; }
    const CString& extraText() const { return extraText_; }
    void setDisplayName(const CString& text);
    void setDescription(const CString& text);
    void setExtraText(const CString& text);
    // Returns the display name. If it begins with a number, that number is used as the id of a string in a loaded
    // resource module; if the module has this string, it is returned instead. `resourceModule` may be null.
    CString resolveResourceText(void* resourceModule) const;
    // Return the display name or the description. If it consists only of a number, that number is used as the id of a
    // string in the module file, and this string is returned instead.
    CString& getDisplayName(CString& text, const CString& moduleFile) const;
    CString& getDescription(CString& text, const CString& moduleFile) const;

    // --- link and choices ---
    bool hasLink() const { return static_cast<bool>(link_); }
    const VyreRondalScriptParamLink* link() const { return link_.get(); }
    bool getLink(OxDbObjectId& object, CString& attributeName, bool& isLinked) const;
    void setLink(const VyreRondalScriptParamLink& link);
    void releaseLink() { link_.reset(); }
    const VyreRondalScriptParamEnumList* enumList() const { return enumList_.get(); }
    VyreRondalScriptParamEnumList& makeEnumList() { return enumList_ ? *enumList_ : enumList_.emplace(); }
    void releaseEnumList() { enumList_.reset(); }

    // `version` is the class version of the object that contains the parameter.
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int version);
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer, int version) const;

    // Returns whether both parameters look the same to users. It doesn't matter where their links lead, if they have
    // the same value.
    bool operator==(const VyreRondalScriptParam& other) const;

private:
    friend class ScriptParamRecord;  // reads and writes the members

    explicit VyreRondalScriptParam(Value value) : value_(std::move(value)) {
        setBits<0, 4>(static_cast<std::uint32_t>(value_.index()));
    }

    template <class T>
    bool store(T value) {
        if (readOnly() || !std::holds_alternative<T>(value_)) return false;
        value_ = std::move(value);
        return true;
    }
    // Sets `attribute` to the linked value. Returns false if there is no link, or if the link leads nowhere.
    bool followLink(VyreAttribute& attribute) const;
    bool isPresented() const { return kind() >= kBool && kind() <= kText; }

    template <int first, int width>
    std::uint32_t bits() const {
        return flags_ >> first & ((1u << width) - 1);
    }
    template <int first, int width>
    void setBits(std::uint32_t value) {
        constexpr std::uint32_t mask = ((1u << width) - 1) << first;
        flags_ = (flags_ & ~mask) | (value << first & mask);
    }

    static constexpr std::uint32_t defaultFlags = 0x1010;  // group 1, range mode 1

    // The type of the value matches the kind in `flags_`. If this release doesn't know that kind, there is no value.
    Value value_;
    CopyableOptional<VyreRondalScriptParamLink> link_;
    CopyableOptional<VyreRondalScriptParamEnumList> enumList_;
    CString displayName_, description_, extraText_;
    std::uint32_t displayType_ = 0;
    std::uint32_t flags_ = defaultFlags;
    std::uint16_t tag_ = 0;
};
