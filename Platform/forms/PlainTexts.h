#pragma once

#include <QString>

// Labels and hints repeat names that come from outside: suppliers' files, services, other pharmacies. None of
// them is read as HTML, which would lose a part of "<50 мг" and could load files. A label that the program
// itself writes as HTML says Qt::RichText; a hint of that kind begins with <p>.
void ShowTextsAsWritten(); // from now on

// Buttons, menus, boxes and tabs underline the letter
// behind an "&". A name from outside means the sign itself.
QString AsCaption(QString Name);
