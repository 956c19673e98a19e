#pragma once

#include <cstdint>

#include "runtime/resbuf.h"

// The product's extended data are a row of records. Each begins with a group 1070, which holds the record's code, and
// goes on with as many values as that code has.

// False, and the count stays, for an unknown code.
bool getXDataValueCount(int code, std::uint32_t& count);
// The group that begins the record of that code; null when there is none. An unknown record ends the search. The
// application's name may stand in front.
resbuf* findXDataRecord(int code, resbuf* groups);
