#pragma once

#include <cstdint>

#include "text/CString.h"

class OxDbDatabase;

// Property-field codes in text identify a property of a property set by a number. Each drawing stores the path for each
// number, in the form "Definition:Property". These functions are defined in
// references/VyreDbUsedPropertySetPathHost.cpp.

// Return an empty string or 0 if the drawing has no entry for the number or the path.
CString getPropertySetPath(OxDbDatabase* drawing, std::uint32_t index);
std::uint32_t getPropertySetPathIndex(OxDbDatabase* drawing, const CString& path);
// Returns the number of the path, and adds the path to the drawing if it isn't there yet. When the drawing is saved, a
// path is left out if it has no property and no text refers to it.
std::uint32_t findOrAddPropertySetPath(OxDbDatabase* drawing, const CString& path);
