#pragma once

#include <cstdint>

// Results of COM calls: negative means failure.
using HRESULT = std::int32_t;

inline constexpr HRESULT S_OK = 0;
inline constexpr HRESULT S_FALSE = 1;
inline constexpr HRESULT E_FAIL = static_cast<HRESULT>(0x80004005);

// S_OK the first time on a thread, then S_FALSE. Whoever got S_OK ends it.
HRESULT CoInitialize();
void CoUninitialize();
// Nothing is loaded for COM objects here; the requests are only counted.
void CoFreeUnusedLibraries();

// For tests: what the next start answers; whether this thread has started; how often libraries were freed.
void failNextCoInitialize(HRESULT result);
bool isCoInitialized();
int coFreeRequests();
