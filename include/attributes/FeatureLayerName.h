#pragma once

#include "runtime/ErrorStatus.h"
#include "text/CString.h"

// Where a setting puts the affix of a name; any other number leaves it out.
enum VyreAffixPlacement : int { kAffixInFront = 1, kAffixBehind = 2 };

// "Road" and "-*" give "Road-Main", where `star` is "Main". The characters to remove go at the end. Answers 0 for a
// name that a record of a symbol table can have, else 3; without a base there is none.
[[nodiscard]] Quarn::ErrorStatus composeSymbolName(CString& name, const CString& base, int placement, CString affix,
                                                   const CString& star, const CString& charactersToRemove);
