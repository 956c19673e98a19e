#pragma once

#include "text/CString.h"

// Text as it must stand in multiline text to be read as it is. "^{" and "^}" already say so there and become "{" and
// "}"; breaks ("\P") and codes of characters ("\U+00B0") pass, and line feeds become breaks.
CString escapeMText(const CString& text);
