#pragma once

#include <utility>

#include "palette/Variant.h"

// A value that clears itself.
class OwnedVariant {
public:
    OwnedVariant() { VariantInit(&value_); }
    explicit OwnedVariant(const VARIANT& value) : OwnedVariant() { VariantCopy(&value_, &value); }
    OwnedVariant(const OwnedVariant& other) : OwnedVariant(other.value_) {}
    OwnedVariant(OwnedVariant&& other) noexcept : OwnedVariant() { std::swap(value_, other.value_); }
    OwnedVariant& operator=(OwnedVariant other) noexcept {
        std::swap(value_, other.value_);
        return *this;
    }
    ~OwnedVariant() { VariantClear(&value_); }

    const VARIANT& operator*() const { return value_; }
    const VARIANT* operator->() const { return &value_; }
    // For functions that fill it.
    VARIANT* out() {
        VariantClear(&value_);
        return &value_;
    }

private:
    VARIANT value_;
};
