#pragma once

#include "Platform/system/Keyboard.h"
#include "Platform/values/ProductCode.h"

#include <functional>

// What kind of code has been scanned or typed?

bool IsValidBarcode(const QString& Text);  // 6 to 20 digits, of which the first may be a minus; or a GS1 code
bool IsMakersBarcode(const QString& Text); // 8 or 13 digits, the last of which checks the others
bool IsInternalEAN13(const QString& Text); // one that the pharmacy has printed itself
bool IsValidNZOKCode(const QString& Text); // the fund's code of an article: "AF123"
bool IsValidStickerCode(const QString& Text); // the two characters of a supplier

// The Latin letter on the same key of the phonetic layout, for codes typed under the Bulgarian one. Null for
// a letter whose key has none; whatever is no Cyrillic letter stays.
QChar TransliterateCyrillicChar(QChar Char);
// Converts a code letter by letter; letters without a Latin one are left out. Under BDS, too, the key counts.
QString TransliterateCyrillicCode(QString Code, TKeyboardLayout TypedIn = ActiveKeyboardLayout());
// Reads a code in capitals. Under BDS one user presses the keys of the Latin letters and another spells the
// code by its sound: the second reading is taken where only that code is known.
QString ReadTypedCode(const QString& Typed, const std::function<bool(const QString& Code)>& IsKnown,
                      TKeyboardLayout TypedIn = ActiveKeyboardLayout());
