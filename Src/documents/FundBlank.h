#pragma once

// The fund's blanks for prescriptions, as PRESCRIPTION_TYPE_ID numbers them.
enum class TFundBlank {
    fbWhite = 1,
    fbYellow = 2,
    fbOldProtocolA = 3, // this and the next until June 2009, when protocols got a type of their own
    fbOldProtocolB = 4,
    fbGreen = 5,
    fbChronic = 6, // has three parts

    // These only tell on which blank a medicine may be prescribed. No prescription has them.
    fbWhiteOrChronic = 7,
    fbVeterans = 8
};
using enum TFundBlank;
