#pragma once

#include <cstdint>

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

// S_OK the first time on a thread, then S_FALSE. Whoever got S_OK ends it.
HRESULT CoInitialize();
void CoUninitialize();
// Nothing is loaded for COM objects here; the requests are only counted.
void CoFreeUnusedLibraries();

// For tests: what the next start answers; whether this thread has started; how often libraries were freed.
void failNextCoInitialize(HRESULT result);
bool isCoInitialized();
int coFreeRequests();
