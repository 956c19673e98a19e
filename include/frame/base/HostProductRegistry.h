#pragma once

#include "machine/Registry.h"

// What the product keeps under the host's own keys: of the user, or of the machine.

// A key below the host's product key or, with `underApplications`, below its "Applications". A missing one is made for
// writing. The answers say whether the value was stored, or read; outputs change only with the latter.
bool setHostProductRegistryValue(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t type, std::uint32_t size, const void* data);
bool setHostProductRegistryString(const CString& key, const CString& name, bool user, bool underApplications,
                                  const CString& text);
bool setHostProductRegistryDword(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t number);
// `size` is the buffer's on the way in and the value's on the way out.
bool getHostProductRegistryValue(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t& type, std::uint32_t& size, void* data);
bool getHostProductRegistryString(const CString& key, const CString& name, bool user, bool underApplications,
                                  CString& text);
bool getHostProductRegistryDword(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t& number);

// Keys below the user's root; empty while the host can't name its own.
CString getCurrentProfileKey();
CString getLandXmlPreferencesKey();
// In the present profile. False when nothing was stored.
bool setLandXmlPreferenceString(const CString& name, const CString& text);
bool setLandXmlPreferenceDword(const CString& name, bool on);

// Which edition of the host this is, by the product code in its key: 0, 1, 2 or 3. Found out once. Land attributes are
// for 1 and 3.
int getHostProductKind();
// Of a key's last element, such as "QUARN-7101:409".
int hostProductKindOf(const CString& productKey);
