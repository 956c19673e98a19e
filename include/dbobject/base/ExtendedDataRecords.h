#pragma once

#include <cstdint>

#include "runtime/resbuf.h"

// The extended data that the product attaches to objects are a sequence of records. Each record begins with a group
// 1070 that contains the record's code. After this group come the values. The code determines how many there are.

// Sets `count` to the number of values that a record with this code has. Returns false, and leaves `count` unchanged,
// if the code is unknown.
bool getXDataValueCount(int code, std::uint32_t& count);
// Returns the group that begins the record with this code, or null if there is none. The search ends at the first
// record with an unknown code, because its length is unknown too. `groups` may begin with the application's name.
resbuf* findXDataRecord(int code, resbuf* groups);
