#pragma once

#include "text/CString.h"

class OxDbDatabase;

// Names of drawings' files; empty for a new drawing and for null.

// The file that the drawing was read from, else its present one.
CString getDatabaseFileName(const OxDbDatabase* drawing);
// For a drawing that was read from a copy, the file that it stands for.
CString getDatabaseSourceFileName(OxDbDatabase* drawing);
// A name for the source file that fits into any place: the digest of its path, whatever its case.
CString getDatabasePathHash(OxDbDatabase* drawing);

// SHA-1 of a text, 40 upper-case hexadecimal digits; empty for the empty text.
CString makeNameHash(const CString& text);
