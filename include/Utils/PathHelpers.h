#pragma once

#include "machine/VyreFilename.h"

// "$" at the start of a path stands for the folder.
CString expandPathVariable(const CString& path, const CString& folder);

// Makes a relative path absolute, from the folder `base`. One that can't be made so stays as it is.
VyreFilename combinePathWithBase(const CString& base, const CString& path);

// A path or file URL, made absolute from the base, or relative to it. One that doesn't lie below the base stays as
// given. False for null, and where no absolute path can be made.
bool resolvePathAgainstBase(const char16_t* base, const char16_t* path, bool makeAbsolute, CString& result);

// From the folder of the working drawing's file. Without such a file the path stays.
CString resolveDrawingRelativePath(const CString& path);
// The file of the same name beside the working drawing.
CString adjustPathToWorkingDrawing(const CString& path);

// Whether the path lies in a folder that the maker's cloud drive keeps in step with others.
bool isInCloudDriveWorkspace(const CString& path);
// Whether the file is a passing copy of the desktop's file synchronisation.
bool isFilebridgeTempFile(const VyreFilename& path);
