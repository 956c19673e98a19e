#pragma once

#include <exception>
#include <string>

#include "text/CString.h"

// Thrown instead of ending the process if a test has set `throwHostAborted` as the handler.
class HostAborted : public std::exception {
public:
    explicit HostAborted(const CString& text);
    const char* what() const noexcept override { return utf8_.c_str(); }

    CString text;

private:
    std::string utf8_;
};

using HostAbortHandler = void (*)(const CString& text);

// Calls the handler, which prints the text by default, and ends the process.
[[noreturn]] void oxrx_abort(const char16_t* text);
// Sets the function that `oxrx_abort` calls, and returns the previous one. The process also ends if this function
// returns.
HostAbortHandler setHostAbortHandler(HostAbortHandler handler);
void throwHostAborted(const CString& text);
