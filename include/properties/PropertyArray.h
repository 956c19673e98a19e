#pragma once

#include "palette/ComObject.h"

// The answer of a property source: an array with a place for each property. Places that aren't filled stay null.
//
//     HRESULT GetProperties(IUnknown* object, VARIANT* properties) override {
//         PropertyArray listed(1);
//         if (!listed) return E_OUTOFMEMORY;
//         listed.add(new BoardWeight);  // of the source's own class below IDynamicProperty2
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
    // No more than there are places. Null leaves one free.
    void add(IUnknown* property) {
        if (property) property->AddRef();
        *next_++ = property;
    }
    // Ends the filling.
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
