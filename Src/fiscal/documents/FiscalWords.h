#pragma once

#include <QString>

// Only a fiscal document may call itself so. On all other printouts the word is replaced by asterisks, in any
// letter case, also when it is spelt with blanks or with a Latin "c".
QString MaskFiscalWords(QString Text);
