#pragma once

#include <string_view>

#include "text/TextView.h"

// The objects that drawings publish, by the names of their runtime classes: exact, and with the product's "VyreDb".

// The folder in a project that has their shortcuts; "" for others.
const char16_t* getObjectTypeFolderName(TextView objectType);
// 1 TIN surface, 2 grid surface, 3 alignment, 4 profile, 5 pipe network, 6 pressure pipe network, 7 view frame group,
// 8 corridor, 10 sample line group; 0 for others.
int getObjectTypeKind(TextView objectType);

// All kinds of alignments are looked for as one.
inline constexpr std::u16string_view alignmentType = u"VyreDbAlignment";
inline std::u16string_view foldAlignmentTypes(std::u16string_view objectType) {
    return objectType.starts_with(alignmentType) ? alignmentType : objectType;
}
