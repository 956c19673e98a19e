#pragma once

#include "palette/ComObject.h"

// The array in which a property source returns the properties of an object. Elements that aren't set are null.
//
//     HRESULT GetProperties(IUnknown* object, VARIANT* properties) override {
//         PropertyArray listed(1);
//         if (!listed) return E_OUTOFMEMORY;
//         listed.add(new BoardWeight);  // a class of the module that implements IDynamicProperty2
//         return listed.handOver(*properties);
//     }
class PropertyArray {
public:
    explicit PropertyArray(std::uint32_t count)
        : array_(SafeArray::create(VT_UNKNOWN, count)),
          next_(array_ ? static_cast<IUnknown**>(array_->access()) : nullptr) {}
    PropertyArray(const PropertyArray&) = delete;
    PropertyArray& operator=(const PropertyArray&) = delete;
    ~PropertyArray() {
        if (!array_) return;
        array_->unaccess();
        array_->destroy();
    }

    explicit operator bool() const { return array_; }
    // Sets the next element. Don't call this more often than the array has elements.
    void add(IUnknown* property) {
        if (property) property->AddRef();
        *next_++ = property;
    }
    // Moves the array to `result`. Don't call `add` after this.
    HRESULT handOver(VARIANT& result) {
        array_->unaccess();
        VariantInit(&result);
        result.vt = VT_ARRAY | VT_UNKNOWN;
        result.parray = std::exchange(array_, nullptr);
        return S_OK;
    }

private:
    SafeArray* array_;
    IUnknown** next_;
};
