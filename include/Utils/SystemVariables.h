#pragma once

#include "editor/SystemVariables.h"

// Functions that read system variables of the host by name. They return false and leave `value` unchanged if the
// variable is unknown, if it has another type, or if the host's core library isn't loaded.
//
// With `useCache`, the few variables that are often read while drawing are cached, until `refreshCachedSysVar` is
// called.

bool readSysVar(const CString& name, ResbufChain& value, bool useCache = false);
inline bool getSysVarResbuf(const CString& name, ResbufChain& value, bool useCache = false) {
    return readSysVar(name, value, useCache);
}
bool getSysVarInt16(const CString& name, std::int16_t& value, bool useCache = false);
bool getSysVarInt32(const CString& name, std::int32_t& value, bool useCache = false);
bool getSysVarInt64(const CString& name, std::int64_t& value, bool useCache = false);
bool getSysVarReal(const CString& name, double& value, bool useCache = false);
bool getSysVarString(const CString& name, CString& value, bool useCache = false);
// Returns whether the number isn't 0. If the variable is a string, returns true and leaves `value` unchanged.
bool getSysVarBool(const CString& name, bool& value, bool useCache = false);

// Must be called after a cached variable was changed.
void refreshCachedSysVar(const CString& name);
