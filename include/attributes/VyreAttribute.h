#pragma once

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <type_traits>
#include <utility>
#include <vector>

#include "geometry/OxArray.h"
#include "runtime/ErrorStatus.h"

class CString;
class KivULongList;
class OxDbDatabase;
class OxDbDwgFiler;
class OxDbObjectId;
class OxGePoint3d;
class OxGeVector3d;
class VyreAtom;
class VyreAttributeTypeInfo;
class VyreFormatInfo;
struct GUID;
struct VARIANT;

// The kinds of values. Each entry contains the number of the kind, its name, and the type of the attribute's content.
// If this type is `T*`, the attribute owns an object of type T, which exists from the start; only expressions may be
// null. A VOIDPOINTER is never owned.
// clang-format off
#define VYRE_ATTRIBUTE_KINDS(entry)                                                                              \
    entry(0x01, INT, std::int32_t)                entry(0x02, DOUBLE, double)                                    \
    entry(0x03, BOOL, VyreAttribute::Truth)       entry(0x04, STRING, CString)                                   \
    entry(0x05, TRANSIENTID, OxDbObjectId)        entry(0x06, 2DPOINT, OxGePoint2d)                              \
    entry(0x07, 2DVECTOR, OxGeVector2d)           entry(0x08, 3DPOINT, OxGePoint3d)                              \
    entry(0x09, 3DVECTOR, OxGeVector3d)           entry(0x0A, ATOM, VyreAtom)                                    \
    entry(0x0B, ULONGLIST, KivULongList*)         entry(0x0C, DOUBLEARRAY, OxArray<double>)                      \
    entry(0x0D, ENUM, std::int32_t)               entry(0x0E, COLOR, OxCmColor*)                                 \
    entry(0x0F, SOFTPOINTER, OxDbSoftPointerId)   entry(0x10, HARDPOINTER, OxDbHardPointerId)                    \
    entry(0x11, SOFTOWNER, OxDbSoftOwnershipId)   entry(0x12, HARDOWNER, OxDbHardOwnershipId)                    \
    entry(0x13, INT64, std::int64_t)              entry(0x14, DECIMAL, DECIMAL)                                  \
    entry(0x15, GUID, GUID)                       entry(0x16, FILETIME, FILETIME)                                \
    entry(0x17, CURRENCY, CY)                     entry(0x18, MTEXTWITHPROPERTIES, CString)                      \
    entry(0x19, ATTRIBUTEVECTOR, std::vector<VyreAttribute>*)                                                    \
    entry(0x1A, SOFTPOINTERXREF, KivCrossReference) entry(0x1B, HARDPOINTERXREF, KivCrossReference)              \
    entry(0x1C, SOFTOWNERXREF, KivCrossReference)   entry(0x1D, HARDOWNERXREF, KivCrossReference)                \
    entry(0x20, EXPRESSION, VyreAttribute::Expr*) entry(0x21, ULONGPTRLIST, KivULongPtrList*)                    \
    entry(0x22, VOIDPOINTER, void*)               entry(0x23, POINT3DLIST, std::vector<OxGePoint3d>*)            \
    entry(0x24, EXPRESSIONDEF, VyreAttribute::Expr*)
// clang-format on
#define VYRE_ATTRIBUTE_KIND(code, name, type) , k##name = code##u << 24

// An attribute of an object: a 32-bit id and a value.
//
// The id says which attribute it is. Bits 24 to 30 of the id are the kind of value: they say how the 24 bytes of
// content are interpreted. So a value always has a kind, and an attribute that gets another id also gets another value.
// A kind alone, such as 0x02000000, is a valid id too and stands for any double.
//
//     VyreAttribute width(0x02001234);     // a double, 0.0
//     width.setValue<double>(2.5);
//     width.value<double>();               // 2.5
//
// `value` and `setValue` must be called with the type from the table above. This isn't checked. For strings and arrays
// of doubles, there are separate functions.
class VyreAttribute {
public:
    enum Kind : std::uint32_t { kNONE = 0 VYRE_ATTRIBUTE_KINDS(VYRE_ATTRIBUTE_KIND), kNULLVALUE = 0x40000000 };
    // 0 is false, any other number is true.
    enum Truth : std::int32_t { kFalse = 0, kTrue = 1 };
    class Expr;  // defined in AttributeExpr.h

    static constexpr std::uint32_t kKindMask = 0x7F000000;
    // Marks an id that was made at run time, for an attribute that a user has defined. The attribute may have another
    // id in another process. Its name begins with the 32 digits of a GUID, which users never see.
    static constexpr std::uint32_t kUserDefined = 0x80000000;
    static constexpr std::uint32_t kGuidInName = 0x00200000;  // marks a built-in id whose name begins with a GUID
    static constexpr Kind kindOf(std::uint32_t id) { return static_cast<Kind>(id & kKindMask); }
    static constexpr bool isUserDefined(std::uint32_t id) { return id & kUserDefined; }
    static constexpr bool isText(std::uint32_t id) { return isOneOf<kSTRING, kMTEXTWITHPROPERTIES>(id); }
    static constexpr bool isObjectId(std::uint32_t id) {
        return isOneOf<kTRANSIENTID, kSOFTPOINTER, kHARDPOINTER, kSOFTOWNER, kHARDOWNER>(id);
    }
    static constexpr bool isCrossReference(std::uint32_t id) {
        return isOneOf<kSOFTPOINTERXREF, kHARDPOINTERXREF, kSOFTOWNERXREF, kHARDOWNERXREF>(id);
    }
    static constexpr bool isInt(std::uint32_t id) { return isOneOf<kINT, kATOM, kBOOL, kENUM>(id); }
    // Returns whether the content begins with a 32-bit number. For object ids, this is their lower half.
    static constexpr bool startsWithInt(std::uint32_t id) { return isInt(id) || isObjectId(id); }

    VyreAttribute() = default;
    // Creates an attribute with the default value of its kind.
    explicit VyreAttribute(std::uint32_t id) {
        if (startsWithObject(id)) makeObject(id);
        id_ = id;
    }
    VyreAttribute(const VyreAttribute& other) { copy(other); }
    VyreAttribute(VyreAttribute&& other) noexcept { take(other); }
    VyreAttribute& operator=(const VyreAttribute& other) {
        if (ownsContent(id_) || ownsContent(other.id_))
            assignOwned(other);
        else if (this != &other)
            std::memcpy(static_cast<void*>(this), &other, sizeof *this);
        return *this;
    }
    VyreAttribute& operator=(VyreAttribute&& other) noexcept {
        swap(other);
        return *this;
    }
    ~VyreAttribute() {
        if (ownsContent(id_)) release();
    }
    void swap(VyreAttribute& other) noexcept {
        std::swap(content_, other.content_);
        std::swap(id_, other.id_);
    }
    // Attributes that are allocated one at a time come from a pool.
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    std::uint32_t id() const { return id_; }
    Kind kind() const { return kindOf(id_); }
    bool isText() const { return isText(id_); }
    bool isObjectId() const { return isObjectId(id_); }
    bool isCrossReference() const { return isCrossReference(id_); }
    // Changes the id and resets the value to the default of the new kind. Use this to prepare an attribute that a bin
    // then fills in.
    void changeAttrIdTo(std::uint32_t id) {
        if (ownsContent(id_)) release();
        id_ = 0;
        std::memset(content_, 0, sizeof content_);
        if (startsWithObject(id)) makeObject(id);
        id_ = id;
    }

    // Attributes with different ids are neither equal nor ordered. Expressions are never equal, not even to themselves.
    bool operator==(const VyreAttribute& other) const;
    // If two attributes with the same id have different values, one of them is always less, except for expressions.
    // Lists and arrays of numbers are first compared by their number of elements, geometric vectors by their length,
    // and colours by their index.
    bool operator<(const VyreAttribute& other) const;

    // --- the value ---
    template <class T>
    T value() const {
        static_assert(isPlain<T>);
        std::array<std::byte, sizeof(T)> bytes;
        std::memcpy(&bytes, content_, sizeof bytes);
        return std::bit_cast<T>(bytes);
    }
    template <class T>
    void setValue(const std::type_identity_t<T>& value) {
        static_assert(isPlain<T>);
        std::memcpy(content_, &value, sizeof value);
    }
    // The getters fail with `eNotApplicable` if the attribute is of another kind, the setters with `eInvalidArgument`.
    // `getString` also returns the name of an atom.
    Quarn::ErrorStatus getString(CString& text) const;
    Quarn::ErrorStatus getAtom(VyreAtom& atom) const;
    Quarn::ErrorStatus setString(const CString& text);
    Quarn::ErrorStatus setPoint3d(const OxGePoint3d& point);
    Quarn::ErrorStatus setVector3d(const OxGeVector3d& vector);
    Quarn::ErrorStatus getDoubleArray(OxArray<double>& array) const;
    Quarn::ErrorStatus setDoubleArray(const OxArray<double>& array);
    // Returns the value of a double or the last result of an expression, or -1e20 if there is none.
    double getNumber() const;
    // Returns a pointer to the number that `getNumber` returns. If the attribute is a double, its value can be changed
    // through this pointer. The number is only aligned to 4 bytes, like the whole content of an attribute.
    using ContentDouble = double __attribute__((aligned(4), may_alias));
    ContentDouble* getDouble();
    // Gets the position and the size of the content within an attribute, in bytes.
    static void valueArea(std::uint32_t& offset, std::uint32_t& size) {
        offset = 0;
        size = sizeof content_;
    }

    // Returns the sum of the content's bytes. It is the same in each session, except for object ids.
    std::uint32_t checksum() const;

    // --- names, without the GUID at their start ---
    static const char16_t* getAttrNameText(std::uint32_t id, bool localized);
    const char16_t* getAttrNameText(bool localized) const { return getAttrNameText(id_, localized); }
    // Returns false if the attribute has no name.
    static bool getAttrName(std::uint32_t id, CString& name, bool localized);
    bool getAttrName(CString& name, bool localized) const { return getAttrName(id_, name, localized); }
    // Convert between a GUID and the 32 digits at the start of a name. They return false for a null GUID or if the name
    // has none. For the form that other programs use, see `guidToString` in Utils/ValueConversions.h.
    static bool guidToString(const GUID& guid, CString& text);
    static bool guidFromName(std::uint32_t id, GUID& guid);
    bool guidFromName(GUID& guid) const { return guidFromName(id_, guid); }

    // --- type infos ---
    // `getTypeInfo` returns the type info of the id or, if there is none, that of its kind. `lookupTypeInfo` returns
    // null in that case. The type infos of user-defined attributes belong to a drawing.
    static VyreAttributeTypeInfo* getTypeInfo(std::uint32_t id, OxDbDatabase* drawing);
    static VyreAttributeTypeInfo* lookupTypeInfo(std::uint32_t id, OxDbDatabase* drawing);
    // Removes the type info of a user-defined attribute from its drawing. Returns false if there was none.
    static bool unregisterTypeInfo(std::uint32_t id, OxDbDatabase* drawing);
    // Format the value as users see it, either in the given format or as a settings node specifies. If there is no type
    // info, `text` is left unchanged.
    CString& formatValue(CString& text, const VyreFormatInfo* format, OxDbDatabase* drawing) const;
    CString& formatValue(CString& text, const OxDbObjectId& settings) const;

    // --- conversion from other types of values; the new id is only a kind ---
    // Leaves the attribute unchanged if there is no kind for the variant's type. Always returns true.
    static bool fromVariant(const VARIANT& variant, VyreAttribute& attribute);
    static bool fromPropertyDataType(int type, VyreAttribute& attribute);

    // --- filing ---
    // Writes the id together with `flag`. If `writeValue` is false, the value isn't written, and the reader gets the
    // default value.
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version, bool flag = false, bool writeValue = true) const;
    // An id made at run time is identified by its name, so it may differ from the id in the file.
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version, bool& flag, bool& hasValue);
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version) {
        bool flag, hasValue;
        return dwgIn(filer, version, flag, hasValue);
    }

    // The ids of string attributes whose text may contain property-field codes.
    static KivULongList s_PropertyTextAttrList;
    static KivULongList* getPropertyTextAttrList() { return &s_PropertyTextAttrList; }

private:
    template <class T>
    static constexpr bool isPlain = std::is_trivially_copyable_v<T> && sizeof(T) <= 24;

    template <Kind... kinds>
    static constexpr bool isOneOf(std::uint32_t id) {
        constexpr std::uint64_t bits = (0 | ... | (std::uint64_t{1} << (kinds >> 24)));
        const std::uint32_t code = kindOf(id) >> 24;
        return code < 64 && bits >> code & 1;
    }
    // For all other kinds, each byte of the default content is 0.
    static constexpr bool startsWithObject(std::uint32_t id) {
        return isOneOf<kULONGLIST, kDOUBLEARRAY, kCOLOR, kATTRIBUTEVECTOR, kULONGPTRLIST, kPOINT3DLIST>(id);
    }
    // Attributes of all other kinds are copied as bytes and need no destructor.
    static constexpr bool ownsContent(std::uint32_t id) {
        return isOneOf<kSTRING, kMTEXTWITHPROPERTIES, kEXPRESSION, kEXPRESSIONDEF, kULONGLIST, kDOUBLEARRAY, kCOLOR,
                       kATTRIBUTEVECTOR, kULONGPTRLIST, kPOINT3DLIST>(id);
    }

    void take(VyreAttribute& other) noexcept {
        std::memcpy(static_cast<void*>(this), &other, sizeof *this);
        other.id_ = 0;
    }
    void copy(const VyreAttribute& other) {
        if (ownsContent(other.id_))
            copyOwned(other);
        else
            std::memcpy(static_cast<void*>(this), &other, sizeof *this);
    }
    void makeObject(std::uint32_t id);
    void copyOwned(const VyreAttribute& other);
    void assignOwned(const VyreAttribute& other);
    void release() noexcept;

    friend class AttributeContent;

    alignas(4) std::byte content_[24] = {};
    std::uint32_t id_ = 0;
};
#undef VYRE_ATTRIBUTE_KIND
static_assert(sizeof(VyreAttribute) == 28 && alignof(VyreAttribute) == 4);
