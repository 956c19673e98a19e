#pragma once

#include <vector>

#include "machine/Registry.h"

// Single values of the registry, by root, key and name. "(Default)" names the key's own value.

// Empty without the value.
CString readRegistryValueString(RegistryRoot root, const CString& key, const CString& name);
// A list's texts up to the first empty one; a plain text is a list of one.
std::vector<CString> readRegistryStrings(RegistryRoot root, const CString& key, const CString& name);
// Of the user's root, whatever root is named: the first text, or all of them. False when there is none.
bool readRegistryString(RegistryRoot, const CString& key, const CString& name, CString& text);
bool readRegistryStringList(RegistryRoot, const CString& key, const CString& name, std::vector<CString>& texts);
// Whether the value's first 32 bits are not 0.
bool readRegistryFlag(RegistryRoot root, const CString& key, const CString& name);
// Whether a number of the host's user key equals 1.
bool readHostUserFlag(const CString& name);

// Make the key when it's missing. False when nothing was stored.
bool writeRegistryString(RegistryRoot root, const CString& key, const CString& name, const CString& text);
bool writeRegistryDword(RegistryRoot root, const CString& key, const CString& name, std::uint32_t number);
