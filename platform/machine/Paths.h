#pragma once

#include <string>
#include <string_view>

#include "text/CString.h"

// Converts between the paths that the whole system uses, such as "C:\x\y", and machine paths, which open files on the
// real machine. All code that accesses files converts their paths here.
//
// A path has a drive letter and backslashes; "/" is treated as "\".
//
//     "Z:\x\y"             /x/y
//     "\x\y"               the same
//     "C:\x\y"             x/y in the folder "C" of `Machine::dataFolder`; other letters likewise
//     "\\server\share\x"   server/share/x in the folder "UNC" of `Machine::dataFolder`
//     "x\y"                relative to the current folder
//
// "." and ".." are resolved without looking at the disk, and never lead above the drive's root. Existing files are
// found regardless of case. A new file gets its name exactly as written.

// Returns the machine path in UTF-8. Returns an empty string if the path is empty or contains a null character.
std::string toMachinePath(TextView path);

// Converts a machine path back. Returns a path with the letter of its drive if it is in a drive's folder, otherwise
// "Z:\…".
CString fromMachinePath(std::string_view machinePath);
