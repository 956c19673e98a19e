/*
 * Reads and writes registry values through the current `Machine`. Text and flag readers mostly
 * share `bytesOf`, which fetches raw bytes without checking the value's type, and then interpret
 * these bytes themselves. A missing value therefore looks the same as an empty one.
 */
#include "Utils/RegistryValues.h"

#include <cstring>

#include "machine/Machine.h"

// Returns the stored bytes of a value of any type, or an empty string if there is no such value.
static std::string bytesOf(RegistryRoot root, const CString& path, const CString& name) {
    const RegistryKey key = Machine::current().registry.openKey(root, path);
    // The default value of a key has no name of its own, so it is queried with an empty one.
    const TextView valueName = name == u"(Default)" ? TextView() : TextView(name);
    std::uint32_t size = key ? key.querySize(valueName).value_or(0) : 0;
    std::string bytes(size, '\0');
    // The second query can fail although the first gave a size; clearing keeps the zero bytes from
    // passing as data.
    if (!size || !key.queryValue(valueName, nullptr, bytes.data(), size)) bytes.clear();
    return bytes;
}

std::vector<CString> readRegistryStrings(RegistryRoot root, const CString& key, const CString& name) {
    const std::string bytes = bytesOf(root, key, name);
    // An odd byte at the end is dropped: 5 bytes give 2 units.
    std::u16string units(bytes.size() / sizeof(char16_t), u'\0');
    std::memcpy(units.data(), bytes.data(), units.size() * sizeof(char16_t));

    std::vector<CString> texts;
    // An empty text ends the list: "ab", "cd" and a further terminator give two texts.
    for (std::u16string_view rest = units; !rest.empty() && rest.front();) {
        const std::u16string_view text = rest.substr(0, rest.find(u'\0'));
        texts.push_back(text);
        // The last text may lack its terminator, so the step is limited to what remains.
        rest.remove_prefix(std::min(text.size() + 1, rest.size()));
    }
    return texts;
}

CString readRegistryValueString(RegistryRoot root, const CString& key, const CString& name) {
    const std::vector<CString> texts = readRegistryStrings(root, key, name);
    return texts.empty() ? CString() : texts.front();
}

bool readRegistryString(RegistryRoot, const CString& key, const CString& name, CString& text) {
    const std::vector<CString> texts = readRegistryStrings(HKEY_CURRENT_USER, key, name);
    if (!texts.empty()) text = texts.front();
    return !texts.empty();
}

bool readRegistryStringList(RegistryRoot, const CString& key, const CString& name, std::vector<CString>& texts) {
    // Unlike `readRegistryString`, this empties the caller's variable if nothing is found.
    texts = readRegistryStrings(HKEY_CURRENT_USER, key, name);
    return !texts.empty();
}

bool readRegistryFlag(RegistryRoot root, const CString& key, const CString& name) {
    // Any nonzero byte among the first four sets the flag.
    return bytesOf(root, key, name).substr(0, sizeof(std::uint32_t)).find_first_not_of('\0') != std::string::npos;
}

bool readHostUserFlag(const CString& name) {
    return Machine::current().registry.number(HKEY_CURRENT_USER, u"Software\\Vantoro\\Quarnix", name) == 1u;
}

bool writeRegistryString(RegistryRoot root, const CString& key, const CString& name, const CString& text) {
    return Machine::current().registry.createKey(root, key).setText(name, text);
}

bool writeRegistryDword(RegistryRoot root, const CString& key, const CString& name, std::uint32_t number) {
    return Machine::current().registry.createKey(root, key).setNumber(name, number);
}
