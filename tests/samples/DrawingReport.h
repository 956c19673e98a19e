#pragma once

#include <iosfwd>

#include "support/DrawingContent.h"

// Returns the whole content of a drawing, and everything that users see of it, as text. Another process can compare the
// text, because names replace the numbers that differ between processes.
std::string reportOf(OxDbDatabase& drawing);
// Returns only what users see of these objects. The order of `ids` doesn't matter.
std::string describeForUsers(const std::vector<OxDbObjectId>& ids);
DrawingContent readReport(std::istream& report);
