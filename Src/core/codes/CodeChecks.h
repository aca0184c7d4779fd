#pragma once

#include "Platform/system/Keyboard.h"
#include "Platform/values/ProductCode.h"

// What kind of code has been scanned or typed?

bool IsValidBarcode(const QString& Text);  // 6 to 20 digits, of which the first may be a minus; or a GS1 code
bool IsInternalEAN13(const QString& Text); // one that the pharmacy has printed itself
bool IsValidNZOKCode(const QString& Text); // the fund's code of an article: "AF123"
bool IsValidStickerCode(const QString& Text); // the two characters of a supplier

// The Latin letter on the same key of the phonetic layout, for codes typed under the Bulgarian one. Null for
// a letter whose key has none; whatever is no Cyrillic letter stays.
QChar TransliterateCyrillicChar(QChar Char);
// Letter by letter; those without a Latin one are left out. Under BDS, too, it is the key that counts.
QString TransliterateCyrillicCode(QString Code, TKeyboardLayout TypedIn = ActiveKeyboardLayout());
