#pragma once

#include "editor/SystemVariables.h"

// The host's system variables, by name. False, and no change, for one that can't be read: an unknown one, one of
// another type, and any while the host's core library is missing.
//
// With `useCache`, the variables that are asked for while drawing are read once and kept, until `refreshCachedSysVar`.

bool readSysVar(const CString& name, ResbufChain& value, bool useCache = false);
inline bool getSysVarResbuf(const CString& name, ResbufChain& value, bool useCache = false) {
    return readSysVar(name, value, useCache);
}
bool getSysVarInt16(const CString& name, std::int16_t& value, bool useCache = false);
bool getSysVarInt32(const CString& name, std::int32_t& value, bool useCache = false);
bool getSysVarInt64(const CString& name, std::int64_t& value, bool useCache = false);
bool getSysVarReal(const CString& name, double& value, bool useCache = false);
bool getSysVarString(const CString& name, CString& value, bool useCache = false);
// Whether a number isn't 0. For a text it answers true and leaves `value` alone.
bool getSysVarBool(const CString& name, bool& value, bool useCache = false);

// After a kept variable was changed.
void refreshCachedSysVar(const CString& name);
