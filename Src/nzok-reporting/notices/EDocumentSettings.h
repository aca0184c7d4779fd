#pragma once

#include <QString>

// What electronic documents to the fund say about the pharmacy that issues them: rows of NHIF_EDOC_SETTINGS,
// known by their names in the document ("Invoice_Issuer.issuer_bulstat").

// Adds the rows that are missing, as the company's data give them. What nobody has changed since follows
// them.
void EnsureEDocumentSettings();

QString ReadEDocumentSetting(const QString& Name);
QString ReadRequiredEDocumentSetting(const QString& Name); // raises when nobody has filled it in
void WriteEDocumentSetting(const QString& Name, const QString& Data);

// "ЕТ", "ЕООД", ... where the company's name has such a word; else empty.
QString LegalFormOf(const QString& CompanyName);
