#include "Utils/NameValidation.h"

#include "Utils/ModuleText.h"
#include "database/OxDbSymbolUtilities.h"

using Quarn::eInvalidInput;
using Quarn::eOk;
using Quarn::ErrorStatus;

const std::u16string& getInvalidNameCharacters() {
    static const std::u16string characters = u"<>/\\\":;=|,*?`";
    return characters;
}

ErrorStatus isCharInString(char16_t character, TextView set) {
    const bool alwaysGood = character == u'\b' || character == u'.';
    return !alwaysGood && set.find(character) != set.npos ? eInvalidInput : eOk;
}

ErrorStatus validateObjectName(TextView name, TextView ignoredCharacters) {
    CString checked(name);
    int removed = 0;
    for (const char16_t character : ignoredCharacters) removed += checked.Remove(character);
    if (removed) checked.TrimRight();
    const auto* services = OxDbSymbolUtilities::servicesPtr106();
    return services ? services->validateSymbolName(checked, false) : eInvalidInput;
}

bool isValidObjectName(const CString& name) {
    return !name.IsEmpty() && name.GetLength() <= 128 && !validateObjectName(name);
}

ErrorStatus replaceInvalidNameChars(CString& name, TextView characters) {
    if (characters.empty()) return eOk;
    std::u16string replaced = name;
    for (std::size_t at = 0; at < replaced.size();) {
        if (const std::size_t length = OxDbSymbolUtilities::escapeLength(std::u16string_view(replaced).substr(at))) {
            at += length;
            continue;
        }
        if (isCharInString(replaced[at], characters)) replaced[at] = u'_';
        ++at;
    }
    name = replaced;
    return eOk;
}

static constexpr std::uint32_t modifierTexts[] = {20732, 20733, 20734};

ErrorStatus findLayerModifierByName(TextView displayName, std::uint32_t& modifier) {
    for (std::uint32_t value = 0; value < std::size(modifierTexts); ++value) {
        if (vyreText(modifierTexts[value]).CompareNoCase(displayName) != 0) continue;
        modifier = value;
        return eOk;
    }
    return eInvalidInput;
}

ErrorStatus getLayerModifierName(std::uint32_t modifier, CString& displayName) {
    if (modifier >= std::size(modifierTexts)) return eInvalidInput;
    displayName = vyreText(modifierTexts[modifier]);
    return eOk;
}
