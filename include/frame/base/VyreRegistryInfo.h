#pragma once

#include "framework/KivRegistry.h"

class VyreRegistryInfo : public KivRegistryInfo {
public:
    using KivRegistryInfo::KivRegistryInfo;

    // Returns the host's product key below HKEY_CURRENT_USER, or an empty string if the host hasn't set its registry
    // root yet.
    static const CString& getUserProductRootKey();

    // Returns the value of the current user or, if there is none, the value in this object's scope, or else the
    // default. If the registry type of the string requires it, environment variables in it are expanded. Returns an
    // empty string if the value isn't a string.
    CString getString(const CString& subKey, const CString& name, const CString& defaultText, bool writeDefault);
};

class VyreRegDefsUser : public KivRegDefsUser {
public:
    using KivRegDefsUser::KivRegDefsUser;
};

class VyreRegDefsUi : public KivRegDefsUi {
public:
    using KivRegDefsUi::KivRegDefsUi;
};
