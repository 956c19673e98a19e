#pragma once

#include "framework/KivRegistry.h"

class VyreRegistryInfo : public KivRegistryInfo {
public:
    using KivRegistryInfo::KivRegistryInfo;

    // The host's product key below the user's root; empty until the host can name it.
    static const CString& getUserProductRootKey();

    // The user's value comes before the one in this object's own scope, and both before the default. Variables in the
    // text are expanded where its type asks for it. A value that is no text gives the empty one.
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
