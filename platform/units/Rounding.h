#pragma once

// How a number loses the digits that aren't shown. Any other code counts as the first. The sign doesn't matter: all
// three look at the magnitude.
enum RoundingCode : int {
    kRoundNearest = 2433,  // a tie goes away from zero
    kRoundUp = 2434,       // away from zero
    kRoundTruncate = 2436
};
