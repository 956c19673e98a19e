#include "frame/base/HostProductRegistry.h"

#include "Utils/HostEnvironment.h"
#include "Utils/RegistryValues.h"
#include "frame/base/VyreRegistryInfo.h"
#include "host/OxDbHostApplicationServices.h"
#include "machine/Machine.h"
#include "text/Numbers.h"

// Returns an empty key if there is no host, because the host determines the path.
static RegistryKey productKey(const CString& name, bool user, bool underApplications, bool forWriting = false) {
    const auto* const host = oxdbHostApplicationServices();
    if (!host) return {};
    const RegistryRoot root = user ? HKEY_CURRENT_USER : HKEY_LOCAL_MACHINE;
    const CString path = (user ? host->userRegistryProductRootKey : host->machineRegistryProductRootKey) +
                         (underApplications ? u"\\Applications\\" : u"\\") + name;
    Registry& registry = Machine::current().registry;
    return forWriting ? registry.createKey(root, path) : registry.openKey(root, path, RegistryAccess::Query);
}

bool setHostProductRegistryValue(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t type, std::uint32_t size, const void* data) {
    return productKey(key, user, underApplications, true).setValue(name, type, data, size);
}

bool setHostProductRegistryString(const CString& key, const CString& name, bool user, bool underApplications,
                                  const CString& text) {
    return productKey(key, user, underApplications, true).setText(name, text);
}

bool setHostProductRegistryDword(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t number) {
    return productKey(key, user, underApplications, true).setNumber(name, number);
}

bool getHostProductRegistryValue(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t& type, std::uint32_t& size, void* data) {
    return productKey(key, user, underApplications).queryValue(name, &type, data, size);
}

bool getHostProductRegistryString(const CString& key, const CString& name, bool user, bool underApplications,
                                  CString& text) {
    const auto value = productKey(key, user, underApplications).text(name);
    if (value) text = *value;
    return value.has_value();
}

bool getHostProductRegistryDword(const CString& key, const CString& name, bool user, bool underApplications,
                                 std::uint32_t& number) {
    const auto value = productKey(key, user, underApplications).number(name);
    if (value) number = *value;
    return value.has_value();
}

CString getCurrentProfileKey() {
    const CString& root = VyreRegistryInfo::getUserProductRootKey();
    if (root.IsEmpty()) return {};
    const CString profiles = root + u"\\Profiles";
    return profiles + u"\\" + readRegistryValueString(HKEY_CURRENT_USER, profiles, {});
}

CString getLandXmlPreferencesKey() {
    const CString profile = getCurrentProfileKey();
    return profile.IsEmpty() ? profile : profile + u"\\Preferences\\VyreUiModel\\LandXML";
}

bool setLandXmlPreferenceString(const CString& name, const CString& text) {
    const CString key = getLandXmlPreferencesKey();
    return !key.IsEmpty() && writeRegistryString(HKEY_CURRENT_USER, key, name, text);
}

bool setLandXmlPreferenceDword(const CString& name, bool on) {
    const CString key = getLandXmlPreferencesKey();
    return !key.IsEmpty() && writeRegistryDword(HKEY_CURRENT_USER, key, name, on);
}

int getHostProductKind() {
    static const int kind = hostProductKindOf(VyreFilename(getHostRegistryRoot()).fileName());
    return kind;
}

int hostProductKindOf(const CString& productKey) {
    if (productKey.CompareNoCase(u"QUARN-606348324:24242424") == 0) return 2;
    std::int32_t code = 0, language = 0;
    if (scan(productKey, u"QUARN-%x:%d", &code, &language) == 0) return 0;
    switch (code % 256) {
        case 0:
        case 1:
            return 1;
        case 2:
            return 2;
        case 24:
            return 3;
        default:
            return code == 0x24242424 && language == 24242424;
    }
}
