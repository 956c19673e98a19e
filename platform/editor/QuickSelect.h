#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"
#include "text/TextView.h"

class OxRxClass;

enum class FilterComparison { Equal, Different, Less, Greater };

// The host's quick select. Compares a property of the objects with the value that the user has typed. Returns the
// objects that belong to the class and for which the comparison is true. Returns none if the class or the property
// doesn't support quick select.
std::vector<OxDbObjectId> quickSelect(const std::vector<OxDbObjectId>& objects, const OxRxClass* objectClass,
                                      TextView property, FilterComparison comparison, TextView typed);
