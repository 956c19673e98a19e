#pragma once

#include <exception>
#include <string>

#include "text/CString.h"

// Thrown in place of ending the process where a test has installed `throwHostAborted`.
class HostAborted : public std::exception {
public:
    explicit HostAborted(const CString& text);
    const char* what() const noexcept override { return utf8_.c_str(); }

    CString text;

private:
    std::string utf8_;
};

using HostAbortHandler = void (*)(const CString& text);

// Prints the text and ends the process; never returns.
[[noreturn]] void oxrx_abort(const char16_t* text);
// Answers the handler that was there before. A handler that returns ends the process all the same.
HostAbortHandler setHostAbortHandler(HostAbortHandler handler);
void throwHostAborted(const CString& text);
