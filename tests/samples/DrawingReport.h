#pragma once

#include <iosfwd>

#include "support/DrawingContent.h"

// All that is in a drawing, and all that its users see of it, as text that another process can compare: names stand in
// the place of numbers that differ from process to process.
std::string reportOf(OxDbDatabase& drawing);
// Only what users see of these, in no order.
std::string shownOf(const std::vector<OxDbObjectId>& ids);
DrawingContent readReport(std::istream& report);
