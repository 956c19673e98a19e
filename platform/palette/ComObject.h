#pragma once

#include <atomic>

#include "machine/Guid.h"
#include "palette/ComBase.h"
#include "palette/OwnedVariant.h"

inline constexpr GUID iidUnknown = {0, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};

// For tests: the ComObjects that are alive.
struct ComObjectCount {
    ComObjectCount() { ++living; }
    ComObjectCount(const ComObjectCount&) = delete;
    ~ComObjectCount() { --living; }
    static int living;
};

// Counts references and answers for its interfaces, each of which has its id as `iid`. New ones start at 0.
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
    // Who makes an object is alone with it, and so is its last holder: they need no atomic step.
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

// A text for the caller to free. Throws E_OUTOFMEMORY.
BSTR newBstr(TextView text);
// The same as a value, in place of nothing: an earlier one isn't cleared.
void putText(VARIANT& value, TextView text);
void putObject(VARIANT& value, IUnknown* object);

// A text that some function hands over.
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
