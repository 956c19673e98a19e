#pragma once

#include "runtime/ErrorStatus.h"
#include "text/CString.h"

// Names of styles, layers, labels and the like, which must also be good names for the host.

// < > / \ " : ; = | , * ? `
const std::u16string& getInvalidNameCharacters();
// `eInvalidInput` when the character is in the set, else 0. Never `eInvalidInput` for a full stop and a backspace.
Quarn::ErrorStatus isCharInString(char16_t character, TextView set);
inline Quarn::ErrorStatus isValidNameCharacter(char16_t character) {
    return isCharInString(character, getInvalidNameCharacters());
}
// The host's verdict on the name without the ignored characters; 0 for a good one.
Quarn::ErrorStatus validateObjectName(TextView name, TextView ignoredCharacters = {});
// 1 to 128 characters that the host takes.
bool isValidObjectName(const CString& name);
// Puts "_" in place of each character of the set. The host's escapes, such as "\M+1A2B3", stay whole.
Quarn::ErrorStatus replaceInvalidNameChars(CString& name, TextView characters);

// Where a modifier stands in a generated layer name: 0 nowhere, 1 before the base name, 2 behind it. Users see these
// by name; `eInvalidInput` for an unknown one.
Quarn::ErrorStatus findLayerModifierByName(TextView displayName, std::uint32_t& modifier);
Quarn::ErrorStatus getLayerModifierName(std::uint32_t modifier, CString& displayName);
