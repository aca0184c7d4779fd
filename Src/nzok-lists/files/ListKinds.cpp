#include "Src/nzok-lists/files/ListKinds.h"

#include "Src/core/named-settings/EnvironmentVariables.h"

#include <QFileInfo>

#include <array>

namespace {

constexpr char DrugsDate[] = "NZOKLastUpdateDrugs", LinksDate[] = "NZOKLastUpdateDrugDisease",
               DiseasesDate[] = "NZOKLastUpdateDisease";

// The texts that the older and the newer form of a list share.
constexpr TFundListWords DrugWords{"ном. лекарства", "Актуализация на лекарства ...",
                                   "Актуализация - лекарства(*.ndu)"},
    LinkWords{"връзки лекарство-заболяване", "Актуализация на връзки лекарства-заболявания ...",
              "Актуализация - връзки(*.idl)"},
    DiseaseWords{"ном. заболявания", "Актуализация на заболявания ...", "Актуализация - заболявания(*.niu)"},
    SupplierWords{"ном. доставчици", "Актуализация на доставчици ...", "Актуализация - доставчици(*.ddu)"},
    PracticeWords{"ном. лекарски практики", "Актуализация на практики ...", "Актуализация - практики(*.dpu)"},
    DivisibleWords{"ном. делими лекарства", "Актуализация на делимите лекарства ...",
                   "Актуализация - делимите лекарства(*.dlu)"},
    PatientWords{"лица с нар. зоп", "Актуализация на лицата с нарушени здр.осиг. права ...",
                 "Актуализация - здр.осиг.права(*.txt)"},
    PrescriptionWords{"връзки лекарство-тип рецепта",
                      "Актуализация на активните връзки лекарство - тип рецепта ...",
                      "Актуализация Лекарство - Тип рецепта(*.dpu)"},
    AgeWords{"връзки лекарство-възраст на пациента", "Актуализация на възрастите по лекарства ...",
             "Актуализация Лекарство - Възраст на пациента(*.dau)"},
    DiseaseAgeWords{"връзки лек.-МКБ-възраст на пациента", LinkWords.Title, "Актуализация - възрасти(*.dia)"};

const std::array<TFundListKind, ukDrugNames + 1> Kinds{{
    {DrugWords, ".NDU", "ADRUG.txt", DrugsDate},
    {LinkWords, ".IDL", "ADRUGDIS.txt", LinksDate},
    {DiseaseWords, ".NIU", "ADISEASE.txt", DiseasesDate},
    {SupplierWords, ".DDU", "ASUPPLIER.txt"},
    {PracticeWords, "", "AHEREGNUM.txt"},
    {DivisibleWords, ".DLU", "ADIVISIBLE_DRUGS.txt"},
    {PatientWords, ".TXT"},
    {{"добавка от екипа на Таворин"}, ".FIX"},
    {{"неопределен"}, ""},
    {DrugWords, ".NDU", nullptr, DrugsDate, "LAST_UPD_DRUGS", {"DRUGSNEW-", "DRUGS-"}},
    {LinkWords, ".IDL", nullptr, LinksDate, "LAST_UPD_D_DIS", {"DRUG-MKB-", "DRUGS-MKB-"}},
    {PrescriptionWords,
     ".DPU",
     nullptr,
     "NZOKLastUpdateDrugPrescription",
     "LAST_UPD_D_PRE",
     {"DRUG-PRESC-", "DRUGS-PRESC-"}},
    {AgeWords, ".DAU", nullptr, "NZOKLastUpdateDrugAge", "LAST_UPD_D_AGE", {"DRUGS-AGE-", "DRUG-AGE-"}},
    {DiseaseWords, ".NIU", nullptr, DiseasesDate, "LAST_UPD_DISEA", {"MKBPHARM-"}},
    {SupplierWords, ".DDU", nullptr, "NZOKLastUpdateStickers", "LAST_UPD_STICK", {"STIKERS-", "STICKERS-"}},
    {DiseaseAgeWords, ".DIA", nullptr, "NZOKLastUpdateDrugMkbAge", "LAST_UPD_M_AGE", {"DRUGS-MKB-AGE-"}},
    {DrugWords, "", nullptr, nullptr, nullptr, {"DRUGSNEW-", "DRUGS-"}},
}};

} // namespace

const TFundListKind& KindOf(TNZOKUpdateType Type)
{
    return Kinds.at(Type);
}

// Tells the kind by the ending of the name. The newer form of a list has the same ending as the older, and a
// date in its name.
TNZOKUpdateType ClassifyNZOKUpdateFile(const QString& FileName)
{
    const QString Extension = '.' + QFileInfo(FileName).suffix().toUpper();
    TNZOKUpdateType Found = ukUndefined;
    for (int At = 0; At <= ukDrugDiseaseAge; ++At) {
        const auto Type = static_cast<TNZOKUpdateType>(At);
        if (KindOf(Type).Extension == Extension &&
            (Found == ukUndefined || GetNZOKUpdateFileDate(FileName, Type).isValid()))
            Found = Type;
    }
    return Found;
}

QDate GetNZOKUpdateFileDate(const QString& FileName, TNZOKUpdateType Type)
{
    const QString Name = QFileInfo(FileName).completeBaseName().toUpper();
    for (const QString& Prefix : KindOf(Type).Prefixes)
        if (const qsizetype At = Name.indexOf(Prefix); At >= 0)
            if (const QDate Date = QDate::fromString(Name.mid(At + Prefix.size()), "d-M-yyyy");
                Date.isValid())
                return Date;
    return {};
}

QDate AppliedDateOf(TNZOKUpdateType Type)
{
    const char* Setting = KindOf(Type).AppliedDate;
    return Setting ? ReadEnvVar(Setting, QDateTime()).toDate() : QDate();
}

QDate NewestAppliedDate(const QList<TNZOKUpdateType>& Types)
{
    QDate Newest;
    for (const TNZOKUpdateType Type : Types)
        if (const QDate Date = AppliedDateOf(Type); !Newest.isValid() || Date > Newest)
            Newest = Date;
    return Newest;
}
