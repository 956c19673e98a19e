#pragma once

#include <compare>
#include <cstdint>
#include <functional>

#include "runtime/OxRxClass.h"

class OxDbDatabase;
class OxDbObject;

// The handle of an object. It is unique within the drawing and is stored in files.
class OxDbHandle {
public:
    constexpr OxDbHandle() = default;
    explicit constexpr OxDbHandle(std::uint64_t value) : value_(value) {}
    constexpr OxDbHandle(std::uint32_t low, std::uint32_t high) : value_(std::uint64_t{high} << 32 | low) {}
    // Reads hexadecimal digits. The handle is 0 if the text isn't a hexadecimal number.
    explicit OxDbHandle(const char16_t* text);

    constexpr std::uint64_t value() const { return value_; }
    constexpr std::uint32_t low() const { return static_cast<std::uint32_t>(value_); }
    constexpr std::uint32_t high() const { return static_cast<std::uint32_t>(value_ >> 32); }
    constexpr bool isNull() const { return value_ == 0; }
    // Returns upper-case hexadecimal digits, or "0" for the null handle.
    CString text() const;
    void getIntoAsciiBuffer(char16_t (&buffer)[17]) const;

    friend constexpr auto operator<=>(const OxDbHandle&, const OxDbHandle&) = default;

private:
    std::uint64_t value_ = 0;
};

// Identifies an object of any open drawing. An id is never used again in the same process. When a drawing is saved and
// read again, its objects get new ids but keep their handles. All functions can be called safely for the null id, and
// for ids of drawings that no longer exist.
class OxDbObjectId {
public:
    constexpr OxDbObjectId() = default;
    explicit constexpr OxDbObjectId(std::uint64_t value) : value_(value) {}

    constexpr std::uint64_t value() const { return value_; }
    constexpr bool isNull() const { return value_ == 0; }
    constexpr void setNull() { value_ = 0; }
    // Returns whether the id isn't null and its drawing still exists. Also true for an erased object.
    bool isValid() const;
    bool isErased() const;
    // Returns whether the object or any of its direct or indirect owners is erased.
    bool isEffectivelyErased() const;
    OxDbDatabase* database() const;
    // Returns the object's class without opening the object. For a proxy, this is the proxy class. Returns null if
    // there is no object.
    OxRxClass* objectClass() const;
    // Returns whether the object's class is `ancestor` or a class derived from it. A proxy never has the class of the
    // object that it represents.
    bool isKindOf(const OxRxClass* ancestor) const {
        const OxRxClass* const own = objectClass();
        return own && own->isDerivedFrom(ancestor);
    }
    OxDbHandle handle() const;

    friend constexpr auto operator<=>(const OxDbObjectId&, const OxDbObjectId&) = default;

private:
    std::uint64_t value_ = 0;
};

// Returns whether this is a proxy class. A proxy represents an object whose own class is unknown.
bool isProxyClass(const OxRxClass* objectClass);

// An id that also says how its holder refers to the object. An object is copied, purged and effectively erased together
// with its owner. A hard pointer prevents the object from being purged.
template <int kind>
class OxDbReferenceId : public OxDbObjectId {
public:
    constexpr OxDbReferenceId() = default;
    constexpr OxDbReferenceId(const OxDbObjectId& id) : OxDbObjectId(id) {}
};
using OxDbSoftPointerId = OxDbReferenceId<0>;
using OxDbHardPointerId = OxDbReferenceId<1>;
using OxDbSoftOwnershipId = OxDbReferenceId<2>;
using OxDbHardOwnershipId = OxDbReferenceId<3>;

template <>
struct std::hash<OxDbObjectId> {
    std::size_t operator()(const OxDbObjectId& id) const noexcept { return id.value(); }
};
