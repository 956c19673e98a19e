#pragma once

#include <cstdint>

// Shows an internal check that failed. 1: go on; 2: the caller breaks into the debugger. With Shift the user silences
// this place of the source for the rest of the process.
int showAssertDialog(const char16_t* unused, const char16_t* message, const char16_t* unusedToo, const char16_t* file,
                     std::uint32_t line);
