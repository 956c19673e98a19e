#pragma once

#include "text/CString.h"

// Converts a string to the contents of a multiline text object. If the string contains special characters, written as
// codes such as "\U+00B0", the result also selects a font that has them. This font depends on the user's language.
// Users can choose another one with the setting "DefaultContentFontEscape".
CString formatDefaultMText(const CString& text);
// Converts a string to the contents of a multiline text object. If the string contains special characters, the
// formatting code `fontEscape` selects their font. This code contains a placeholder for the string, such as
// "{\fTahoma;%1!s!}" or "{\fTahoma;%1}".
CString formatDefaultMText(const CString& text, const CString& fontEscape);
