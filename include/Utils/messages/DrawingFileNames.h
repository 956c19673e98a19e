#pragma once

#include "text/CString.h"

class OxDbDatabase;

// Functions that return file names of drawings. The result is empty if the drawing is null or has never been saved.

// Returns the file from which the drawing was read, or else its current file.
CString getDatabaseFileName(const OxDbDatabase* drawing);
// Returns the drawing's file. If the drawing was read from a copy, returns the original file.
CString getDatabaseSourceFileName(OxDbDatabase* drawing);
// Returns a hash of the path that `getDatabaseSourceFileName` returns. It can be part of any name. Case is ignored.
CString getDatabasePathHash(OxDbDatabase* drawing);

// Returns the SHA-1 hash of the UTF-16 text as 40 hexadecimal digits in upper case, or an empty string for an empty
// text.
CString makeNameHash(const CString& text);
