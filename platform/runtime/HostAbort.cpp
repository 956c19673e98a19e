#include "runtime/HostAbort.h"

#include <unicode/unistr.h>

#include <cstdio>
#include <cstdlib>
#include <utility>

namespace {

void printText(const CString& text) {
    std::fprintf(stderr, "%s\n", HostAborted(text).what());
}

HostAbortHandler handler = printText;

}  // namespace

HostAborted::HostAborted(const CString& text) : text(text) {
    icu::UnicodeString(text.GetString(), text.GetLength()).toUTF8String(utf8_);
}

void oxrx_abort(const char16_t* text) {
    handler(text);
    std::abort();
}

HostAbortHandler setHostAbortHandler(HostAbortHandler newHandler) {
    return std::exchange(handler, newHandler ? newHandler : printText);
}

void throwHostAborted(const CString& text) {
    throw HostAborted(text);
}
