#pragma once

#include <QtGlobal>

// The byte that opens each value of the typed stream. 1, 10, 14 and 20 are not in use.
enum TDVTag : uchar {
    dvNull = 0,
    dvInt8 = 2,
    dvInt16 = 3,
    dvInt32 = 4,
    dvExtended = 5, // 10 bytes
    dvString = 6,   // a length byte
    dvIdent = 7,    // a length byte
    dvFalse = 8,
    dvTrue = 9,
    dvBinary = 11,  // the length as an integer value with its own tag
    dvLString = 12, // 4 bytes of length
    dvNil = 13,
    dvSingle = 15,
    dvCurrency = 16,
    dvDate = 17,    // a day number
    dvWString = 18, // 4 bytes of length in characters
    dvInt64 = 19,
};
