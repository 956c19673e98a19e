#pragma once

#include "machine/VyreFilename.h"

// If the path begins with "$", replaces this character by the folder.
CString expandPathVariable(const CString& path, const CString& folder);

// Makes a relative path absolute, starting from the folder `base`. Returns the path unchanged if that isn't possible.
VyreFilename combinePathWithBase(const CString& base, const CString& path);

// Converts a path or a file URL to an absolute path, or to a path relative to `base`. In the second case, a path
// outside `base` is returned unchanged. Returns false if an argument is null or if no absolute path can be formed.
bool resolvePathAgainstBase(const char16_t* base, const char16_t* path, bool makeAbsolute, CString& result);

// Makes a relative path absolute, starting from the folder of the working drawing. If the working drawing has no file,
// returns the path unchanged.
CString resolveDrawingRelativePath(const CString& path);
// Returns the path of the file with the same name in the folder of the working drawing. If the working drawing has no
// file, returns the path unchanged.
CString adjustPathToWorkingDrawing(const CString& path);

// Returns whether the path is in a folder that the vendor's cloud drive synchronises.
bool isInCloudDriveWorkspace(const CString& path);
// Returns whether the file is a temporary copy made by the vendor's program for file synchronisation.
bool isFilebridgeTempFile(const VyreFilename& path);
