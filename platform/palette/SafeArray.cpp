/*
 * Keeps the elements in one zeroed block, whose element size follows from the type, and counts the
 * references of object elements. An array starts unlocked, each `access` needs one `unaccess`, and
 * `destroy` refuses until they balance; then it frees both the block and the array object. `copy`
 * goes through `put`, so that the copy gets its own reference to each object.
 */
#include "palette/SafeArray.h"

#include <cstdlib>
#include <cstring>
#include <new>

static int livingArrays = 0;

std::size_t SafeArray::sizeOf(VARTYPE type) {
    switch (type) {
        case VT_I1:
        case VT_UI1:
            return 1;
        case VT_I2:
        case VT_UI2:
        case VT_BOOL:
            return 2;
        case VT_I4:
        case VT_UI4:
        case VT_INT:
        case VT_UINT:
        case VT_R4:
            return 4;
        case VT_R8:
        case VT_DATE:
        case VT_CY:
        case VT_I8:
        case VT_UI8:
        case VT_UNKNOWN:
            return 8;
        default:
            // A size of 0 makes `create` return null, so strings, for example, can't be elements.
            return 0;
    }
}

SafeArray* SafeArray::create(VARTYPE elementType, std::uint32_t count) {
    const std::size_t size = sizeOf(elementType);
    // The extra element keeps the request above zero bytes when the count is 0, so null means only
    // a refused type or a failure. Zeroing lets object elements start as null, which `put` and
    // `destroy` rely on when they release what is there.
    auto* const data = size ? static_cast<std::byte*>(std::calloc(std::size_t{count} + 1, size)) : nullptr;
    auto* const array = data ? new (std::nothrow) SafeArray : nullptr;
    if (!array) {
        std::free(data);
        return nullptr;
    }
    array->data_ = data;
    array->count_ = count;
    array->type_ = elementType;
    ++livingArrays;
    return array;
}

SafeArray* SafeArray::copy() const {
    SafeArray* const other = create(type_, count_);
    for (std::uint32_t i = 0; other && i < count_; ++i) other->put(i, at(i));
    return other;
}

HRESULT SafeArray::destroy() {
    if (locks_) return E_FAIL;
    if (type_ == VT_UNKNOWN)
        for (std::uint32_t i = 0; i < count_; ++i)
            if (IUnknown* const element = *static_cast<IUnknown**>(at(i))) element->Release();
    std::free(data_);
    delete this;
    --livingArrays;
    return S_OK;
}

HRESULT SafeArray::unaccess() {
    if (!locks_) return E_FAIL;
    --locks_;
    return S_OK;
}

HRESULT SafeArray::get(std::uint32_t index, void* element) const {
    if (index >= count_) return E_INVALIDARG;
    std::memcpy(element, at(index), sizeOf(type_));
    if (IUnknown * object; type_ == VT_UNKNOWN && (object = *static_cast<IUnknown**>(element))) object->AddRef();
    return S_OK;
}

HRESULT SafeArray::put(std::uint32_t index, const void* element) {
    if (index >= count_) return E_INVALIDARG;
    if (type_ != VT_UNKNOWN) {
        std::memcpy(at(index), element, sizeOf(type_));
        return S_OK;
    }
    auto& place = *static_cast<IUnknown**>(at(index));
    IUnknown* const before = place;
    place = *static_cast<IUnknown* const*>(element);
    // The new reference is added before the old one is released. Otherwise, putting an object into
    // the place that holds its last reference would destroy it.
    if (place) place->AddRef();
    if (before) before->Release();
    return S_OK;
}

int SafeArray::living() {
    return livingArrays;
}
