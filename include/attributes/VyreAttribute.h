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

// The kinds of values: number, name, and what the content is. `T*` is an object that the attribute owns; it is there
// from the start, except for expressions, which may be null.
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

// One attribute of a product object: a 32-bit id and the value it has there.
//
// The id says which attribute it is and, in bits 24 to 30, how the 24 bytes of content are to be read. So a value is
// never without its kind, and giving an attribute another id gives it another value. A kind by itself (0x02000000) is
// an id too: any double.
//
//     VyreAttribute width(0x02001234);     // a double, 0.0
//     width.setValue<double>(2.5);
//     width.value<double>();           // 2.5
//
// `value` and `setValue` take the type that the table above names; nothing checks it against the kind. Texts and arrays
// of doubles have operations of their own.
class VyreAttribute {
public:
    enum Kind : std::uint32_t { kNONE = 0 VYRE_ATTRIBUTE_KINDS(VYRE_ATTRIBUTE_KIND), kNULLVALUE = 0x40000000 };
    // 0 is false and any other number true.
    enum Truth : std::int32_t { kFalse = 0, kTrue = 1 };
    class Expr;  // AttributeExpr.h

    static constexpr std::uint32_t kKindMask = 0x7F000000;
    // An id made at run time, whose number may differ from process to process. Users define such attributes; their
    // names begin with 32 digits of a GUID, which nobody is shown.
    static constexpr std::uint32_t kUserDefined = 0x80000000;
    static constexpr std::uint32_t kGuidInName = 0x00200000;  // the same for a built-in id
    static constexpr Kind kindOf(std::uint32_t id) { return static_cast<Kind>(id & kKindMask); }
    static constexpr bool isUserDefined(std::uint32_t id) { return id & kUserDefined; }
    static constexpr bool isText(std::uint32_t id) { return isOneOf<kSTRING, kMTEXTWITHPROPERTIES>(id); }
    static constexpr bool isObjectId(std::uint32_t id) {
        return isOneOf<kTRANSIENTID, kSOFTPOINTER, kHARDPOINTER, kSOFTOWNER, kHARDOWNER>(id);
    }
    static constexpr bool isCrossReference(std::uint32_t id) {
        return isOneOf<kSOFTPOINTERXREF, kHARDPOINTERXREF, kSOFTOWNERXREF, kHARDOWNERXREF>(id);
    }
    // Of 32 bits; for object ids it is their lower half.
    static constexpr bool startsWithInt(std::uint32_t id) {
        return isOneOf<kINT, kATOM, kBOOL, kENUM>(id) || isObjectId(id);
    }

    VyreAttribute() = default;
    // With the default value of the id's kind.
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
    // Single ones on the heap come from a pool.
    static void* operator new(std::size_t size);
    static void operator delete(void* block, std::size_t size) noexcept;

    std::uint32_t id() const { return id_; }
    Kind kind() const { return kindOf(id_); }
    bool isText() const { return isText(id_); }
    bool isObjectId() const { return isObjectId(id_); }
    bool isCrossReference() const { return isCrossReference(id_); }
    // Also replaces the value by the default of the new kind: the way to prepare an attribute for a bin to fill.
    void changeAttrIdTo(std::uint32_t id) {
        if (ownsContent(id_)) release();
        id_ = 0;
        std::memset(content_, 0, sizeof content_);
        if (startsWithObject(id)) makeObject(id);
        id_ = id;
    }

    // Attributes with different ids are neither equal nor ordered. Expressions equal nothing.
    bool operator==(const VyreAttribute& other) const;
    // Of two others that differ one is always less: lists, arrays and vectors go by their length first, colours by
    // their index.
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
    // Texts, and the name of a held atom. `eNotApplicable` for other kinds.
    Quarn::ErrorStatus getString(CString& text) const;
    Quarn::ErrorStatus getAtom(VyreAtom& atom) const;
    // `eInvalidArgument` for other kinds.
    Quarn::ErrorStatus setString(const CString& text);
    Quarn::ErrorStatus setPoint3d(const OxGePoint3d& point);
    Quarn::ErrorStatus setVector3d(const OxGeVector3d& vector);
    Quarn::ErrorStatus getDoubleArray(OxArray<double>& array) const;
    Quarn::ErrorStatus setDoubleArray(const OxArray<double>& array);
    // The value of a double, or what an expression last gave; -1e20 when it has none.
    double getNumber() const;
    // The same, to write to. It points into the attribute, whose content is aligned to 4 bytes.
    using ContentDouble = double __attribute__((aligned(4), may_alias));
    ContentDouble* getDouble();
    // Where the value lies in an attribute.
    static void valueArea(std::uint32_t& offset, std::uint32_t& size) {
        offset = 0;
        size = sizeof content_;
    }

    // A sum of the value's bytes that doesn't change from session to session, except for the ids of objects.
    std::uint32_t checksum() const;

    // --- names, without the GUID before them ---
    static const char16_t* getAttrNameText(std::uint32_t id, bool localized);
    const char16_t* getAttrNameText(bool localized) const { return getAttrNameText(id_, localized); }
    // False without a name.
    static bool getAttrName(std::uint32_t id, CString& name, bool localized);
    bool getAttrName(CString& name, bool localized) const { return getAttrName(id_, name, localized); }
    // The 32 digits before a name; other programs get those of Utils/ValueConversions.h. False for the null GUID.
    static bool guidToString(const GUID& guid, CString& text);
    static bool guidFromName(std::uint32_t id, GUID& guid);
    bool guidFromName(GUID& guid) const { return guidFromName(id_, guid); }

    // --- type infos ---
    // The one of the id, else that of its kind. User-defined ids have theirs in the drawing.
    static VyreAttributeTypeInfo* getTypeInfo(std::uint32_t id, OxDbDatabase* drawing);
    static VyreAttributeTypeInfo* lookupTypeInfo(std::uint32_t id, OxDbDatabase* drawing);
    // Only that of a user-defined id, and only in the drawing that holds it. False when there was none.
    static bool unregisterTypeInfo(std::uint32_t id, OxDbDatabase* drawing);
    // As users see the value, in a format or as a settings node asks for. Without a type info the text stays as it was.
    CString& formatValue(CString& text, const VyreFormatInfo* format, OxDbDatabase* drawing) const;
    CString& formatValue(CString& text, const OxDbObjectId& settings) const;

    // --- other modules' values; the id becomes a bare kind ---
    // Leaves the attribute as it is for types of variants that no kind takes. Always true.
    static bool fromVariant(const VARIANT& variant, VyreAttribute& attribute);
    static bool fromPropertyDataType(int type, VyreAttribute& attribute);

    // --- filing ---
    // `flag` goes along with the id. Without the value only the id is written, and the default value comes back.
    Quarn::ErrorStatus dwgOut(OxDbDwgFiler* filer, int version, bool flag = false, bool writeValue = true) const;
    // An id made at run time is found again by its name.
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version, bool& flag, bool& hasValue);
    Quarn::ErrorStatus dwgIn(OxDbDwgFiler* filer, int version) {
        bool flag, hasValue;
        return dwgIn(filer, version, flag, hasValue);
    }

    // The ids whose texts may hold property-field codes.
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
    // The default value of all other kinds is all zero.
    static constexpr bool startsWithObject(std::uint32_t id) {
        return isOneOf<kULONGLIST, kDOUBLEARRAY, kCOLOR, kATTRIBUTEVECTOR, kULONGPTRLIST, kPOINT3DLIST>(id);
    }
    // All other kinds are copied as bytes, and there is nothing to do at their end.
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
