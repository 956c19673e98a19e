#pragma once

#include "runtime/ErrorStatus.h"
#include "text/CString.h"

// Checks of names for styles, layers, labels and other objects. Such names must be valid for the host too.

// Returns the characters < > / \ " : ; = | , * ? `
const std::u16string& getInvalidNameCharacters();
// Returns `eInvalidInput` if the set contains the character, or else 0. For a full stop and a backspace, the result is
// always 0.
Quarn::ErrorStatus isCharInString(char16_t character, TextView set);
inline Quarn::ErrorStatus isValidNameCharacter(char16_t character) {
    return isCharInString(character, getInvalidNameCharacters());
}
// Removes the ignored characters from the name, and lets the host check the rest. Returns 0 if the name is valid.
Quarn::ErrorStatus validateObjectName(TextView name, TextView ignoredCharacters = {});
// Returns whether the name has 1 to 128 characters and is valid for the host.
bool isValidObjectName(const CString& name);
// Replaces each character that is in the set by "_". Escape sequences of the host, such as "\M+1A2B3", are left
// unchanged.
Quarn::ErrorStatus replaceInvalidNameChars(CString& name, TextView characters);

// Convert between a layer modifier and the name that users see for it. A generated layer name consists of a base name
// and an additional string. The modifier determines where that string is added: 0 nowhere, 1 before the base name, 2
// after it. Fail with `eInvalidInput` if the modifier or the name is unknown.
Quarn::ErrorStatus findLayerModifierByName(TextView displayName, std::uint32_t& modifier);
Quarn::ErrorStatus getLayerModifierName(std::uint32_t modifier, CString& displayName);
