#pragma once

#include <new>
#include <utility>

#include "palette/Variant.h"
#include "text/CException.h"

// A `VARIANT` that is cleared when this object is destroyed.
class OwnedVariant {
public:
    OwnedVariant() { VariantInit(&value_); }
    // Throws if the value can't be copied.
    explicit OwnedVariant(const VARIANT& value) : OwnedVariant() {
        const HRESULT result = VariantCopy(&value_, &value);
        if (result == E_OUTOFMEMORY) throw std::bad_alloc();
        if (result != S_OK) AfxThrowOleException(result);
    }
    OwnedVariant(const OwnedVariant& other) : OwnedVariant(other.value_) {}
    OwnedVariant(OwnedVariant&& other) noexcept : OwnedVariant() { std::swap(value_, other.value_); }
    OwnedVariant& operator=(OwnedVariant other) noexcept {
        std::swap(value_, other.value_);
        return *this;
    }
    ~OwnedVariant() { VariantClear(&value_); }

    const VARIANT& operator*() const { return value_; }
    const VARIANT* operator->() const { return &value_; }
    // For functions that return a value through a pointer. Clears the present value first.
    VARIANT* out() {
        VariantClear(&value_);
        return &value_;
    }

private:
    VARIANT value_;
};
