#pragma once

#include <cstdint>

// Tell the user something, without a caption, through the product's message hook (`VyreBaseServices::setHook`), and
// answer what that does. 1 while there is no hook, 0 while the module isn't running.
std::uint32_t showInformationMessage(const char16_t* text);
std::uint32_t showErrorMessage(const char16_t* text);
