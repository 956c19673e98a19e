#pragma once

#include "text/CString.h"

// Escapes the characters that have a special meaning in multiline text, so that it shows the text as it is. Paragraph
// breaks ("\P") and character codes ("\U+00B0") keep their meaning, and line feeds become paragraph breaks. A caret
// before a brace is removed, and the brace isn't escaped: "^{" becomes "{".
CString escapeMText(const CString& text);
