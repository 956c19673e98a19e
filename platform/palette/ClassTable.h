#pragma once

#include <functional>
#include <optional>

#include "machine/Guid.h"
#include "palette/ComBase.h"
#include "text/CString.h"

// The classes whose objects can be made by id, each with a name for programs: "Maker.Class.1". Names compare without
// case. Nothing is loaded to find a class.

inline constexpr HRESULT REGDB_E_CLASSNOTREG = static_cast<HRESULT>(0x80040154);

// The factory's new object, asked for the interface.
HRESULT CoCreateInstance(const GUID& classId, const GUID& interfaceId, void** object);
HRESULT ProgIDFromCLSID(const GUID& classId, CString& programId);
// From a program id, or from a class id in braces; nothing for an unknown name.
std::optional<GUID> classIdOfText(TextView text);

// An earlier class with the id is replaced.
void registerClass(const GUID& classId, const CString& programId, std::function<IUnknown*()> factory);
void withdrawClass(const GUID& classId);
