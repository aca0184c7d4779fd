#pragma once

#include <QString>

// Small lists that are looked up by a code or chosen from: countries, documents that certify something,
// doctors' specialties.

struct TCodedName {
    int ID = -1;
    QString Code;
    QString Name;
};

// A country by its ID or its letters, BG.
bool FindISOCountry(const QString& Text, TCodedName& Country);
bool SelectCountry(TCodedName& Country); // from the list; opens on the one that is given

// A kind of document by its ID or its code. Those no longer in use are found, too, but not offered.
bool FindCertificateDocType(const QString& Text, TCodedName& Type);
bool SelectCertificateDocType(TCodedName& Type);

inline bool CertificateDocTypeExists(const QString& Text)
{
    TCodedName Type;
    return FindCertificateDocType(Text, Type);
}

bool DoctorSpecialtyExists(const QString& Text);
QString GetDoctorSpecialtyName(int ID);
