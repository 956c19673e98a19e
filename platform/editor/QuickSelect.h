#pragma once

#include <vector>

#include "runtime/OxDbObjectId.h"
#include "text/TextView.h"

class OxRxClass;

enum class FilterComparison { Equal, Different, Less, Greater };

// The host's quick select: those of the objects that are of the class and whose property compares so with what the user
// types. None where the class or the property doesn't take part.
std::vector<OxDbObjectId> quickSelect(const std::vector<OxDbObjectId>& objects, const OxRxClass* objectClass,
                                      TextView property, FilterComparison comparison, TextView typed);
