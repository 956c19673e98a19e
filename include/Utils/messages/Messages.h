#pragma once

#include <cstdint>

// Show a message to the user, without a caption. They call the function that the user interface has set by
// `VyreBaseServices::setHook`, and return its result. If there is no such function, the result is 1. If the module
// isn't running, it is 0.
std::uint32_t showInformationMessage(const char16_t* text);
std::uint32_t showErrorMessage(const char16_t* text);
