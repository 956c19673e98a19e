#pragma once

#include <compare>
#include <cstdint>
#include <functional>

#include "runtime/OxRxClass.h"

class OxDbDatabase;
class OxDbObject;

// An object's handle: unique in its drawing and kept in files.
class OxDbHandle {
public:
    constexpr OxDbHandle() = default;
    explicit constexpr OxDbHandle(std::uint64_t value) : value_(value) {}
    constexpr OxDbHandle(std::uint32_t low, std::uint32_t high) : value_(std::uint64_t{high} << 32 | low) {}
    // From hexadecimal text; 0 when it is none.
    explicit OxDbHandle(const char16_t* text);

    constexpr std::uint64_t value() const { return value_; }
    constexpr std::uint32_t low() const { return static_cast<std::uint32_t>(value_); }
    constexpr std::uint32_t high() const { return static_cast<std::uint32_t>(value_ >> 32); }
    constexpr bool isNull() const { return value_ == 0; }
    // Upper-case hexadecimal digits, "0" for 0.
    CString text() const;
    void getIntoAsciiBuffer(char16_t (&buffer)[17]) const;

    friend constexpr auto operator<=>(const OxDbHandle&, const OxDbHandle&) = default;

private:
    std::uint64_t value_ = 0;
};

// Names an object of any drawing in this session. A value is never given twice in one process; a save and a read give
// new ids and the same handles. Every question is answered without harm, also for the null id and for a drawing that is
// gone.
class OxDbObjectId {
public:
    constexpr OxDbObjectId() = default;
    explicit constexpr OxDbObjectId(std::uint64_t value) : value_(value) {}

    constexpr std::uint64_t value() const { return value_; }
    constexpr bool isNull() const { return value_ == 0; }
    constexpr void setNull() { value_ = 0; }
    // Not null and its drawing still exists; true for an erased object.
    bool isValid() const;
    bool isErased() const;
    // Itself or any owner above it is erased.
    bool isEffectivelyErased() const;
    OxDbDatabase* database() const;
    // Without opening: the real class, or the proxy class; null without an object.
    OxRxClass* objectClass() const;
    // Whether it names an object of this class or of one derived from it; false for a proxy of one.
    bool isKindOf(const OxRxClass* ancestor) const {
        const OxRxClass* const own = objectClass();
        return own && own->isDerivedFrom(ancestor);
    }
    OxDbHandle handle() const;

    friend constexpr auto operator<=>(const OxDbObjectId&, const OxDbObjectId&) = default;

private:
    std::uint64_t value_ = 0;
};

// Whether objects of this class stand for objects whose own class is unknown.
bool isProxyClass(const OxRxClass* objectClass);

// An id together with what it means to its holder. Ownership decides what is cloned, purged and effectively erased; a
// hard pointer keeps its target from being purged.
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
