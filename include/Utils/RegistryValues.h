#pragma once

#include <vector>

#include "machine/Registry.h"

// Functions that read and write single registry values. The name "(Default)" stands for the value of the key itself.

// Returns an empty string if there is no such value.
CString readRegistryValueString(RegistryRoot root, const CString& key, const CString& name);
// Returns the strings of a list, up to the first empty one. A single string is returned as a list with one entry.
std::vector<CString> readRegistryStrings(RegistryRoot root, const CString& key, const CString& name);
// Read a value of the current user; the first argument is ignored. Return false if there is no such value. For a list,
// the first function returns only the first string.
bool readRegistryString(RegistryRoot, const CString& key, const CString& name, CString& text);
bool readRegistryStringList(RegistryRoot, const CString& key, const CString& name, std::vector<CString>& texts);
// Returns whether any of the value's first 32 bits is set.
bool readRegistryFlag(RegistryRoot root, const CString& key, const CString& name);
// Returns whether the value `name` is the number 1. The value is read from the host's registry key for the current
// user.
bool readHostUserFlag(const CString& name);

// Create the key if it doesn't exist. Return false if the value couldn't be stored.
bool writeRegistryString(RegistryRoot root, const CString& key, const CString& name, const CString& text);
bool writeRegistryDword(RegistryRoot root, const CString& key, const CString& name, std::uint32_t number);
