#pragma once

#include "Platform/values/Currency.h"

// Money as invoices write it out: "ДВАДЕСЕТ И ЕДИН ЛЕВА И ПЕТДЕСЕТ СТОТИНКИ". Rounds to whole stotinki first,
// a half to the even one. Raises from 2 147 483 648 leva on.
QString AmountInWords(Currency Amount);

// A whole number from 0, which gives an empty text. The level is where groups of digits begin: 0 milliards,
// 1 millions, 2 thousands, 3 hundreds, 4 the last two digits.
QString NumberToWords(qint64 Number, int StartLevel, bool Masculine);
