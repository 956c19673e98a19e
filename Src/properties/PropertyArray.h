#pragma once

#include "palette/ComObject.h"

// The answer of a property source: an array with a place for each attribute. Places that aren't filled stay null.
class PropertyArray {
public:
    explicit PropertyArray(std::uint32_t count) : array_(SafeArray::create(VT_UNKNOWN, count)) {}
    PropertyArray(const PropertyArray&) = delete;
    PropertyArray& operator=(const PropertyArray&) = delete;
    ~PropertyArray() {
        if (array_) array_->destroy();
    }

    void add(IUnknown* property) {
        if (array_) array_->put(next_, &property);
        ++next_;
    }
    HRESULT handOver(VARIANT& result) {
        if (!array_) return E_FAIL;
        VariantInit(&result);
        result.vt = VT_ARRAY | VT_UNKNOWN;
        result.parray = std::exchange(array_, nullptr);
        return S_OK;
    }

private:
    SafeArray* array_;
    std::uint32_t next_ = 0;
};
