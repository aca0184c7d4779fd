#pragma once

// The blanks of the fund, as PRESCRIPTION_TYPE_ID numbers them.
enum class TFundBlank {
    fbWhite = 1,
    fbYellow = 2,
    fbOldProtocolA = 3, // these two until June 2009, since when a protocol has a type of its own
    fbOldProtocolB = 4,
    fbGreen = 5,
    fbChronic = 6, // in three parts

    // What a medicine may be prescribed on, but no prescription is.
    fbWhiteOrChronic = 7,
    fbVeterans = 8
};
using enum TFundBlank;
