#pragma once

#include <optional>
#include <variant>
#include <vector>

#include "assoc/OwnCopy.h"
#include "assoc/VyreRondalScriptParamEnumList.h"
#include "framework/KivReferences.h"
#include "geometry/OxGePoint3d.h"
#include "runtime/OxDbObjectId.h"

class IVyreAttributeBin;
class VyreAttribute;

// Where a parameter takes its value from: a parameter of another object, found by its name.
struct VyreRondalScriptParamLink {
    OxDbObjectId objectId = {};
    // Answers in place of the object for numbers, truths and texts, if `useProvider` says so. Neither is filed.
    const IVyreAttributeBin* provider = nullptr;
    std::uint64_t providerData = 0;
    CString attributeName = {};
    bool isLinked = true;
    bool useProvider = false;

    template <class Fields>
    void fields(Fields& record, int version);
};

// A named value that a script gives to a part: a width, a material, the point where a curb begins.
//
// The kind says what the value is and is fixed by how the parameter was made. Setters and getters of another kind
// answer false and change nothing. A linked parameter shows the value of the other one, and its own where the link
// leads nowhere.
//
// Display name and description may be the number of a text in a resource module.
class VyreRondalScriptParam {
public:
    enum Kind : std::uint8_t { kNone, kBool, kInt, kDouble, kText, kObject, kPoint, kObjectList };
    // The place in the list is the kind. Points and lists may be missing.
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
    // Single ones on the heap come from a pool.
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    // --- the value ---
    // False for another kind and for read-only parameters.
    bool setValue(bool value) { return store(value); }
    bool setValue(std::int32_t value) { return store(value); }
    bool setValue(double value) { return store(value); }
    bool setValue(const CString& value) { return store(value); }
    bool setValue(const char16_t* value) { return store(CString(value)); }
    bool setValue(OxDbObjectId value) { return store(value); }
    bool setValue(const OxGePoint3d& value) { return store(std::optional(value)); }
    bool setValue(const std::vector<OxDbObjectId>& value);
    bool setValue(const std::vector<KivObjectReference>& value) { return store(std::optional(value)); }

    // False for another kind; a point may also be missing. Parameters whose links form a ring show their own values.
    bool getValue(bool& value, bool ignoreLink = false) const;
    bool getValue(std::int32_t& value, bool ignoreLink = false) const;
    bool getValue(std::uint32_t& value, bool ignoreLink = false) const;
    bool getValue(double& value, bool ignoreLink = false) const;
    bool getValue(CString& value, bool ignoreLink = false) const;
    bool getValue(OxDbObjectId& value, bool ignoreLink = false) const;
    bool getValue(OxGePoint3d& value, bool ignoreLink = false) const;
    // Links aren't followed. The first appends.
    bool getValue(std::vector<OxDbObjectId>& value) const;
    bool getValue(std::vector<KivObjectReference>& value) const;

    // --- the value as users see and type it ---
    // In the units and formats of the context; null stands for the settings of subassemblies in the working drawing.
    // Only truths and numbers have a text. Empty where there are no settings either.
    CString& formatValue(CString& text, const OxDbObjectId& context) const;
    // Read-only parameters take it too. False, and why in `message`, for a text that isn't allowed.
    bool setParamValueFromText(const CString& text, OxDbObjectId context, CString* message = nullptr);

    // --- bit fields ---
    Kind kind() const { return static_cast<Kind>(bits<0, 4>()); }
    bool isKind(Kind kind) const { return this->kind() == kind; }
    // Another kind begins with an empty value.
    void setKind(Kind kind);
    // 1 and 2 are two groups, 3 is both.
    std::uint32_t group() const { return bits<4, 4>(); }
    void setGroup(std::uint32_t group) { setBits<4, 4>(group); }
    // 0 to 4, else 0.
    std::uint32_t listMode() const { return bits<8, 4>(); }
    void setListMode(std::uint32_t mode) { setBits<8, 4>(mode > 4 ? 0 : mode); }
    // Which numbers may be typed, as type infos know it. It counts while `rangeModeSet`.
    std::uint32_t rangeMode() const { return bits<12, 4>(); }
    void setRangeMode(std::uint32_t mode) {
        setBits<12, 4>(mode);
        setRangeModeSet(true);
    }
    bool rangeModeSet() const { return bits<30, 1>(); }
    void setRangeModeSet(bool set) { setBits<30, 1>(set); }
    // For other modules. It is on unless somebody switches it off.
    bool invertedFlag() const { return !bits<29, 1>(); }
    void setInvertedFlag(bool flag) { setBits<29, 1>(!flag); }
    bool readOnly() const { return bits<31, 1>(); }
    void setReadOnly(bool readOnly) { setBits<31, 1>(readOnly); }

    // How a truth, a number or a text is presented; 0 for the others. The 16-bit setter refuses those.
    std::uint16_t displayType() const { return isPresented() ? static_cast<std::uint16_t>(displayType_) : 0; }
    bool setDisplayType(std::uint16_t type);
    bool setDisplayType(std::uint32_t type);
    // Kept for other modules.
    std::uint16_t tag() const { return tag_; }
    void setTag(std::uint16_t tag) { tag_ = tag; }

    // --- texts ---
    const CString& displayName() const { return displayName_; }
    const CString& description() const { return description_; }
    const CString& extraText() const { return extraText_; }
    void setDisplayName(const CString& text);
    void setDescription(const CString& text);
    void setExtraText(const CString& text);
    // The display name, looked up in a loaded module where it begins with a number; null for none.
    CString resolveResourceText(void* resourceModule) const;
    // Looked up in the texts beside a module's file where they are nothing but a number.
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

    // `version` is that of the object which holds the parameter.
    Quarn::ErrorStatus dwgInFields(OxDbDwgFiler* filer, int version);
    Quarn::ErrorStatus dwgOutFields(OxDbDwgFiler* filer, int version) const;

    // Whether users see the same: links count by the values that they bring, and where they lead doesn't matter.
    bool operator==(const VyreRondalScriptParam& other) const;

private:
    friend class ScriptParamRecord;  // files it

    explicit VyreRondalScriptParam(Value value) : value_(std::move(value)) {
        setBits<0, 4>(static_cast<std::uint32_t>(value_.index()));
    }

    template <class T>
    bool store(T value) {
        if (readOnly() || !std::holds_alternative<T>(value_)) return false;
        value_ = std::move(value);
        return true;
    }
    // What the link brings; false where it leads nowhere.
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

    Value value_;  // of the kind in the flags, which may be one that nobody knows: then there is none
    OwnCopy<VyreRondalScriptParamLink> link_;
    OwnCopy<VyreRondalScriptParamEnumList> enumList_;
    CString displayName_, description_, extraText_;
    std::uint32_t displayType_ = 0;
    std::uint32_t flags_ = defaultFlags;
    std::uint16_t tag_ = 0;
};
