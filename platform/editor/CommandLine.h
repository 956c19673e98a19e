#pragma once

#include "text/CString.h"

// Print on the host's command line. Nothing is added to the text, not even a line break.
void oxutPrint(const CString& text);

template <class... T>
void oxutPrintf(std::u16string_view format, const T&... arguments) {
    CString text;
    text.Format(format, arguments...);
    oxutPrint(text);
}

// The function that receives all printed text. By default, it writes to standard output, and null restores this
// default. `setCommandLineSink` returns the former function.
using CommandLineSink = void (*)(const CString& text);
CommandLineSink setCommandLineSink(CommandLineSink sink);
