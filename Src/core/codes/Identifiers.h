#pragma once

#include <QDate>
#include <QString>

// The numbers by which prescriptions and reports to the fund know banks, doctors, pharmacists and patients.

bool IsValidIBAN(const QString& Text); // a Bulgarian one, by its form
bool IsValidPracticeNo(const QString& Text);
bool IsValidDoctorUIN(const QString& Text);
bool IsValidDispenserUIN(const QString& Text); // ten digits, with or without BG before them

QString GetUserUIN(int UserID);
QString GetPharmacistUIN(int UserID); // as on his latest prescription, or else as in his record

// The six digits with which the personal number of somebody born on that day begins.
QString GetEGNDatePrefix(QDate Born);

// Makes up a number for a patient without a personal one: his
// birthday and the first counter that no other patient has.
QString GenerateUniquePatientEGN(int PatientID, QDate Born);

// Reads generated numbers as well, which have no check digit.
inline const QDate UnknownBirthDate(1900, 1, 1);
QDate GetBirthDateFromEGN(const QString& EGN);
