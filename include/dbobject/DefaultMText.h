#pragma once

#include "text/CString.h"

// Turns a default text of the module into multiline text. One with characters that only some fonts have ("\U+00B0") is
// set in a font of the user's language, or as the user setting "DefaultContentFontEscape" says.
CString formatDefaultMText(const CString& text);
// "%1!s!" or "%1" in the escape stands for the text.
CString formatDefaultMText(const CString& text, const CString& fontEscape);
