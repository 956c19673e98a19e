#pragma once

#include <string_view>

#include "text/TextView.h"

// The types of objects that drawings can publish. A type is the name of the runtime class, including "VyreDb". Upper
// and lower case differ.

// Returns the name of the project folder for shortcuts of this type, or "" if there is none.
const char16_t* getObjectTypeFolderName(TextView objectType);
// Returns 1 for a TIN surface, 2 for a grid surface, 3 for an alignment, 4 for a profile, 5 for a pipe network, 6 for a
// pressure pipe network, 7 for a view frame group, 8 for a corridor, 10 for a sample line group, and 0 for any other
// type.
int getObjectTypeKind(TextView objectType);

// When shortcuts are searched, all kinds of alignments have the same type.
inline constexpr std::u16string_view alignmentType = u"VyreDbAlignment";
inline std::u16string_view foldAlignmentTypes(std::u16string_view objectType) {
    return objectType.starts_with(alignmentType) ? alignmentType : objectType;
}
