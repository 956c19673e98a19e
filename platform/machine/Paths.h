#pragma once

#include <string>
#include <string_view>

#include "text/CString.h"

// The one place where paths of the system become files of the machine.
//
// Inside the system a path is text with a drive letter and backslashes; "/" counts as "\".
//
//     "Z:\x\y"             /x/y
//     "\x\y"               the same
//     "C:\x\y"             x/y in the folder "C" of the data folder; so for every other letter
//     "\\server\share\x"   server/share/x in its folder "UNC"
//     "x\y"                below the current folder
//
// "." and ".." are resolved as text and never lead above the drive's root. Existing names are found whatever their
// case; a new file gets its name as written.

// In UTF-8, for everything that opens files. Empty for a path that can name nothing: the empty one, and one that holds
// a null character.
std::string toMachinePath(TextView path);

// The way back prefers the drive folders, else it gives "Z:\…".
CString fromMachinePath(std::string_view machinePath);
