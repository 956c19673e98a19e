#pragma once

#include <cstdint>

#include "text/CString.h"

class OxDbDatabase;

// Texts name a property of a property set by number. Each drawing records which path, "Definition:Property", a number
// stands for (VyreDbUsedPropertySetPathHost, which these are defined with).

// Empty, or 0, for what the drawing hasn't recorded.
CString getPropertySetPath(OxDbDatabase* drawing, std::uint32_t index);
std::uint32_t getPropertySetPathIndex(OxDbDatabase* drawing, const CString& path);
// Records it where need be.
std::uint32_t enterPropertySetPath(OxDbDatabase* drawing, const CString& path);
