#pragma once

#include <atomic>

#include "machine/Guid.h"
#include "palette/ComBase.h"
#include "palette/OwnedVariant.h"

inline constexpr GUID iidUnknown = {0, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};

// For tests: counts the `ComObject`s that exist.
struct ComObjectCount {
    ComObjectCount() { ++living; }
    ComObjectCount(const ComObjectCount&) = delete;
    ~ComObjectCount() { --living; }
    static int living;
};

// Base class of COM objects. It counts references and implements `QueryInterface` for the given interfaces, each of
// which has its id as `iid`. A new object has no references yet, so put it into a `ComPointer`:
//
//     class Source : public ComObject<IPropertySource> { … };
//     ComPointer<IPropertySource> source(new Source);
template <class First, class... Others>
class ComObject : public First, public Others..., private ComObjectCount {
public:
    HRESULT QueryInterface(const GUID& id, void** object) override {
        if (!object) return E_POINTER;
        *object = nullptr;
        if (id == First::iid || id == iidUnknown) *object = static_cast<First*>(this);
        ((id == Others::iid ? void(*object = static_cast<Others*>(this)) : void()), ...);
        if (!*object) return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }
    // Adding the first reference and releasing the last one need no atomic operation, because no other thread can have
    // a reference at that time.
    std::uint32_t AddRef() override {
        if (references_.load(std::memory_order_relaxed)) return ++references_;
        references_.store(1, std::memory_order_relaxed);
        return 1;
    }
    std::uint32_t Release() override {
        const std::uint32_t left = references_.load(std::memory_order_acquire) == 1 ? 0 : --references_;
        if (!left) delete this;
        return left;
    }

protected:
    ComObject() = default;
    virtual ~ComObject() = default;

private:
    std::atomic<std::uint32_t> references_ = 0;
};

// Returns a new string, which the caller must free. Throws `E_OUTOFMEMORY`.
BSTR newBstr(TextView text);
// Set the value to a new string or to an object. The former value isn't cleared.
void putText(VARIANT& value, TextView text);
void putObject(VARIANT& value, IUnknown* object);

// Owns a string that a function returns through a pointer.
class OwnedBstr {
public:
    OwnedBstr() = default;
    OwnedBstr(const OwnedBstr&) = delete;
    OwnedBstr& operator=(const OwnedBstr&) = delete;
    ~OwnedBstr() { SysFreeString(text_); }

    BSTR* out() {
        SysFreeString(text_);
        text_ = nullptr;
        return &text_;
    }
    BSTR get() const { return text_; }
    CString text() const { return viewOfBstr(text_); }

private:
    BSTR text_ = nullptr;
};
