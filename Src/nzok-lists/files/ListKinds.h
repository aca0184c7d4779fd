#pragma once

#include <QDate>
#include <QStringList>

// The kinds of file in which the fund publishes its lists. Of one date they are applied in this order, the
// corrections of the program's maker last.
enum TNZOKUpdateType {
    ukOldDrugs,
    ukOldDrugDisease,
    ukOldDiseases,
    ukOldSuppliers,
    ukPractices,
    ukDivisibleDrugs,
    ukVoidPatients,
    ukFix,
    ukUndefined,
    ukDrugs, // from here on the date stands in the file's name
    ukDrugDisease,
    ukDrugPrescription,
    ukDrugAge,
    ukDiseases,
    ukNZOKSuppliers,
    ukDrugDiseaseAge,
    ukDrugNames // the medicines' file, of which only the names are taken
};

struct TFundListWords {
    const char* Label;
    const char* Title = "";  // while it is applied
    const char* Filter = ""; // where the user chooses its file
};

struct TFundListKind {
    TFundListWords Words;
    const char* Extension;             // upper case
    const char* DecodedName = nullptr; // what the decoder writes, where only that can read the file
    const char* AppliedDate = nullptr; // the setting that keeps the date of the last one
    const char* Event = nullptr;       // tells the workstations
    QStringList Prefixes = {};         // the date stands behind the first that the file's name has
};

const TFundListKind& KindOf(TNZOKUpdateType Type);
inline bool IsDated(TNZOKUpdateType Type)
{
    return Type >= ukDrugs;
}

TNZOKUpdateType ClassifyNZOKUpdateFile(const QString& FileName);
QDate GetNZOKUpdateFileDate(const QString& FileName, TNZOKUpdateType Type); // null when its name has none

// The dates of the lists that the database holds. They are read anew each time.
QDate AppliedDateOf(TNZOKUpdateType Type);
QDate NewestAppliedDate(const QList<TNZOKUpdateType>& Types = {ukDrugs, ukDrugDisease, ukDrugPrescription,
                                                               ukDrugAge, ukDiseases, ukNZOKSuppliers,
                                                               ukDrugDiseaseAge});
