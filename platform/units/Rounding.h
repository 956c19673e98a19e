#pragma once

// How a number is rounded. Any other code means `kRoundNearest`. Negative numbers are rounded like positive ones.
enum RoundingCode : int {
    kRoundNearest = 2433,  // a tie is rounded away from zero
    kRoundUp = 2434,       // away from zero
    kRoundTruncate = 2436
};
