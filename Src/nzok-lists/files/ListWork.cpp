#include "Src/nzok-lists/files/ListWork.h"

#include "Library/values/Rounding.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/documents/FundBlank.h"
#include "Src/nzok-lists/files/PersonRows.h"
#include "Src/nzok-lists/medicines/MedicineRows.h"

namespace {

constexpr int CodeLength = 5;

std::unique_ptr<TTextRows> OldLines(const QString& FileName)
{
    return std::make_unique<TSeparatedLines>(FileName, '\t');
}

std::unique_ptr<TTextRows> OldDatedLines(const QString& FileName)
{
    return std::make_unique<TSeparatedLines>(FileName, '\t', 1);
}

std::unique_ptr<TTextRows> Lines(const QString& FileName)
{
    return std::make_unique<TSeparatedLines>(FileName, '|');
}

// Refuses a row without one of its keys: it would change all records that lack that value.
std::function<bool(TRow&)> Needs(const std::vector<const char*>& Keys)
{
    return [Keys](TRow& Row) {
        for (const char* Key : Keys)
            if (Row[Key].toString().isEmpty())
                throw ERowFault("Липсва код.");
        return true;
    };
}

// Also removes asterisks behind the code of the disease.
std::function<bool(TRow&)> NeedsMKB(const std::vector<const char*>& Keys = {})
{
    return [Keys, HasKeys = Needs(Keys), HasMKB = Needs({"MKB"})](TRow& Row) {
        QString MKB = Row["MKB"].toString();
        while (MKB.endsWith('*'))
            MKB.chop(1);
        Row["MKB"] = MKB.trimmed().toUpper();
        return HasKeys(Row) && HasMKB(Row);
    };
}

TRowFile Exactly(int Entries, std::vector<TRowValue> Values, TRowTarget Store,
                 std::function<bool(TRow&)> Rule)
{
    return {"", "", std::move(Values), std::move(Store), std::move(Rule), Entries, Entries};
}

// Links between medicines and diseases:

TRowFile Links()
{
    return Exactly(2, {{RowNumber, "ID"}, {"1", "NZOK_CODE", vkTrimmed, CodeLength}, {"2", "MKB"}},
                   IntoTable("DRUG_DISEASE"), NeedsMKB({"NZOK_CODE"}));
}

TListWork DatedLinks(const QString& FileName)
{
    return {Lines(FileName),
            Links(),
            {"DELETE FROM DRUG_DISEASE", "DELETE FROM NHIF_DRUG_DIS_HIST WHERE NHIF_PERIOD_ID = :PERIOD"},
            {R"(
                INSERT INTO NHIF_DRUG_DIS_HIST (ID, NHIF_PERIOD_ID, MKB, NZOK_CODE)
                SELECT NEXT VALUE FOR NHIF_DRUG_DIS_HIST_ID, CAST(:PERIOD AS INTEGER), MKB, NZOK_CODE
                FROM DRUG_DISEASE)",
             R"(
                DELETE FROM NZOK_INACTIVE_DRUG_DISEASE I
                WHERE CAST(:LIST_DATE AS DATE) > CAST(:PAIRS_FREED_AFTER AS DATE)
                  AND EXISTS (SELECT 1 FROM DRUG_DISEASE D WHERE D.NZOK_CODE = I.NZOK_CODE AND D.MKB = I.MKB))"},
            {EPastList::Links}};
}

constexpr char ResetAges[] =
    "UPDATE ARTICLE_NZOK SET MIN_AGE = 0, MAX_AGE = 0 WHERE MIN_AGE <> 0 OR MAX_AGE <> 0",
               ResetPeriodAges[] =
                   "UPDATE NHIF_ART_NZOK_HIST SET MIN_AGE = 0, MAX_AGE = 0 WHERE NHIF_PERIOD_ID = "
                   ":PERIOD AND (MIN_AGE <> 0 OR MAX_AGE <> 0)",
               AddPeriodMedicines[] = "EXECUTE PROCEDURE SP_ADD_NHIF_ARTICLES(:PERIOD)";

// Links with limits of age. Limits for single diseases replace those for the whole medicine.
TListWork LinksWithAges(const QString& FileName)
{
    return {
        Lines(FileName),
        Exactly(4,
                {{RowNumber, "ID"},
                 {"1", "NZOK_CODE", vkTrimmed, CodeLength},
                 {"2", "MKB"},
                 {"3", "MIN_AGE", vkInteger},
                 {"4", "MAX_AGE", vkInteger}},
                IntoTable("DRUG_DISEASE_AGE"), NeedsMKB({"NZOK_CODE"})),
        {"DELETE FROM DRUG_DISEASE_AGE", "DELETE FROM NHIF_DRUG_DIS_AGE_HIST WHERE NHIF_PERIOD_ID = :PERIOD"},
        {R"(
                INSERT INTO NHIF_DRUG_DIS_AGE_HIST (ID, NHIF_PERIOD_ID, MKB, NZOK_CODE, MIN_AGE, MAX_AGE)
                SELECT NEXT VALUE FOR NHIF_DRUG_DIS_AGE_HIST_ID, CAST(:PERIOD AS INTEGER), MKB, NZOK_CODE, MIN_AGE, MAX_AGE
                FROM DRUG_DISEASE_AGE)",
         ResetPeriodAges, ResetAges},
        {EPastList::Ages, EPastList::Medicines},
        {lkArticles}};
}

// Lists to which other records refer. Records that the file lacks stay, and become inactive:

TRowTarget MergedInto(const QString& Table, const QString& Key, const QString& Changed,
                      const QString& Added = {}, const QString& AddedValues = {})
{
    QStringList Setters, Values;
    for (const QString& Column : Changed.split(", "))
        Setters += Column + " = :" + Column;
    return ByStatements({QString(R"(
        MERGE INTO %1 T
        USING (SELECT CAST(:%2 AS VARCHAR(10)) AS SOUGHT FROM RDB$DATABASE) F ON T.%2 = F.SOUGHT
        WHEN MATCHED THEN UPDATE SET %3
        WHEN NOT MATCHED THEN INSERT (ID, %2, %4%5) VALUES (NEXT VALUE FOR %1_ID, :%2, :%6%7))")
                             .arg(Table, Key, Setters.join(", "), Changed, Added)
                             .arg(QString(Changed).replace(", ", ", :"), AddedValues)});
}

TRowFile DiseaseRows(int Entries)
{
    std::vector<TRowValue> Values{
        {"1", "MKB", vkText, 11}, {"2", "NAME", vkText, 500}, {"", "IS_ACTIVE", vkFlag, 0, true}};
    if (Entries > 2)
        Values.push_back({"3", "IS_CHRONIC", vkFlag});
    return Exactly(
        Entries, Values,
        MergedInto("DISEASE", "MKB", Entries > 2 ? "NAME, IS_ACTIVE, IS_CHRONIC" : "NAME, IS_ACTIVE"),
        [HasMKB = NeedsMKB()](TRow& Row) {
            QString Name = Row["NAME"].toString();
            while (Name.endsWith(' '))
                Name.chop(1);
            Row["NAME"] = Name;
            return HasMKB(Row);
        });
}

constexpr char ForgetDiseases[] = "UPDATE DISEASE SET IS_ACTIVE = 'F' WHERE IS_ACTIVE = 'T'";

TListWork Diseases(const QString& FileName)
{
    return {Lines(FileName),
            DiseaseRows(3),
            {ForgetDiseases,
             "UPDATE NHIF_DIS_HIST SET IS_ACTIVE = 'F' WHERE NHIF_PERIOD_ID = :PERIOD AND IS_ACTIVE = 'T'"},
            {R"(
                MERGE INTO NHIF_DIS_HIST H
                USING (SELECT MKB, NAME, IS_CHRONIC FROM DISEASE WHERE IS_ACTIVE = 'T') D
                ON H.NHIF_PERIOD_ID = :PERIOD AND H.MKB = D.MKB
                WHEN MATCHED THEN UPDATE SET NAME = D.NAME, IS_ACTIVE = 'T', IS_CHRONIC = D.IS_CHRONIC
                WHEN NOT MATCHED THEN INSERT (ID, NHIF_PERIOD_ID, MKB, NAME, IS_ACTIVE, IS_CHRONIC)
                VALUES (NEXT VALUE FOR NHIF_DIS_HIST_ID, :PERIOD, D.MKB, D.NAME, 'T', D.IS_CHRONIC))"},
            {EPastList::Diseases}};
}

TRowFile SupplierRows(bool OfFund)
{
    return Exactly(
        3,
        {{"2", "NAME", vkText, 200}, {"3", "STICKER", vkTrimmed}, {"", "IS_NZOK_SUPPLIER", vkFlag, 0, true}},
        MergedInto("SUPPLIER", "STICKER", OfFund ? "NAME, IS_NZOK_SUPPLIER" : "NAME",
                   ", DISCOUNT_METHOD, IS_TAX_REGISTERED", ", 1, 'T'"),
        Needs({"STICKER"}));
}

// Lists with facts about medicines that the pharmacy has:

TListWork DivisibleMedicines(const QString& FileName)
{
    return {std::make_unique<TSeparatedLines>(FileName, QChar()),
            Exactly(1, {{"1", "NZOK_CODE", vkTrimmed}},
                    ByStatements({"UPDATE ARTICLE_NZOK SET IS_DIVISIBLE = 'T' WHERE NZOK_CODE = :NZOK_CODE"}),
                    Needs({"NZOK_CODE"})),
            {"UPDATE ARTICLE_NZOK SET IS_DIVISIBLE = 'F' WHERE IS_DIVISIBLE = 'T'"},
            {},
            {},
            {lkArticles}};
}

// Writes columns of the medicine with that code, both the present ones and those of the period.
TRowTarget AboutMedicine(const QString& Columns)
{
    QStringList Setters;
    for (const QString& Column : Columns.split(", "))
        Setters += Column + " = :" + Column;
    return ByStatements({"UPDATE ARTICLE_NZOK SET " + Setters.join(", ") + " WHERE NZOK_CODE = :NZOK_CODE",
                         "UPDATE NHIF_ART_NZOK_HIST SET " + Setters.join(", ") +
                             " WHERE NHIF_PERIOD_ID = :PERIOD AND NZOK_CODE = :NZOK_CODE"});
}

// Makes a kind of prescription of the fund's codes 1 to 4. A medicine with the codes 1 and 2 can be
// prescribed on either blank.
TFundBlank PrescriptionTypeOf(int FundCode)
{
    constexpr std::array Types{fbWhite, fbWhite, fbChronic, fbGreen, fbYellow};
    return FundCode < 0 ? fbWhite : FundCode < static_cast<int>(Types.size()) ? Types[FundCode] : fbVeterans;
}

TRowTarget PrescriptionTypes()
{
    return TRowTarget([](const TRowFile& File) {
        const auto Write = AboutMedicine("PRESCRIPTION_TYPE_ID").Begin(File);
        const auto Seen = std::make_shared<QHash<QString, QSet<TFundBlank>>>();
        return [Write, Seen](TRow& Row) {
            const TFundBlank Type = PrescriptionTypeOf(Row["PRESCRIPTION_TYPE_ID"].toInt());
            QSet<TFundBlank>& Types = (*Seen)[Row["NZOK_CODE"].toString()];
            Types += Type;
            const bool IsEither = (Type == fbWhite || Type == fbChronic) && Types.contains(fbWhite) &&
                                  Types.contains(fbChronic);
            Row["PRESCRIPTION_TYPE_ID"] = int(IsEither ? fbWhiteOrChronic : Type);
            Write(Row);
        };
    });
}

TListWork Prescriptions(const QString& FileName)
{
    return {Lines(FileName),
            Exactly(2,
                    {{"1", "NZOK_CODE", vkTrimmed}, {"2", "PRESCRIPTION_TYPE_ID", vkInteger}, {"", "PERIOD"}},
                    PrescriptionTypes(), Needs({"NZOK_CODE"})),
            {AddPeriodMedicines},
            {},
            {EPastList::Medicines},
            {lkArticles}};
}

TListWork Ages(const QString& FileName)
{
    const auto ToYears = [HasCode = Needs({"NZOK_CODE"})](TRow& Row) {
        for (const char* Age : {"MIN_AGE", "MAX_AGE"})
            Row[Age] = RoundCurrencyTo2(0, Currency(Row[Age].toInt()) / 12);
        return HasCode(Row);
    };
    return {Lines(FileName),
            Exactly(3,
                    {{"1", "NZOK_CODE", vkTrimmed},
                     {"2", "MIN_AGE", vkInteger},
                     {"3", "MAX_AGE", vkInteger},
                     {"", "PERIOD"}},
                    AboutMedicine("MIN_AGE, MAX_AGE"), ToYears),
            {ResetAges, AddPeriodMedicines, ResetPeriodAges},
            {},
            {EPastList::Medicines},
            {lkArticles},
            true};
}

} // namespace

std::vector<TListWork> WorksFor(TNZOKUpdateType Type, const QString& FileName, QDate Date)
{
    std::vector<TListWork> Works;
    switch (Type) {
    case ukOldDrugs:
        Works.push_back(OldMedicines(OldDatedLines(FileName)));
        break;
    case ukOldDrugDisease:
        Works.push_back({OldDatedLines(FileName), Links(), {"DELETE FROM DRUG_DISEASE"}});
        break;
    case ukOldDiseases:
        Works.push_back({OldDatedLines(FileName), DiseaseRows(2), {ForgetDiseases}});
        break;
    case ukOldSuppliers:
        Works.push_back({OldLines(FileName), SupplierRows(false)});
        break;
    case ukPractices:
        Works.push_back(
            {OldLines(FileName),
             Exactly(2,
                     {{"1", "NUMBER", vkTrimmed, 10},
                      {"2", "NAME", vkText, 200},
                      {"", "IS_ACTIVE", vkFlag, 0, true}},
                     MergedInto("DOCTOR_PRACTICE", "NUMBER", "NAME, IS_ACTIVE"), Needs({"NUMBER"})),
             {"UPDATE DOCTOR_PRACTICE SET IS_ACTIVE = 'F' WHERE IS_ACTIVE = 'T'"}});
        break;
    case ukDivisibleDrugs:
        Works.push_back(DivisibleMedicines(FileName));
        break;
    case ukVoidPatients:
        Works.push_back(VoidPatients(FileName));
        break;
    case ukDrugs:
        Works.push_back(MedicineNames(Lines(FileName), Date));
        Works.push_back(Medicines(Lines(FileName), Date));
        break;
    case ukDrugNames:
        Works.push_back(MedicineNames(Lines(FileName), Date));
        break;
    case ukDrugDisease:
        Works.push_back(DatedLinks(FileName));
        break;
    case ukDrugPrescription:
        Works.push_back(Prescriptions(FileName));
        break;
    case ukDrugAge:
        Works.push_back(Ages(FileName));
        break;
    case ukDiseases:
        Works.push_back(Diseases(FileName));
        break;
    case ukNZOKSuppliers:
        Works.push_back({Lines(FileName),
                         SupplierRows(true),
                         {"UPDATE SUPPLIER SET IS_NZOK_SUPPLIER = 'F' WHERE IS_NZOK_SUPPLIER = 'T'",
                          "DELETE FROM NHIF_SUPPLIER_HIST WHERE NHIF_PERIOD_ID = :PERIOD"},
                         {R"(
            INSERT INTO NHIF_SUPPLIER_HIST (ID, NHIF_PERIOD_ID, STICKER)
            SELECT NEXT VALUE FOR NHIF_SUPPLIER_HIST_ID, CAST(:PERIOD AS INTEGER), STICKER
            FROM SUPPLIER
            WHERE IS_NZOK_SUPPLIER = 'T')"},
                         {EPastList::Suppliers}});
        break;
    case ukDrugDiseaseAge:
        Works.push_back(LinksWithAges(FileName));
        break;
    case ukFix:
    case ukUndefined:
        throw EError("Този файл не е актуализация на НЗОК.");
    }
    return Works;
}

TListWork SulfanylUreaCodes(const QString& FileName)
{
    return {std::make_unique<TTaggedRows>(FileName, "su_article"),
            TRowFile{"", "", {{WholeRow, "NZOK_CODE", vkTrimmed, CodeLength}}, IntoTable("NHIF_SU_GROUP")},
            {"DELETE FROM NHIF_SU_GROUP"}};
}

// The fund's notes to its medicines. A note is numbered by
// its place in the file, and rows without a note count, too.
TListWork FundNotes(const QString& FileName)
{
    return {std::make_unique<TTaggedRows>(FileName),
            TRowFile{"",
                     "",
                     {{RowNumber, "ID"},
                      {"NZOK_CODE", "NZOK_CODE", vkTrimmed, CodeLength},
                      {"INFO_TEXT", "INFO_TEXT", vkText, 2000}},
                     IntoTable("NHIF_XLS_INFO"),
                     [](TRow& Row) {
                         return !Row["NZOK_CODE"].isNull() &&
                                !Row["INFO_TEXT"].toString().trimmed().isEmpty();
                     }},
            {"DELETE FROM NHIF_XLS_INFO"}};
}
