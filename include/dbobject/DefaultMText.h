#pragma once

#include "text/CString.h"

// Converts one of the module's default strings to multiline text. If the string contains characters that only some
// fonts have, written as "\U+00B0", it gets a font that suits the user's language. Users can choose another font by the
// setting "DefaultContentFontEscape".
CString formatDefaultMText(const CString& text);
// `fontEscape` is the code that selects the font. "%1!s!" or "%1" in it is replaced by the text.
CString formatDefaultMText(const CString& text, const CString& fontEscape);
