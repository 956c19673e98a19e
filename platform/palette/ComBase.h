#pragma once

#include <cstdint>
#include <exception>
#include <utility>

struct GUID;

// The result of a COM call. Negative numbers are failures.
using HRESULT = std::int32_t;

inline constexpr HRESULT S_OK = 0;
inline constexpr HRESULT S_FALSE = 1;
inline constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001);
inline constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002);
inline constexpr HRESULT E_POINTER = static_cast<HRESULT>(0x80004003);
inline constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005);
inline constexpr HRESULT E_OUTOFMEMORY = static_cast<HRESULT>(0x8007000E);
inline constexpr HRESULT E_INVALIDARG = static_cast<HRESULT>(0x80070057);
// Failures of conversions: there is no such conversion, the type is unknown, or the number is too large for the type.
inline constexpr HRESULT DISP_E_TYPEMISMATCH = static_cast<HRESULT>(0x80020005);
inline constexpr HRESULT DISP_E_BADVARTYPE = static_cast<HRESULT>(0x80020008);
inline constexpr HRESULT DISP_E_OVERFLOW = static_cast<HRESULT>(0x8002000A);

// Base of all COM objects. An object deletes itself when its last reference is released. `AddRef` and `Release` return
// the new number of references.
class IUnknown {
public:
    virtual HRESULT QueryInterface(const GUID& interfaceId, void** object) = 0;
    virtual std::uint32_t AddRef() = 0;
    virtual std::uint32_t Release() = 0;

protected:
    ~IUnknown() = default;
};

// The exception for failures in functions that don't return an `HRESULT`.
class _com_error : public std::exception {
public:
    explicit _com_error(HRESULT error) : error_(error) {}
    HRESULT Error() const noexcept { return error_; }
    const char* what() const noexcept override { return "COM error"; }

private:
    HRESULT error_;
};

// Throws if the result is a failure.
inline void checkResult(HRESULT result) {
    if (result < 0) throw _com_error(result);
}

// Holds a reference to an object and releases it at the end. Calls through an empty pointer throw `E_POINTER`.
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

    // For functions that return a reference through a pointer. Releases the present object first.
    void** out() {
        *this = ComPointer();
        return reinterpret_cast<void**>(&object_);
    }
    // Returns the object's interface with that id, or an empty pointer if the object doesn't have it.
    template <class Other>
    ComPointer<Other> query(const GUID& interfaceId) const {
        ComPointer<Other> other;
        if (object_) object_->QueryInterface(interfaceId, other.out());
        return other;
    }

private:
    T* object_ = nullptr;
};

// Returns `S_OK` at the first call on a thread, and `S_FALSE` at later calls. Only the caller that got `S_OK` must call
// `CoUninitialize`.
HRESULT CoInitialize();
void CoUninitialize();
// Does nothing, because no libraries are loaded for COM objects here.
void CoFreeUnusedLibraries();

// For tests: returns whether COM is initialized on this thread.
bool isCoInitialized();
