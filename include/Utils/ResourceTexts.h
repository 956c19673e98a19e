#pragma once

#include "text/CString.h"

// Texts of a module that is named by its file. The file is read as data; nothing in it ever runs.

// Empty when the file, or the text in it, is missing.
CString loadStringFromModuleFile(const CString& moduleFile, std::uint32_t id);
// A text that is only a number, not 0, may stand for the module's text of that id; any other stands for itself.
CString resolveResourceTextFromFile(const CString& moduleFile, const CString& text);
