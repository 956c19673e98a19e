#pragma once

#include <cstdint>
#include <exception>
#include <utility>

struct GUID;

// Results of COM calls: negative means failure.
using HRESULT = std::int32_t;

inline constexpr HRESULT S_OK = 0;
inline constexpr HRESULT S_FALSE = 1;
inline constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001);
inline constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002);
inline constexpr HRESULT E_POINTER = static_cast<HRESULT>(0x80004003);
inline constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005);
inline constexpr HRESULT E_OUTOFMEMORY = static_cast<HRESULT>(0x8007000E);
inline constexpr HRESULT E_INVALIDARG = static_cast<HRESULT>(0x80070057);
// Of values: no such conversion, no such type, and a number too big for its type.
inline constexpr HRESULT DISP_E_TYPEMISMATCH = static_cast<HRESULT>(0x80020005);
inline constexpr HRESULT DISP_E_BADVARTYPE = static_cast<HRESULT>(0x80020008);
inline constexpr HRESULT DISP_E_OVERFLOW = static_cast<HRESULT>(0x8002000A);

// An object that deletes itself when the last reference is given back. Both counts answer the new number.
class IUnknown {
public:
    virtual HRESULT QueryInterface(const GUID& interfaceId, void** object) = 0;
    virtual std::uint32_t AddRef() = 0;
    virtual std::uint32_t Release() = 0;

protected:
    ~IUnknown() = default;
};

// What a failing call throws where its answer is something else than an HRESULT.
class _com_error : public std::exception {
public:
    explicit _com_error(HRESULT error) : error_(error) {}
    HRESULT Error() const noexcept { return error_; }
    const char* what() const noexcept override { return "COM error"; }

private:
    HRESULT error_;
};

// Throws for a failure.
inline void checkResult(HRESULT result) {
    if (result < 0) throw _com_error(result);
}

// One reference to an object, given back in the end. Calls through an empty one throw E_POINTER.
template <class T>
class ComPointer {
public:
    ComPointer() = default;
    explicit ComPointer(T* object) : object_(object) {
        if (object_) object_->AddRef();
    }
    ComPointer(const ComPointer& other) : ComPointer(other.object_) {}
    ComPointer(ComPointer&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    ComPointer& operator=(ComPointer other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }
    ~ComPointer() {
        if (object_) object_->Release();
    }

    T* get() const { return object_; }
    explicit operator bool() const { return object_; }
    T* operator->() const { return object_ ? object_ : throw _com_error(E_POINTER); }

    // For functions that hand over a reference.
    void** out() {
        *this = ComPointer();
        return reinterpret_cast<void**>(&object_);
    }
    // The object by another interface; empty when it has none of that kind.
    template <class Other>
    ComPointer<Other> query(const GUID& interfaceId) const {
        ComPointer<Other> other;
        if (object_) object_->QueryInterface(interfaceId, other.out());
        return other;
    }

private:
    T* object_ = nullptr;
};

// S_OK the first time on a thread, then S_FALSE. Whoever got S_OK ends it.
HRESULT CoInitialize();
void CoUninitialize();
// Does nothing: nothing is loaded for COM objects here.
void CoFreeUnusedLibraries();

// For tests: whether this thread has started.
bool isCoInitialized();
