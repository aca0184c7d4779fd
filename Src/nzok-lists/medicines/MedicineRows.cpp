#include "Src/nzok-lists/medicines/MedicineRows.h"

#include "Platform/values/Currency.h"
#include "Platform/values/Format.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/nzok-lists/medicines/MedicineMerge.h"

namespace {

constexpr char BadReimbursement[] = "Невалидна сума за реинбурсация във входният файл за лекарство: %s!",
               BadMaxPrice[] = "Невалидна максимална цена във входният файл за лекарство: %s!",
               BadPack[] = "Невалидно количество в опаковка във входният файл за лекарство: %s!",
               BadPrescription[] = "Невалиден тип на рецепта във входният файл за лекарство: %s!",
               BadPatientPrice[] =
                   "Невалидна максимална стойност за доплащане от пациент във входният файл за "
                   "лекарство: %s!";

void Require(bool Condition, const char* Message, const TRow& Row)
{
    if (!Condition)
        throw ERowFault(Format(Message, {Row["NZOK_CODE"].toString()}));
}

// Checks the values that both forms of the list have.
void CheckMedicine(TRow& Row)
{
    if (Row["NZOK_CODE"].toString().isEmpty())
        throw ERowFault("Липсва код на лекарство.");
    bool Ok = false;
    const Currency Paid = Currency::FromString(Row["REINBURSEMENT"].toString().remove(' '), &Ok);
    Require(Ok && Paid >= 0, BadReimbursement, Row);
    Row["REINBURSEMENT"] = Paid;
    Require(Row["MAX_PRICE"].value<Currency>() >= 0, BadMaxPrice, Row);
    Require(Row["QUANTITY_PER_PACK"].toInt() >= 1, BadPack, Row);
}

// Joins trade name, form, strength and packing. A long name is cut before the packing.
QString FullName(const TRow& Row, int Longest)
{
    constexpr int MostBefore = 93;
    QString Name = Row["TRADE_NAME"].toString() + ' ' + Row["MEASURE"].toString().trimmed() + ' ' +
                   Row["ACTIVE_QUANTITY"].toString().trimmed() + ' ';
    if (Name.size() > MostBefore)
        Name = Name.left(MostBefore - 1) + ' ';
    Name += Row["PACKING"].toString().trimmed();
    return Name.toUpper().left(Longest);
}

bool ReadMedicine(TRow& Row)
{
    CheckMedicine(Row);
    Require(Row["MAX_PATIENT_PRICE"].value<Currency>() >= 0, BadPatientPrice, Row);
    for (const char* Number : {"PRODUCT_GROUP_ID", "MEDICAL_ARTICLE_TYPE_ID", "NZOK_GROUP"})
        Row[Number] = Row[Number].toString().trimmed().toInt(); // texts that are no numbers become 0
    Row["NAME"] = Row["CYR_NAME"] = FullName(Row, 100);
    return true;
}

bool ReadOldMedicine(TRow& Row)
{
    CheckMedicine(Row);
    const int Type = Row["PRESCRIPTION_TYPE_ID"].toInt();
    Require(Type >= 1 && Type <= 5, BadPrescription, Row);
    const QString Free = Row["IS_FREE"].toString();
    Row["IS_FREE"] = Free == "1" || Free == "2";
    Row["NAME"] = Row["CYR_NAME"] = FullName(Row, 200);
    return true;
}

// The file has the highest prices since that day.
bool HasPrices(QDate Date)
{
    return Date >= QDate(2012, 11, 16);
}

int FewestValues(QDate Date)
{
    return HasPrices(Date) ? 20 : 17;
}

// A second list for the same half-month corrects the first.
bool IsOfSameHalfMonth(QDate Date, QDate Other)
{
    QDate First, Last;
    GetHalfMonthPeriod(Date, First, Last);
    return Other >= First && Other <= Last;
}

const std::vector<TLock> AllOfArticles{lkSales, lkStock, lkIssueDocuments,
                                       lkArticles}; // the same locks as for saving an article with new packs

constexpr char KeepPrices[] = R"(
    UPDATE ARTICLE_NZOK
    SET MAX_PRICE_OLD = MAX_PRICE, REINBURSEMENT_OLD = REINBURSEMENT
    WHERE IS_ACTIVE = 'T'
      AND (MAX_PRICE_OLD IS DISTINCT FROM MAX_PRICE OR REINBURSEMENT_OLD IS DISTINCT FROM REINBURSEMENT))";

} // namespace

TListWork Medicines(std::unique_ptr<TTextRows> Reader, QDate Date)
{
    const auto Merge = std::make_shared<TMedicineMerge>(Date);
    const QVariant NoPrice = HasPrices(Date) ? QVariant() : QVariant(Currency());
    TRowFile Rows{"",
                  "",
                  {
                      {"1", "ATC_CODE", vkText, 100},
                      {"2", "GENERICA", vkText, 100},
                      {"3", "NZOK_CODE", vkTrimmed, 10},
                      {"4", "TRADE_NAME", vkText, 100},
                      {"5", "PRODUCER", vkText, 100},
                      {"6", "ACTIVE_QUANTITY", vkText, 100},
                      {"7", "PACKING"},
                      {"8", "QUANTITY_PER_PACK", vkInteger},
                      {"9", "MEASURE", vkTrimmed, 100},
                      {"11", "PRODUCT_GROUP_ID"},
                      {"12", "MEDICAL_ARTICLE_TYPE_ID"},
                      {"13", "NZOK_GROUP"},
                      {"14", "IS_FREE", vkFlag},
                      {"15", "REINBURSEMENT"},
                      {"16", "IS_FULLY_PAID", vkFlag},
                      {"17", "IS_DIVISIBLE", vkFlag},
                      {"18", "MAX_PRICE", vkMoney, 0, NoPrice},
                      {"19", "MAX_PATIENT_PRICE", vkMoney, 0, NoPrice},
                      {"20", "IS_CONTRACT_DISCOUNTED", vkFlag},
                      {"21", "CPR_CODE", vkTrimmed, 20},
                      {"", "IS_ACTIVE", vkFlag, 0, true},
                      {"", "NAME"},
                      {"", "CYR_NAME"},
                      {"", "PRODUCER_ID"},
                  },
                  TMedicineMerge::Into(Merge),
                  ReadMedicine,
                  FewestValues(Date)};
    TListWork Work{std::move(Reader), std::move(Rows)};
    Work.Replaces = {EPastList::Medicines};
    if (!IsOfSameHalfMonth(Date, AppliedDateOf(ukDrugs)))
        Work.Before = {KeepPrices};
    Work.Finish = [Merge] { Merge->Finish(); };
    Work.After = {
        "UPDATE NHIF_ART_NZOK_HIST SET IS_ACTIVE = 'F' WHERE NHIF_PERIOD_ID = :PERIOD AND IS_ACTIVE = 'T'",
        R"(
            DELETE FROM NHIF_ART_NZOK_HIST H
            WHERE NHIF_PERIOD_ID = :PERIOD
              AND EXISTS (SELECT 1 FROM ARTICLE_NZOK A WHERE A.NZOK_CODE = H.NZOK_CODE AND A.IS_ACTIVE = 'T'))",
        "EXECUTE PROCEDURE SP_ADD_NHIF_ARTICLES(:PERIOD)",
        R"(
            DELETE FROM NZOK_INACTIVE_AFTER_DATE I
            WHERE CAST(:LIST_DATE AS DATE) > CAST(:MEDICINES_FREED_AFTER AS DATE)
              AND EXISTS (SELECT 1 FROM ARTICLE_NZOK A WHERE A.NZOK_CODE = I.NZOK_CODE AND A.IS_ACTIVE = 'T'))"};
    Work.Locks = AllOfArticles;
    return Work;
}

TListWork OldMedicines(std::unique_ptr<TTextRows> Reader)
{
    TRowFile Rows{"",
                  "",
                  {
                      {"1", "NZOK_CODE", vkTrimmed, 10},
                      {"2", "TRADE_NAME"},
                      {"3", "REINBURSEMENT"},
                      {"4", "MAX_PRICE", vkMoney},
                      {"5", "QUANTITY_PER_PACK", vkInteger},
                      {"6", "IS_FREE"},
                      {"7", "GENERICA", vkText, 255},
                      {"8", "ACTIVE_QUANTITY", vkText, 100},
                      {"9", "PACKING"},
                      {"11", "MEASURE", vkTrimmed, 100},
                      {"13", "PRODUCER", vkText, 200},
                      {"14", "PRESCRIPTION_TYPE_ID", vkInteger},
                      {"15", "IS_ACTIVE", vkFlag},
                      {"", "NAME"},
                      {"", "CYR_NAME"},
                      {"", "PRODUCER_ID"},
                      {"", "CPR_CODE"},
                  },
                  TMedicineMerge::Into(std::make_shared<TMedicineMerge>()),
                  ReadOldMedicine,
                  15,
                  15};
    TListWork Work{std::move(Reader), std::move(Rows)};
    Work.Before = {KeepPrices};
    Work.Locks = AllOfArticles;
    return Work;
}

TListWork MedicineNames(std::unique_ptr<TTextRows> Reader, QDate Date)
{
    const auto JoinNames = [](TRow& Row) {
        QStringList Parts;
        for (const char* Part : {"TRADE_NAME", "ACTIVE_QUANTITY", "PACKING", "DRUG_FORM"})
            Parts += Row[Part].toString();
        Row["FULL_NAME"] = Parts.join(' ').left(200);
        return true;
    };
    TRowFile Rows{"",
                  "",
                  {{"3", "NZOK_CODE", vkTrimmed, 5},
                   {"4", "TRADE_NAME", vkText, 100},
                   {"6", "ACTIVE_QUANTITY", vkText, 50},
                   {"7", "PACKING", vkText, 50},
                   {"9", "DRUG_FORM", vkText, 100},
                   {"", "FULL_NAME"},
                   {"", "PERIOD"}},
                  ByStatements({R"(
                      INSERT INTO NHIF_ART_NZOK_NAME_HIST (
                          ID, NHIF_PERIOD_ID, NZOK_CODE, TRADE_NAME, ACTIVE_QUANTITY, PACKING, DRUG_FORM, FULL_NAME)
                      VALUES (
                          NEXT VALUE FOR NHIF_ART_NZOK_NAME_HIST_ID, :PERIOD,
                          :NZOK_CODE, :TRADE_NAME, :ACTIVE_QUANTITY, :PACKING, :DRUG_FORM, :FULL_NAME))"}),
                  JoinNames,
                  FewestValues(Date)};
    TListWork Work{std::move(Reader), std::move(Rows)};
    Work.Before = {"DELETE FROM NHIF_ART_NZOK_NAME_HIST WHERE NHIF_PERIOD_ID = :PERIOD"};
    return Work;
}
