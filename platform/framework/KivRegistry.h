#pragma once

#include "machine/Registry.h"

// A key of the registry and where it lies: below the user's root for scope 1, below the machine's for any other.
class KivRegistryInfo {
public:
    static constexpr int userScope = 1;

    explicit KivRegistryInfo(const CString& key, int scope = userScope) : key_(key), scope_(scope) {}
    virtual ~KivRegistryInfo() = default;

    const CString& key() const { return key_; }
    int scope() const { return scope_; }
    void setScope(int scope) { scope_ = scope; }

    // The key, or one below it, in the scope; none when it isn't there.
    RegistryKey open(RegistryAccess access, TextView subKey = {}) const;
    // Makes the key when it's missing.
    bool writeDefault(TextView valueName, TextView text, TextView subKey = {}) const;

private:
    CString path(TextView subKey) const;
    RegistryRoot root() const { return scope_ == userScope ? HKEY_CURRENT_USER : HKEY_LOCAL_MACHINE; }

    CString key_;
    int scope_;
};

// Defaults for a key's values: what the applications' own tables of defaults stand on.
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
