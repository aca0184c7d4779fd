#pragma once

#include <QByteArray>
#include <QString>

// The two eight-bit alphabets of the trade: Windows-1251 (the database, files, the fund) and MIK (cash
// registers, old text files). Both convert through tables of our own, so that every system gives the same
// bytes. A character that the alphabet lacks becomes '?'; for Windows-1251 it is spelled in others first,
// where that can be read ("Müller" becomes "Muller", "½" becomes "1/2").
QByteArray ToWin1251(QStringView Text);
QString FromWin1251(QByteArrayView Bytes);
QByteArray ToMik(QStringView Text);
QString FromMik(QByteArrayView Bytes);

QString FromUtf8OrWin1251(QByteArrayView Bytes); // files come in both

// Is every character of the text one that Windows-1251 can hold?
bool FitsWin1251(QStringView Text);
