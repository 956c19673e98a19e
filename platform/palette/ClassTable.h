#pragma once

#include <functional>
#include <optional>

#include "machine/Guid.h"
#include "palette/ComBase.h"
#include "text/CString.h"

// The COM classes whose objects can be created by class id. Each class also has a program id such as "Maker.Class.1",
// whose case is ignored. Classes must be registered before: no library is loaded to find them.

inline constexpr HRESULT REGDB_E_CLASSNOTREG = static_cast<HRESULT>(0x80040154);

// Creates an object of the class and returns its interface with the given id.
HRESULT CoCreateInstance(const GUID& classId, const GUID& interfaceId, void** object);
HRESULT ProgIDFromCLSID(const GUID& classId, CString& programId);
// Accepts a program id, or a class id in braces. Returns no value if there is no such class.
std::optional<GUID> classIdOfText(TextView text);

// Replaces the class that was registered with the same id, if there is one.
void registerClass(const GUID& classId, const CString& programId, std::function<IUnknown*()> factory);
void unregisterComClass(const GUID& classId);
