#pragma once

#include <QDate>
#include <QStringList>

// The kinds of file in which the fund publishes its lists. Files of the same date are applied in this order,
// with the corrections of the program's maker at the end.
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
    ukDrugs, // this kind and the following ones have a date in the file's name
    ukDrugDisease,
    ukDrugPrescription,
    ukDrugAge,
    ukDiseases,
    ukNZOKSuppliers,
    ukDrugDiseaseAge,
    ukDrugNames // a medicines' file, of which only the names are taken over
};

struct TFundListWords {
    const char* Label;
    const char* Title = "";  // shown while the list is applied
    const char* Filter = ""; // for the dialog in which the user chooses the file
};

struct TFundListKind {
    TFundListWords Words;
    const char* Extension;             // upper case
    const char* DecodedName = nullptr; // the file that the decoder writes, for lists that only it can read
    const char* AppliedDate = nullptr; // the setting with the date of the last applied list
    const char* Event = nullptr;       // the event that tells the workstations
    QStringList Prefixes = {};         // the beginnings that the file's name can have; the date follows them
};

const TFundListKind& KindOf(TNZOKUpdateType Type);
inline bool IsDated(TNZOKUpdateType Type)
{
    return Type >= ukDrugs;
}

TNZOKUpdateType ClassifyNZOKUpdateFile(const QString& FileName);
QDate GetNZOKUpdateFileDate(const QString& FileName, TNZOKUpdateType Type); // null when its name has none

// These answer dates of applied lists. They read the database each time.
QDate AppliedDateOf(TNZOKUpdateType Type);
QDate NewestAppliedDate(const QList<TNZOKUpdateType>& Types = {ukDrugs, ukDrugDisease, ukDrugPrescription,
                                                               ukDrugAge, ukDiseases, ukNZOKSuppliers,
                                                               ukDrugDiseaseAge});
