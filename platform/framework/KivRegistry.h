#pragma once

#include "machine/Registry.h"

// The path of a registry key. It is below the user's root for scope 1, and below the machine's root for any other
// scope.
class KivRegistryInfo {
public:
    static constexpr int userScope = 1;

    explicit KivRegistryInfo(const CString& key, int scope = userScope) : key_(key), scope_(scope) {}
    virtual ~KivRegistryInfo() = default;

    const CString& key() const { return key_; }
    int scope() const { return scope_; }
    void setScope(int scope) { scope_ = scope; }

    // Opens the key or one of its subkeys. The result is empty if there is no such key.
    RegistryKey open(RegistryAccess access, TextView subKey = {}) const;
    // Writes a value, and creates the key if it is missing.
    bool writeDefault(TextView valueName, TextView text, TextView subKey = {}) const;

private:
    CString path(TextView subKey) const;
    RegistryRoot root() const { return scope_ == userScope ? HKEY_CURRENT_USER : HKEY_LOCAL_MACHINE; }

    CString key_;
    int scope_;
};

// Default values of a registry key. Base class of the applications' own tables of defaults.
class KivRegDefs {
public:
    explicit KivRegDefs(const CString& key = {}, const CString& section = {}) : key(key), section(section) {}
    virtual ~KivRegDefs() = default;

    const CString key, section;
};

class KivRegDefsUser : public KivRegDefs {
public:
    using KivRegDefs::KivRegDefs;
    virtual void beginDefaults() {}
    virtual void addDefaults() {}
    virtual void endDefaults() {}
};

class KivRegDefsUi : public KivRegDefs {
public:
    using KivRegDefs::KivRegDefs;
};
