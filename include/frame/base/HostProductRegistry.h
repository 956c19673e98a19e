#pragma once

#include "machine/Registry.h"

// Functions that store the product's values below the host's registry keys, either for the current user or for the
// machine.

// Write and read values below the host's product key, or with `underApplications` below its subkey "Applications". A
// missing key is created for writing. Return whether the value was written or read. If reading fails, the output
// arguments are left unchanged.
bool setHostProductRegistryValue(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t type, std::uint32_t size, const void* data);
bool setHostProductRegistryString(const CString& key, const CString& name, bool user, bool underApplications,
                                  const CString& text);
bool setHostProductRegistryDword(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t number);
// Before the call, `size` is the size of the buffer. Afterwards, it is the size of the value.
bool getHostProductRegistryValue(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t& type, std::uint32_t& size, void* data);
bool getHostProductRegistryString(const CString& key, const CString& name, bool user, bool underApplications,
                                  CString& text);
bool getHostProductRegistryDword(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t& number);

// Return keys below HKEY_CURRENT_USER, or an empty string if the host hasn't set its registry root yet.
CString getCurrentProfileKey();
CString getLandXmlPreferencesKey();
// Store a value in the user's current profile. Return false if that fails.
bool setLandXmlPreferenceString(const CString& name, const CString& text);
bool setLandXmlPreferenceDword(const CString& name, bool on);

// Returns the edition of the host: 0, 1, 2 or 3. It is determined once, from the product code in the host's registry
// key. The editions 1 and 3 have attributes for land development.
int getHostProductKind();
// Expects the last part of the key, such as "QUARN-7101:409".
int hostProductKindOf(const CString& productKey);
