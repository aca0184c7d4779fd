#pragma once

#include <QList>
#include <QString>

// The health system's lists of codes that the pharmacy keeps, each in the table NHIS_ and its name.

enum TNHISNomenclature { nnGenders, nnIdentifierTypes, nnSpecialties, nnMedicines };

struct TNHISNomenclatureInfo {
    QString Name;
    QString Title;
    bool HasFundCode = false; // in DATA3

    QString Table() const { return "NHIS_" + Name; }
};

inline const QList<TNHISNomenclatureInfo> NHISNomenclatures{{"CL001", "Пол"},
                                                            {"CL004", "Видове идентификатори"},
                                                            {"CL006", "Специалности на лекари", true},
                                                            {"CL009", "Лекарствени продукти"}};

// What the list says in that column for the code; the code itself where it says nothing.
QString TranslateNHISCode(TNHISNomenclature Nomenclature, const QString& Code, int Column);

// Replaces the list by the health system's, and answers how many codes it has now.
int DownloadNHISNomenclature(TNHISNomenclature Nomenclature, const QString& SenderID);
