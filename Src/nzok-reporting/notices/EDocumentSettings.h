#pragma once

#include <QString>

// What electronic documents to the fund tell about the pharmacy that issues them: the rows of
// NHIF_EDOC_SETTINGS, named as in the document ("Invoice_Issuer.issuer_bulstat").

// Fills in missing rows from the company's data. Rows that nobody has edited follow these data.
void EnsureEDocumentSettings();

QString ReadEDocumentSetting(const QString& Name);
QString ReadRequiredEDocumentSetting(const QString& Name); // raises when the setting is empty
void WriteEDocumentSetting(const QString& Name, const QString& Data);

// "ЕТ", "ЕООД" and the like, if the company's name has such a word. Otherwise empty.
QString LegalFormOf(const QString& CompanyName);
