#pragma once

#include <QString>

// Small lists from which a row is found by its code or chosen:
// countries, kinds of certifying documents, doctors' specialties.

struct TCodedName {
    int ID = -1;
    QString Code;
    QString Name;
};

// Finds a country by its ID or its letters, such as BG.
bool FindISOCountry(const QString& Text, TCodedName& Country);
bool SelectCountry(TCodedName& Country); // opens the list on the given country

// Finds a kind of document by its ID or code, also one
// that is no longer in use. The list doesn't offer these.
bool FindCertificateDocType(const QString& Text, TCodedName& Type);
bool SelectCertificateDocType(TCodedName& Type);

inline bool CertificateDocTypeExists(const QString& Text)
{
    TCodedName Type;
    return FindCertificateDocType(Text, Type);
}

bool DoctorSpecialtyExists(const QString& Text);
QString GetDoctorSpecialtyName(int ID);
