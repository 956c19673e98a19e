#pragma once

#include <cstddef>
#include <cstdint>

#include "palette/ComBase.h"

// The type of a `VARIANT` or of the elements of an array.
using VARTYPE = std::uint16_t;
enum : VARTYPE {
    VT_EMPTY = 0,
    VT_NULL = 1,
    VT_I2 = 2,
    VT_I4 = 3,
    VT_R4 = 4,
    VT_R8 = 5,
    VT_CY = 6,
    VT_DATE = 7,  // days since 1899-12-30, as a double
    VT_BSTR = 8,
    VT_ERROR = 10,
    VT_BOOL = 11,
    VT_UNKNOWN = 13,
    VT_DECIMAL = 14,
    VT_I1 = 16,
    VT_UI1 = 17,
    VT_UI2 = 18,
    VT_UI4 = 19,
    VT_I8 = 20,
    VT_UI8 = 21,
    VT_INT = 22,
    VT_UINT = 23,
    VT_ARRAY = 0x2000,  // added to the type of the elements
    VT_BYREF = 0x4000,
};

// An array of elements of one type, with indices from 0. An array of objects holds a reference to each object that
// isn't null.
//
// `put` adds this reference. Code that writes directly into the locked data must count the references itself.
class SafeArray {
public:
    // Returns null if arrays can't have elements of that type, or if memory runs out.
    static SafeArray* create(VARTYPE elementType, std::uint32_t count);
    SafeArray* copy() const;
    // Fails and changes nothing while the data is locked.
    HRESULT destroy();

    VARTYPE elementType() const { return type_; }
    std::uint32_t count() const { return count_; }
    // Returns the data and locks it until `unaccess` is called.
    void* access() {
        ++locks_;
        return data_;
    }
    HRESULT unaccess();

    // `element` points to a variable of the element type. If it is an object, `get` adds a reference for the caller.
    HRESULT get(std::uint32_t index, void* element) const;
    HRESULT put(std::uint32_t index, const void* element);

    // For tests.
    static int living();

private:
    SafeArray() = default;
    ~SafeArray() = default;
    static std::size_t sizeOf(VARTYPE type);
    void* at(std::uint32_t index) const { return data_ + index * sizeOf(type_); }

    std::byte* data_ = nullptr;
    std::uint32_t count_ = 0;
    std::uint32_t locks_ = 0;
    VARTYPE type_ = VT_EMPTY;
};
