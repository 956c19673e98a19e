/*
 * Implements a value made of an id, which determines its kind, and raw content bytes whose C++
 * type depends on that kind. Copying, destroying, comparing and summing go through
 * `AttributeContent::withType`, which calls a lambda with the matching type, and overloads then
 * choose what to do with it. Some kinds hold a pointer to an object that the attribute owns, so
 * pointers are handled apart from plain values. The bytes carry no type of their own, so the kind
 * has to be known before they are read or written.
 */
#include "attributes/VyreAttribute.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <numeric>
#include <tuple>

#include "Utils/VyreFreeList.h"
#include "attributes/AttributeContent.h"
#include "palette/Variant.h"
#include "text/Numbers.h"

KivULongList VyreAttribute::s_PropertyTextAttrList;

// --- construction, copies and destruction ---

VYRE_POOLED_CLASS(VyreAttribute, 32)

namespace {

template <class T>
T defaultContent(std::type_identity<T>) {
    return T();
}
// Owning kinds start with a default object, so that later code can dereference the pointer. A
// `void*` or a pointer to an abstract type starts as null, because there is no concrete type to
// create.
template <class T>
T* defaultContent(std::type_identity<T*>) {
    if constexpr (std::is_void_v<T> || std::is_abstract_v<T>)
        return nullptr;
    else
        return new T;
}

template <class T>
T copyOf(const T& content) {
    return content;
}
// Owned objects are copied deeply, because two attributes with the same pointer would both delete
// it. A `void*` isn't owned, so its address is copied. An abstract type is cloned and may be null,
// but a pointer to any other type must not be.
template <class T>
T* copyOf(T* const& content) {
    if constexpr (std::is_void_v<T>)
        return content;
    else if constexpr (std::is_abstract_v<T>)
        return content ? content->clone() : nullptr;
    else
        return new T(*content);
}

template <class T>
void destroy(T& content) {
    std::destroy_at(&content);
}
// This is the counterpart of `copyOf`: it deletes what the attribute owns and leaves a `void*`
// alone.
template <class T>
void destroy(T*& content) {
    if constexpr (!std::is_void_v<T>) delete content;
}

}  // namespace

// The kind comes from the argument and `id_` isn't changed here, so the caller has to keep the two
// in step.
void VyreAttribute::makeObject(std::uint32_t id) {
    AttributeContent::withType(kindOf(id), [&](auto type) { ContentAs(defaultContent(type)).keep(content_); });
}

// All bytes are copied first, and then the typed content is replaced with a real copy, so that no
// owned object ends up shared.
void VyreAttribute::copyOwned(const VyreAttribute& other) {
    std::memcpy(content_, other.content_, sizeof content_);
    AttributeContent::withType(other.kind(), [&]<class T>(std::type_identity<T>) {
        ContentAs(copyOf(*ContentAs<T>(other.content_))).keep(content_);
    });
    id_ = other.id_;
}

void VyreAttribute::assignOwned(const VyreAttribute& other) {
    if (isText() && kind() == other.kind()) {  // the usual case: a bin copies its value into the caller's attribute
        setString(*ContentAs<CString>(other.content_));
        // Equal kinds don't mean equal ids, so the id must be taken over too.
        id_ = other.id_;
    } else if (this != &other)
        VyreAttribute(other).swap(*this);  // `other` may be a part of this attribute's content
}

// Ends the life of the content but leaves the id as it is. New content must be made before the
// attribute is used again.
void VyreAttribute::release() noexcept {
    AttributeContent::withType(kind(), [&]<class T>(std::type_identity<T>) {
        ContentAs<T> content(content_);
        destroy(content.change());
    });
}

// --- comparison ---

namespace {

template <class T>
bool same(const T& a, const T& b) {
    return a == b;
}
// Pointers are compared by the objects they lead to, except for `void*`, where the address counts.
// Contents of an abstract type are never the same, so such an attribute isn't even equal to
// itself.
template <class T>
bool same(T* const& a, T* const& b) {
    if constexpr (std::is_void_v<T>)
        return a == b;
    else if constexpr (std::is_abstract_v<T>)
        return false;
    else
        return *a == *b;
}
// Any nonzero number is true, so -1, which a VARIANT uses for true, equals 1.
bool same(VyreAttribute::Truth a, VyreAttribute::Truth b) {
    return (a != 0) == (b != 0);
}
bool same(const KivCrossReference& a, const KivCrossReference& b) {
    return a.equals(b) && a.furtherWord() == b.furtherWord();
}
bool same(const DECIMAL& a, const DECIMAL& b) {
    return VarDecCmp(a, b) == VARCMP_EQ;
}

// Sorted containers must be able to keep any two values that differ, so `less` always orders them, except for
// expressions. It first compares what matters to users, for example the length of a vector, and then the rest of the
// content.
template <class T>
bool less(const T& a, const T& b) {
    return a < b;
}
bool less(VyreAttribute::Truth a, VyreAttribute::Truth b) {
    return a == VyreAttribute::kFalse && b != VyreAttribute::kFalse;
}
// Collation may treat two different strings as equal. The plain comparison then decides, so that a
// sorted container keeps both.
bool less(const CString& a, const CString& b) {
    const int order = a.Collate(b);
    return order ? order < 0 : a < b;
}
// Ids are compared as signed numbers, so 0x80000001 comes before 1.
bool less(VyreAtom a, VyreAtom b) {
    return static_cast<std::int32_t>(a.id()) < static_cast<std::int32_t>(b.id());
}
bool less(const OxGePoint2d& a, const OxGePoint2d& b) {
    return std::tie(a.x, a.y) < std::tie(b.x, b.y);
}
bool less(const OxGePoint3d& a, const OxGePoint3d& b) {
    return std::tie(a.x, a.y, a.z) < std::tie(b.x, b.y, b.z);
}
// The squared length decides first: (2, 0) comes before (0, 3), because 4 < 9, although its x is
// larger.
bool less(const OxGeVector2d& a, const OxGeVector2d& b) {
    return std::tuple(a.lengthSqrd(), a.x, a.y) < std::tuple(b.lengthSqrd(), b.x, b.y);
}
bool less(const OxGeVector3d& a, const OxGeVector3d& b) {
    return std::tuple(a.lengthSqrd(), a.x, a.y, a.z) < std::tuple(b.lengthSqrd(), b.x, b.y, b.z);
}
// A shorter list comes first whatever it contains, so {9} is less than {1, 2}. Only lists of equal
// length are compared by element.
template <class List>
bool lessByLength(const List& a, const List& b) {
    const auto lengths = std::pair(std::ranges::distance(a), std::ranges::distance(b));
    return lengths.first != lengths.second ? lengths.first < lengths.second
                                           : std::ranges::lexicographical_compare(a, b);
}
bool less(const DECIMAL& a, const DECIMAL& b) {
    return VarDecCmp(a, b) == VARCMP_LT;
}
// The further word matters only if neither reference is less than the other, just as `same` needs
// both parts to match.
bool less(const KivCrossReference& a, const KivCrossReference& b) {
    return a.less(b) || (!b.less(a) && a.furtherWord() < b.furtherWord());
}
bool less(const OxArray<double>& a, const OxArray<double>& b) {
    return lessByLength(a, b);
}
bool less(KivULongList* a, KivULongList* b) {
    return lessByLength(*a, *b);
}
bool less(KivULongPtrList* a, KivULongPtrList* b) {
    return lessByLength(*a, *b);
}
bool less(OxCmColor* a, OxCmColor* b) {
    return std::pair(a->colorIndex(), a->entityColor().bits()) < std::pair(b->colorIndex(), b->entityColor().bits());
}
// Looks for the first pair that differs. If a list ends before that, `a` is less only if `b` has
// elements left, so {x} comes before {x, y} and equal lists give false. Different ids must be
// ordered here, because `operator<` returns false for them.
bool less(std::vector<VyreAttribute>* a, std::vector<VyreAttribute>* b) {
    const auto [inA, inB] = std::ranges::mismatch(*a, *b);
    if (inA == a->end() || inB == b->end()) return inB != b->end();
    return inA->id() != inB->id() ? inA->id() < inB->id() : *inA < *inB;
}
// Lists that `==` accepts as equal are never ordered, which keeps this in line with `same`.
bool less(std::vector<OxGePoint3d>* a, std::vector<OxGePoint3d>* b) {
    return !(*a == *b) && std::ranges::lexicographical_compare(*a, *b, [](const auto& p, const auto& q) {
        return std::tie(p.x, p.y, p.z) < std::tie(q.x, q.y, q.z);
    });
}
// `std::less` orders even unrelated addresses, which the built-in `<` doesn't guarantee.
bool less(void* a, void* b) {
    return std::less<void*>()(a, b);
}
// Neither of two expressions is ever less than the other, so a sorted container takes them as
// equivalent.
bool less(VyreAttribute::Expr*, VyreAttribute::Expr*) {
    return false;
}

}  // namespace

// The ids are compared first, because only then is it certain that both contents have the same
// type.
bool VyreAttribute::operator==(const VyreAttribute& other) const {
    return id_ == other.id_ && AttributeContent::withType(kind(), [&]<class T>(std::type_identity<T>) {
               return same(*ContentAs<T>(content_), *ContentAs<T>(other.content_));
           });
}

// With different ids, neither attribute is less than the other. This orders values of one id only,
// so a list of mixed attributes must compare the ids itself.
bool VyreAttribute::operator<(const VyreAttribute& other) const {
    return id_ == other.id_ && AttributeContent::withType(kind(), [&]<class T>(std::type_identity<T>) {
               return less(*ContentAs<T>(content_), *ContentAs<T>(other.content_));
           });
}

// --- checksum ---

namespace {

// This is a plain sum that wraps around at 32 bits. It ignores the order of the bytes: {1, 2} and
// {2, 1} both give 3.
std::uint32_t sumOf(const void* bytes, std::size_t count) {
    const auto* const first = static_cast<const std::uint8_t*>(bytes);
    return std::accumulate(first, first + count, std::uint32_t{0});
}
// Sums the elements rather than the container object, whose own bytes would include addresses that
// differ between equal lists.
template <class Values>
std::uint32_t sumOfEach(const Values& values) {
    std::uint32_t sum = 0;
    for (const auto& value : values) sum += sumOf(&value, sizeof value);
    return sum;
}

// Covers types whose own bytes are the value. A `void*` therefore counts by its address.
template <class T>
std::uint32_t checksumOf(const T& content) {
    return sumOf(&content, sizeof content);
}
std::uint32_t checksumOf(VyreAttribute::Truth truth) {
    return static_cast<std::uint8_t>(truth);
}
std::uint32_t checksumOf(const CString& text) {
    return sumOf(text.GetString(), text.GetLength() * sizeof(char16_t));
}
std::uint32_t checksumOf(const OxArray<double>& array) {
    return sumOfEach(array);
}
std::uint32_t checksumOf(const KivCrossReference& reference) {
    std::vector<OxDbHandle> handles;
    reference.handles(handles);
    return sumOfEach(handles);
}
std::uint32_t checksumOf(KivULongList* list) {
    return sumOfEach(*list);
}
std::uint32_t checksumOf(KivULongPtrList* list) {
    return sumOfEach(*list);
}
std::uint32_t checksumOf(std::vector<OxGePoint3d>* points) {
    return sumOfEach(*points);
}
std::uint32_t checksumOf(std::vector<VyreAttribute>* attributes) {
    std::uint32_t sum = 0;
    for (const VyreAttribute& attribute : *attributes) sum += attribute.checksum();
    return sum;
}
// A nonzero status means that the color couldn't be serialized, and it then counts as 0.
std::uint32_t checksumOf(OxCmColor* color) {
    std::vector<std::uint8_t> bytes;
    return color->serialize(33, bytes) ? 0 : sumOf(bytes.data(), bytes.size());
}
// Expressions add nothing, so attributes that differ only in their expression have the same
// checksum.
std::uint32_t checksumOf(VyreAttribute::Expr*) {
    return 0;
}

}  // namespace

std::uint32_t VyreAttribute::checksum() const {
    return AttributeContent::withType(
        kind(), [&]<class T>(std::type_identity<T>) { return checksumOf(*ContentAs<T>(content_)); });
}

// --- typed access ---

Quarn::ErrorStatus VyreAttribute::getString(CString& text) const {
    // An atom isn't text, but its localized name can stand for it. `setString` has no such case
    // and refuses atoms.
    if (kind() == kATOM)
        text = value<VyreAtom>().name(true);
    else if (isText())
        text = *ContentAs<CString>(content_);
    else
        return Quarn::eNotApplicable;
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreAttribute::setString(const CString& text) {
    // A wrong kind is reported as `eInvalidArgument` by the setters here and as `eNotApplicable`
    // by the getters. The content stays as it was.
    if (!isText()) return Quarn::eInvalidArgument;
    ContentAs<CString> content(content_);
    content.change() = text;
    content.keep(content_);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreAttribute::getDoubleArray(OxArray<double>& array) const {
    if (kind() != kDOUBLEARRAY) return Quarn::eNotApplicable;
    array = *ContentAs<OxArray<double>>(content_);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreAttribute::setDoubleArray(const OxArray<double>& array) {
    if (kind() != kDOUBLEARRAY) return Quarn::eInvalidArgument;
    ContentAs<OxArray<double>> content(content_);
    content.change() = array;
    content.keep(content_);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreAttribute::getAtom(VyreAtom& atom) const {
    if (kind() != kATOM) return Quarn::eNotApplicable;
    atom = value<VyreAtom>();
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreAttribute::setPoint3d(const OxGePoint3d& point) {
    if (kind() != k3DPOINT) return Quarn::eInvalidArgument;
    setValue<OxGePoint3d>(point);
    return Quarn::eOk;
}

Quarn::ErrorStatus VyreAttribute::setVector3d(const OxGeVector3d& vector) {
    if (kind() != k3DVECTOR) return Quarn::eInvalidArgument;
    setValue<OxGeVector3d>(vector);
    return Quarn::eOk;
}

// Returns the stored double, or else the result of the expression. An attribute that is neither
// gives `Expr::noValue`.
double VyreAttribute::getNumber() const {
    if (kind() == kDOUBLE) return value<double>();
    const Expr* const expression = Expr::of(*this);
    double result = Expr::noValue;
    if (expression) expression->getResult(result);
    return result;
}

// For a kDOUBLE the pointer leads to the value itself. For an expression it leads to a cached
// result, which the next call overwrites, so writing to it doesn't change the expression.
VyreAttribute::ContentDouble* VyreAttribute::getDouble() {
    if (kind() == kDOUBLE) return reinterpret_cast<ContentDouble*>(content_);
    // For an expression, the content is only a pointer, and its last 8 bytes are unused. Store the result there, so
    // that this function can return a pointer to it.
    auto* const cache = reinterpret_cast<ContentDouble*>(content_ + sizeof content_ - sizeof(double));
    *cache = getNumber();
    return cache;
}

// --- names ---

static constexpr int guidDigits = 32;

// Either flag is enough. Such a name starts with 32 hexadecimal digits, followed by the part that
// users see.
static bool hasGuidInName(std::uint32_t id) {
    return id & (VyreAttribute::kUserDefined | VyreAttribute::kGuidInName);
}

// Skips the GUID without copying: of a name with 36 characters, the last 4 are returned. A name
// that is too short to have a visible part is returned whole, whereas `getAttrName` returns false
// for it.
const char16_t* VyreAttribute::getAttrNameText(std::uint32_t id, bool localized) {
    const char16_t* const name = VyreAtom(id).name(localized);
    return hasGuidInName(id) && std::u16string_view(name).size() > guidDigits ? name + guidDigits : name;
}

bool VyreAttribute::getAttrName(std::uint32_t id, CString& name, bool localized) {
    const std::u16string_view whole = VyreAtom(id).name(localized);
    const std::size_t hidden = hasGuidInName(id) ? guidDigits : 0;
    // Without a visible part, `name` keeps its old content. This also covers an empty name of an
    // id without a GUID.
    if (whole.size() <= hidden) return false;
    name = whole.substr(hidden);
    return true;
}

// The last eight bytes of the GUID are written as two 32-bit numbers in little-endian order.
bool VyreAttribute::guidToString(const GUID& guid, CString& text) {
    if (guid == GUID()) return false;
    std::uint32_t last[2];
    std::memcpy(last, guid.Data4, sizeof last);
    text.Format(u"%08.8x%04.4hx%04.4hx%08.8x%08.8x", guid.Data1, guid.Data2, guid.Data3, last[0], last[1]);
    return true;
}

bool VyreAttribute::guidFromName(std::uint32_t id, GUID& guid) {
    const std::u16string_view name = VyreAtom(id).name(true);
    if (!isUserDefined(id) || name.size() <= guidDigits) return false;
    GUID read;
    std::uint32_t last[2];
    // The five fields take 8 + 4 + 4 + 8 + 8 = 32 digits, in the order in which `guidToString`
    // writes them. `guid` is only changed once all of them have been read.
    if (scan(name, u"%8lx%4hx%4hx%8lx%8lx", &read.Data1, &read.Data2, &read.Data3, &last[0], &last[1]) != 5)
        return false;
    std::memcpy(read.Data4, last, sizeof last);
    guid = read;
    return true;
}

// --- conversion from other types of values ---

bool VyreAttribute::fromVariant(const VARIANT& variant, VyreAttribute& attribute) {
    // The kind itself serves as the new id. It must be set before the value, because the content
    // has to be of the right type when the value is stored.
    const auto put = [&]<class T>(Kind kind, T value) {
        attribute.changeAttrIdTo(kind);
        attribute.setValue<T>(value);
    };
    switch (variant.vt) {
        case VT_I2:
            put(kINT, std::int32_t{variant.iVal});
            break;
        case VT_I4:
        case VT_INT:
            put(kINT, variant.lVal);
            break;
        case VT_BOOL:
            put(kBOOL, std::int32_t{variant.boolVal});
            break;
        case VT_I8:
            put(kINT64, variant.llVal);
            break;
        case VT_R4:
            put(kDOUBLE, double{variant.fltVal});
            break;
        case VT_R8:
            put(kDOUBLE, variant.dblVal);
            break;
        case VT_BSTR:
            attribute.changeAttrIdTo(kSTRING);
            attribute.setString(viewOfBstr(variant.bstrVal));
            break;
        // Other types leave the attribute as it was, and the result is still true.
        default:
            break;
    }
    return true;
}

bool VyreAttribute::fromPropertyDataType(int type, VyreAttribute& attribute) {
    // The position in this array is the number of the data type: 2 gives kSTRING, and both 0 and 4
    // give kINT.
    static constexpr Kind kinds[] = {kINT, kDOUBLE, kSTRING, kBOOL, kINT};
    if (type < 0 || type >= std::ssize(kinds)) return false;
    attribute.changeAttrIdTo(kinds[type]);
    return true;
}
