/*
 * Builds typed getters and setters on the general `getAttribute` and `setAttribute` of a bin. A
 * getter creates an attribute with the requested id, lets the bin fill it, checks the kind that
 * came back and only then reads the content as a C++ type. A setter checks the kind of the id
 * first and then hands a filled attribute to the bin. Macros generate most of these from the
 * `read` and `write` templates, while getters with a special default or conversion are written out
 * at the end.
 */
#include "attributes/VyreAttributeBin.h"

#include "Utils/KivULongList.h"
#include "Utils/NameValidation.h"
#include "attributes/AttributeExpr.h"
#include "attributes/AttributeTypeInfos.h"
#include "host/OxDbHostApplicationServices.h"

using Kind = VyreAttribute::Kind;
using Key = VyreAttributeTableKey;

// Moves what it finds out of `ids`, so that the caller can look for the rest elsewhere. If `ids`
// is {5, 7, 9} and the bin has 5 and 9, then `ids` becomes {7} and the result is 2.
std::uint32_t VyreAttributeBin::getAttributes(KivULongList& ids, std::vector<VyreAttribute>& found,
                                              const Key& key) const {
    KivULongList foundIds;
    for (const std::uint32_t id : ids)
        if (VyreAttribute attribute(id); getAttribute(attribute, key)) {
            found.push_back(std::move(attribute));
            foundIds.push_back(id);
        }
    // The ids are removed after the loop, because the loop still walks through the list.
    ids.subtract(foundIds);
    return foundIds.get_count();
}

// The result is a duplicate, so changing it doesn't affect the registered type info. It is null if
// the id has none.
VyreAttributeTypeInfo* VyreAttributeBin::getTypeInfoCopy(std::uint32_t id) const {
    const auto* const info = VyreAttribute::getTypeInfo(id, database());
    return info ? AttributeTypeInfos::duplicate(*info) : nullptr;
}

// A bin that doesn't know its own drawing belongs to the working database.
OxDbDatabase* VyreAttributeBin::database() const {
    return oxdbHostApplicationServices()->workingDatabase();
}

bool VyreAttributeBin::isValidName(const CString& name) const {
    return isValidObjectName(name);
}

// Compares the localized names without their GUIDs. If several attributes share a visible name,
// the first one in the order of `getAttrIds` is returned, and 0 means that there is none.
std::uint32_t VyreAttributeBin::findUserAttrIdByName(const CString& name) const {
    KivULongList ids;
    getAttrIds(ids);
    for (const std::uint32_t id : ids)
        if (CString own; VyreAttribute::isUserDefined(id) && VyreAttribute::getAttrName(id, own, true) && own == name)
            return id;
    return 0;
}

// --- typed access ---

namespace {

bool isNumber(std::uint32_t kind) {
    return kind == VyreAttribute::kDOUBLE || kind == VyreAttribute::kEXPRESSION;
}
// Turns a single kind into a function that can be passed as `accepts`.
template <Kind only>
bool is(std::uint32_t kind) {
    return kind == only;
}

// Returns the value as a T. If T can't be copied as bytes, the content is usually a pointer to a T that the attribute
// owns.
template <class T>
T valueOf(const VyreAttribute& attribute) {
    // The content is a `Truth` and not a bool, so it is compared with 0 instead of being read as a
    // bool.
    if constexpr (std::is_same_v<T, bool>)
        return attribute.value<VyreAttribute::Truth>() != 0;
    else if constexpr (std::is_same_v<T, OxArray<double>>) {
        // The array object is itself the content, not a pointer to it, so it can't use the last
        // branch.
        OxArray<double> array;
        attribute.getDoubleArray(array);
        return array;
    } else if constexpr (std::is_trivially_copyable_v<T>)
        return attribute.value<T>();
    else
        return *attribute.value<T*>();
}
template <class T>
void setValueOf(VyreAttribute& attribute, const T& value) {
    // The branch depends on T alone, so the attribute must already have a fitting kind. The last
    // branch assigns to the object that the attribute owns, and the pointer stays the same.
    if constexpr (std::is_same_v<T, bool>)
        attribute.setValue<VyreAttribute::Truth>(value ? VyreAttribute::kTrue : VyreAttribute::kFalse);
    else if constexpr (std::is_same_v<T, CString>)
        attribute.setString(value);
    else if constexpr (std::is_same_v<T, OxArray<double>>)
        attribute.setDoubleArray(value);
    else if constexpr (std::is_trivially_copyable_v<T>)
        attribute.setValue<T>(value);
    else
        *attribute.value<T*>() = value;
}

// Gets the value for the id that `attribute` already has. The bin may return a value of another kind than requested, so
// this also returns false if `accepts` refuses the kind.
bool read(const VyreAttributeBin& bin, VyreAttribute& attribute, Quarn::ErrorStatus* status, const Key& key,
          bool (*accepts)(std::uint32_t kind)) {
    const bool found = bin.getAttribute(attribute, key) && accepts(attribute.kind());
    // `status` is optional. A missing value and a refused kind are reported in the same way.
    if (status) *status = found ? Quarn::eOk : Quarn::eNotApplicable;
    return found;
}
template <class T>
T read(const VyreAttributeBin& bin, std::uint32_t id, Quarn::ErrorStatus* status, const Key& key,
       bool (*accepts)(std::uint32_t kind), T otherwise = T()) {
    VyreAttribute attribute(id);
    return read(bin, attribute, status, key, accepts) ? valueOf<T>(attribute) : otherwise;
}
template <class T>
Quarn::ErrorStatus write(VyreAttributeBin& bin, std::uint32_t id, const T& value, const Key& key,
                         bool (*accepts)(std::uint32_t kind)) {
    // This must come before `setValueOf`, which doesn't compare T with the kind of the attribute.
    if (!accepts(VyreAttribute::kindOf(id))) return Quarn::eNotApplicable;
    VyreAttribute attribute(id);
    setValueOf(attribute, value);
    return bin.setAttribute(attribute, key) ? Quarn::eOk : Quarn::eNotApplicable;
}

// Small plain values are passed by value and others by reference: an `std::int32_t` is copied, but
// a GUID with its 16 bytes isn't. The declarations of the setters must use the same parameter
// types.
template <class T>
using Argument = std::conditional_t<std::is_trivially_copyable_v<T> && sizeof(T) <= 8, T, const T&>;

}  // namespace

// Defines a getter and a setter for each type of value. The last argument checks whether a kind of attribute has this
// type.
#define VYRE_BIN_GET(name, Type, accepts)                                                                  \
    Type VyreAttributeBin::get##name(std::uint32_t id, Quarn::ErrorStatus* status, const Key& key) const { \
        return read<Type>(*this, id, status, key, accepts);                                                \
    }
#define VYRE_BIN_SET(name, Type, accepts)                                                                    \
    Quarn::ErrorStatus VyreAttributeBin::set##name(std::uint32_t id, Argument<Type> value, const Key& key) { \
        return write<Type>(*this, id, value, key, accepts);                                                  \
    }
#define VYRE_BIN_VALUE(name, Type, accepts) VYRE_BIN_GET(name, Type, accepts) VYRE_BIN_SET(name, Type, accepts)
// clang-format off
VYRE_BIN_VALUE(Int, std::int32_t, VyreAttribute::startsWithInt)
VYRE_BIN_VALUE(Bool, bool, is<VyreAttribute::kBOOL>)
VYRE_BIN_SET(String, CString, VyreAttribute::isText)
VYRE_BIN_VALUE(Atom, VyreAtom, is<VyreAttribute::kATOM>)
VYRE_BIN_VALUE(ObjectId, OxDbObjectId, VyreAttribute::isObjectId)
VYRE_BIN_SET(SoftPointerId, OxDbSoftPointerId, is<VyreAttribute::kSOFTPOINTER>)
VYRE_BIN_SET(HardPointerId, OxDbHardPointerId, is<VyreAttribute::kHARDPOINTER>)
VYRE_BIN_SET(SoftOwnershipId, OxDbSoftOwnershipId, is<VyreAttribute::kSOFTOWNER>)
VYRE_BIN_SET(HardOwnershipId, OxDbHardOwnershipId, is<VyreAttribute::kHARDOWNER>)
VYRE_BIN_SET(Int64, std::int64_t, is<VyreAttribute::kINT64>)
VYRE_BIN_SET(Double, double, is<VyreAttribute::kDOUBLE>)
VYRE_BIN_VALUE(Guid, GUID, is<VyreAttribute::kGUID>)
VYRE_BIN_VALUE(Point2d, OxGePoint2d, is<VyreAttribute::k2DPOINT>)
VYRE_BIN_VALUE(Vector2d, OxGeVector2d, is<VyreAttribute::k2DVECTOR>)
VYRE_BIN_VALUE(Point3d, OxGePoint3d, is<VyreAttribute::k3DPOINT>)
VYRE_BIN_VALUE(Vector3d, OxGeVector3d, is<VyreAttribute::k3DVECTOR>)
VYRE_BIN_VALUE(DoubleArray, OxArray<double>, is<VyreAttribute::kDOUBLEARRAY>)
VYRE_BIN_VALUE(ULongList, KivULongList, is<VyreAttribute::kULONGLIST>)
VYRE_BIN_VALUE(ULongPtrList, KivULongPtrList, is<VyreAttribute::kULONGPTRLIST>)
VYRE_BIN_VALUE(AttributeVector, std::vector<VyreAttribute>, is<VyreAttribute::kATTRIBUTEVECTOR>)
VYRE_BIN_VALUE(XrefReference, KivCrossReference, VyreAttribute::isCrossReference)
// clang-format on

CString VyreAttributeBin::getString(std::uint32_t id, Quarn::ErrorStatus* status, const Key& key) const {
    VyreAttribute attribute(id);
    CString text;
    // Atoms are accepted too and give their names, although `setString` only takes ids of text
    // kinds.
    if (read(*this, attribute, status, key,
             [](std::uint32_t kind) { return VyreAttribute::isText(kind) || kind == VyreAttribute::kATOM; }))
        attribute.getString(text);
    return text;
}

std::int64_t VyreAttributeBin::getInt64(std::uint32_t id, Quarn::ErrorStatus* status, const Key& key) const {
    // A failure gives -1 here, not 0. As -1 may also be a stored value, only `status` tells the
    // two apart.
    return read<std::int64_t>(*this, id, status, key, is<VyreAttribute::kINT64>, -1);
}

double VyreAttributeBin::getDouble(std::uint32_t id, Quarn::ErrorStatus* status, const Key& key) const {
    VyreAttribute attribute(id);
    if (!read(*this, attribute, status, key, isNumber)) return 0;
    if (attribute.kind() == VyreAttribute::kDOUBLE) return attribute.value<double>();

    // The expression still belongs to `attribute`, so it is evaluated before this function
    // returns.
    const auto* const expression = attribute.value<VyreAttribute::Expr*>();
    double result = 0;
    if (expression && expression->getResult(result)) return result;
    // `read` has already set the status to `eOk`, because the attribute was found. A failed
    // evaluation has to overwrite that.
    if (status) *status = Quarn::eUnknownFailure;
    return 0;
}
