#pragma once

#include "text/CString.h"

// Escapes the characters that have a special meaning in multiline text, such as braces, so that users see these
// characters. Paragraph breaks ("\P") and character codes ("\U+00B0") aren't escaped. Line feeds become paragraph
// breaks.
//
// A caret before a brace or a backslash is removed, and the character after the caret isn't escaped: "^{" becomes "{".
CString escapeMText(const CString& text);

// Escapes the path of a file. Here "\P" isn't a paragraph break, so "C:\Plans" becomes "C:\\Plans".
CString escapeMTextPath(const CString& path);
