#pragma once

#include "text/CString.h"

// The host's command line: prints through the one formatter and adds nothing.
void oxutPrint(const CString& text);

template <class... T>
void oxutPrintf(std::u16string_view format, const T&... arguments) {
    CString text;
    text.Format(format, arguments...);
    oxutPrint(text);
}

// Where the printed texts go: standard output, or a handler of the caller's. Answers the handler that was there before.
using CommandLineSink = void (*)(const CString& text);
CommandLineSink setCommandLineSink(CommandLineSink sink);
