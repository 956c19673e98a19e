#pragma once

#include <cstdint>

// Reports a failed internal check to the user. Returns 1 if the program should continue, or 2 if the caller should
// break into the debugger. If the user holds Shift while clicking OK, this source line isn't reported again in this
// process.
int showAssertDialog(const char16_t* unused, const char16_t* message, const char16_t* unusedToo, const char16_t* file,
                     std::uint32_t line);
