#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"
#include "text/TextView.h"

class OxRxClass;

enum class FilterComparison { Equal, Different, Less, Greater };

// The host's quick select. Returns those of the objects that are of the class and whose property compares in the given
// way to the value that the user has typed. Returns none if the class or the property doesn't support quick select.
std::vector<OxDbObjectId> quickSelect(const std::vector<OxDbObjectId>& objects, const OxRxClass* objectClass,
                                      TextView property, FilterComparison comparison, TextView typed);
