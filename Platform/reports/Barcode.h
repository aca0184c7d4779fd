#pragma once

#include "Platform/reports/ReportFont.h"

// Barcodes as a row of equally wide stripes, true where one is black.
using TBars = std::vector<bool>;

// The European article number: thirteen digits, or twelve to which the check digit is added. Empty for a text
// that is none.
TBars Ean13Bars(const QString& Digits);

// Any printable ASCII text; pairs of digits take the place of one sign. Empty for other letters.
TBars Code128Bars(const QString& Text);

// Bars with their text below. A text that has no bars stands there alone, so that a wrong code is seen.
void PrintBarcode(TPageBlock& Block, const QRectF& Place, const TBars& Bars, const QString& Text,
                  const TReportFont& Font);
