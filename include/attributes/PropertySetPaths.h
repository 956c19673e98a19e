#pragma once

#include <cstdint>
#include <map>

#include "text/CString.h"

class OxDbDatabase;

// Texts name a property of a property set by number. Each drawing keeps which path, "Definition:Property", a number
// stands for.
using VyrePropertySetPaths = std::map<CString, std::uint32_t>;

// Empty, or 0, for what the drawing hasn't recorded.
CString getPropertySetPath(OxDbDatabase* drawing, std::uint32_t index);
std::uint32_t getPropertySetPathIndex(OxDbDatabase* drawing, const CString& path);

// The property sets install what reads a drawing's record when they start; the former reader comes back. Before that,
// no drawing has one.
using VyrePropertySetPathsReader = VyrePropertySetPaths (*)(OxDbDatabase* drawing);
VyrePropertySetPathsReader setPropertySetPathsReader(VyrePropertySetPathsReader reader);
