#include "Src/nzok-lists/medicines/MedicineMerge.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/db/Statement.h"
#include "Platform/values/Currency.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleKinds.h"

namespace {

// The day from which the packs of the newest list hold; null once the medicines have them.
const TEnvVar<QDate> PacksDue{"NZOKPacksDue"};

const QStringList ArticleColumns{"NAME",     "CYR_NAME",   "GENERICA", "ACTIVE_QUANTITY",
                                 "ATC_CODE", "PRODUCER_ID"},
    FundColumns{"NZOK_GROUP",
                "REINBURSEMENT",
                "MAX_PRICE",
                "MAX_PATIENT_PRICE",
                "QUANTITY_PER_PACK",
                "PRODUCT_GROUP_ID",
                "MEDICAL_ARTICLE_TYPE_ID",
                "PRESCRIPTION_TYPE_ID",
                "IS_ACTIVE",
                "IS_FREE",
                "IS_FULLY_PAID",
                "IS_DIVISIBLE",
                "IS_CONTRACT_DISCOUNTED"};

QStringList ColumnsIn(const TRowFile& File, const QStringList& Columns)
{
    QStringList Found;
    for (const QString& Column : Columns)
        if (std::ranges::any_of(File.Values, [&](const TRowValue& Value) { return Value.To == Column; }))
            Found += Column;
    return Found;
}

bool IsSame(const QVariant& Stored, const QVariant& Listed)
{
    if (Listed.typeId() == QMetaType::Bool)
        return IsTrue(Stored.toString()) == Listed.toBool();
    if (Listed.typeId() == qMetaTypeId<Currency>())
        return !Stored.isNull() && Stored.value<Currency>() == Listed.value<Currency>();
    return Stored.toString() == Listed.toString();
}

// Runs a change and answers the reason when it was refused, which the pharmacy has to settle. Lost
// connections and locks raise as usual.
QString RefusalOf(const std::function<void()>& Change)
{
    try {
        Change();
    } catch (const EDatabaseError&) {
        throw;
    } catch (const ELocked&) {
        throw;
    } catch (const EError& Refusal) {
        return Refusal.Message();
    }
    return {};
}

// The ID of the row with that name in a small table. The row is added when it is missing.
int FindOrAdd(const QString& Name, const QString& Find, const QString& Generator, const QString& Insert)
{
    if (const QVariant ID = GetQueryValue(Find, {{"NAME", Name}}); !ID.isNull())
        return ID.toInt();
    const int ID = NextID(Generator);
    ExecSQL(Insert, {{"ID", ID}, {"NAME", Name}});
    return ID;
}

} // namespace

TRowTarget TMedicineMerge::Into(const std::shared_ptr<TMedicineMerge>& Merge)
{
    return TRowTarget([Merge](const TRowFile& File) {
        Merge->Begin(File);
        return [Merge](TRow& Row) { Merge->Take(Row); };
    });
}

void TMedicineMerge::Begin(const TRowFile& File)
{
    const QStringList OfArticle = ColumnsIn(File, ArticleColumns), OfFund = ColumnsIn(File, FundColumns);
    FColumns = OfArticle + OfFund;
    FArticleColumns = OfArticle.size();
    FKeepsNames = KeepsArticleNames();
    FMedicines.clear();
    FCommonCodes.clear();
    ForEachRow(DM->MainTransaction,
               QString(R"(
        SELECT A.%1, N.%2, N.ID, N.NZOK_CODE, M.ID, M.MEASURE_NAME_ID, M.FACTOR, MN.NAME
        FROM ARTICLE_NZOK N
        INNER JOIN ARTICLE A ON A.ID = N.ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = N.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID)")
                   .arg(OfArticle.join(", A."), OfFund.join(", N.")),
               {}, [this](const TStatement& Row) {
                   TMedicine Medicine;
                   int At = 0;
                   for (; At < FColumns.size(); ++At)
                       Medicine.Values.push_back(Row.Value(At));
                   Medicine.ID = Row.Value(At).toInt();
                   Medicine.MeasureID = Row.Value(At + 2).toInt();
                   Medicine.MeasureNameID = Row.Value(At + 3).toInt();
                   Medicine.Factor = Row.Value(At + 4).toInt();
                   Medicine.MeasureName = Row.Value(At + 5).toString();
                   FMedicines.insert(Row.Value(At + 1).toString(), Medicine);
               });
    ForEachRow(DM->MainTransaction, "SELECT NZOK_CODE, CPR_CODE FROM NHIF_MAPPING", {},
               [this](const TStatement& Row) {
                   FCommonCodes.insert(Row.Value(0).toString(), Row.Value(1).toString());
               });
}

void TMedicineMerge::Take(TRow& Row)
{
    Row["PRODUCER_ID"] = ProducerID(Row["PRODUCER"].toString());
    const QString Code = Row["NZOK_CODE"].toString();
    const auto Found = FMedicines.find(Code);
    const bool IsNew = Found == FMedicines.end();
    const QString Refusal = RefusalOf([&] {
        const int Factor = Row["QUANTITY_PER_PACK"].toInt();
        if (IsNew)
            Add(Row);
        else if (Found->Factor == Factor)
            RenameMeasure(Row, *Found);
        else if (FListDate > N18Date())
            FPacksWait = true;
        else
            ChangePack(*Found, Factor, MeasureNameID(Row["MEASURE"].toString()));
    });
    if (!Refusal.isEmpty())
        throw ERowFault(Code + ' ' + Row["CYR_NAME"].toString() + ": " + Refusal);
    WriteCommonCode(Row);
    if (IsNew)
        return;
    Found->IsListed = true;
    if (FKeepsNames)
        for (const char* Name : {"NAME", "CYR_NAME"})
            Row[Name] = Found->Values[FColumns.indexOf(Name)];
    WriteChanges(Row, *Found);
}

void TMedicineMerge::Add(const TRow& Row)
{
    TMedicine Medicine{0,
                       {},
                       0,
                       MeasureNameID(Row["MEASURE"].toString()),
                       Row["QUANTITY_PER_PACK"].toInt(),
                       Row["MEASURE"].toString(),
                       true};
    ChangeDatabase({}, [&] {
        TArticle Article;
        Article.MakeNew(Medicine.Factor, Medicine.MeasureName);
        for (const QString& Column : FColumns) {
            const QVariant& Value = Medicine.Values.emplace_back(Row[Column.toLatin1()]);
            Article.setProperty(Column == "NAME" ? "ANAME" : Column.toLatin1().constData(), Value);
        }
        Article.SetNZOK_CODE(Row["NZOK_CODE"].toString());
        Article.SetIS_MEDICINE(Article.PRODUCT_GROUP_ID() <= pgMedicines);
        Article.SetWITH_PRESCRIPTION_ONLY(Article.IS_MEDICINE()); // the fund's lists don't tell
        Article.Save(false);
        Medicine.ID = Article.ID();
        Medicine.MeasureID = Article.AtomicMeasureID();
    });
    FMedicines.insert(Row["NZOK_CODE"].toString(), Medicine);
}

// Gives a medicine another pack, with its lots and documents. Raises when that is refused.
void TMedicineMerge::ChangePack(const TMedicine& Medicine, int Factor, int NameID)
{
    ChangeDatabase({}, [&] {
        TArticle Article;
        Article.Load(Medicine.ID);
        TArticleMeasures Measures = Article.Measures();
        if (Factor == 1)
            Measures.resize(1);
        else if (Measures.size() > 1)
            Measures.back() = MakeMeasure(Medicine.MeasureID, NameID, Factor);
        else
            Measures.push_back(MakeMeasure(NextID("MEASURE_ID"), NameID, Factor));
        CheckMeasures(Measures);
        TBlockedForDirectSaleMeasures Blocked = Article.BlockedForDirectSale();
        if (Factor > 1 && Blocked.remove(Medicine.MeasureNameID))
            Blocked.insert(NameID);
        Article.SetMeasures(Measures);
        Article.SetBlockedForDirectSale(Blocked);
        Article.Save(false);
    });
}

// Renames the smallest measure when the list has another name for it. No quantity changes.
void TMedicineMerge::RenameMeasure(const TRow& Row, const TMedicine& Medicine)
{
    const QString Name = Row["MEASURE"].toString();
    if (Medicine.Factor == 1 || Name.isEmpty() ||
        Name.compare(Medicine.MeasureName, Qt::CaseInsensitive) == 0)
        return;
    const TParams Change{
        {"ID", Medicine.ID}, {"OLD_NAME", Medicine.MeasureNameID}, {"NEW_NAME", MeasureNameID(Name)}};
    if (QueryHasRows("SELECT ID FROM MEASURE WHERE ARTICLE_ID = :ID AND MEASURE_NAME_ID = :NAME",
                     {{"ID", Medicine.ID}, {"NAME", MeasureNameID(Name)}}))
        return;
    for (const char* Table : {"MEASURE", "BLOCKED_DSALE_MEASURE"})
        ExecSQL(QString(R"(
            UPDATE %1
            SET MEASURE_NAME_ID = :NEW_NAME
            WHERE ARTICLE_ID = :ID AND MEASURE_NAME_ID = :OLD_NAME)")
                    .arg(Table),
                Change);
}

void TMedicineMerge::WriteChanges(const TRow& Row, const TMedicine& Medicine)
{
    const auto Write = [&](const char* Table, qsizetype From, qsizetype To) {
        const auto IsSameAt = [&](qsizetype At) {
            return IsSame(Medicine.Values[At], Row[FColumns[At].toLatin1()]);
        };
        qsizetype At = From;
        while (At < To && IsSameAt(At))
            ++At;
        if (At == To)
            return;
        QStringList Setters;
        TParams Params{{"ID", Medicine.ID}};
        for (At = From; At < To; ++At) {
            Setters += FColumns[At] + " = :" + FColumns[At];
            Params.append({FColumns[At], Row[FColumns[At].toLatin1()]});
        }
        ExecSQL(QString("UPDATE %1 SET %2 WHERE ID = :ID").arg(Table, Setters.join(", ")), Params);
    };
    Write("ARTICLE", 0, FArticleColumns);
    Write("ARTICLE_NZOK", FArticleColumns, FColumns.size());
}

void TMedicineMerge::WriteCommonCode(const TRow& Row)
{
    const QString Code = Row["NZOK_CODE"].toString(), Common = Row["CPR_CODE"].toString();
    if (!Common.isEmpty() && FCommonCodes.value(Code) != Common)
        ExecSQL(
            "UPDATE OR INSERT INTO NHIF_MAPPING (NZOK_CODE, CPR_CODE) VALUES (:CODE, :COMMON) MATCHING (NZOK_CODE)",
            {{"CODE", Code}, {"COMMON", Common}});
}

void TMedicineMerge::Finish()
{
    if (FPacksWait)
        PacksDue.Write(FListDate);
    const qsizetype IsActive = FColumns.indexOf("IS_ACTIVE");
    for (const TMedicine& Medicine : FMedicines)
        if (!Medicine.IsListed && IsTrue(Medicine.Values[IsActive].toString()))
            ExecSQL("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'F' WHERE ID = :ID", {{"ID", Medicine.ID}});
}

QStringList TMedicineMerge::ChangeDuePacks()
{
    const auto AreDue = [] { return PacksDue().isValid() && PacksDue() <= N18Date(); };
    QStringList Refusals;
    if (!AreDue())
        return Refusals;
    ChangeDatabase({lkSales, lkStock, lkIssueDocuments, lkArticles}, [&] {
        if (!AreDue()) // another workstation has just done it
            return;
        const auto Changed = OpenQuery(R"(
            SELECT N.ID, N.NZOK_CODE, N.QUANTITY_PER_PACK, M.ID MEASURE_ID, M.MEASURE_NAME_ID,
                   COALESCE(H.DRUG_FORM, MN.NAME) MEASURE, P.PERIOD_ID
            FROM ARTICLE_NZOK N
            JOIN MEASURE M ON M.ARTICLE_ID = N.ID AND M.IS_ATOMIC = 'T'
            JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
            LEFT JOIN SP_GET_NHIF_PERIOD(:DAY) P ON TRUE
            LEFT JOIN NHIF_ART_NZOK_NAME_HIST H ON H.NHIF_PERIOD_ID = P.PERIOD_ID AND H.NZOK_CODE = N.NZOK_CODE
            WHERE N.IS_ACTIVE = 'T' AND N.QUANTITY_PER_PACK > 0 AND N.QUANTITY_PER_PACK <> M.FACTOR)",
                                       {{"DAY", PacksDue()}});
        for (; !Changed->IsEof(); Changed->Next()) {
            TDataSet& Row = *Changed;
            const TMedicine Medicine{
                Row["ID"].AsInteger(), {}, Row["MEASURE_ID"].AsInteger(), Row["MEASURE_NAME_ID"].AsInteger()};
            const QString Refusal = RefusalOf([&] {
                ChangePack(Medicine, Row["QUANTITY_PER_PACK"].AsInteger(),
                           MeasureNameID(Row["MEASURE"].AsString()));
            });
            if (Refusal.isEmpty())
                continue;
            const QVariant Code = Row["NZOK_CODE"].Value();
            Refusals += Code.toString() + ": " + Refusal;
            ExecSQL("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'F' WHERE NZOK_CODE = :CODE", {{"CODE", Code}});
            ExecSQL(
                "UPDATE NHIF_ART_NZOK_HIST SET IS_ACTIVE = 'F' WHERE NHIF_PERIOD_ID = :PERIOD AND NZOK_CODE = :CODE",
                {{"PERIOD", Row["PERIOD_ID"].Value()}, {"CODE", Code}});
        }
        PacksDue.Write({});
    });
    return Refusals;
}

int TMedicineMerge::ProducerID(const QString& Name)
{
    if (Name.trimmed().isEmpty())
        return 0;
    int& ID = FProducers[Name];
    if (ID == 0)
        ID = FindOrAdd(Name, "SELECT FIRST 1 ID FROM PRODUCER WHERE NAME = :NAME", "PRODUCER_ID",
                       "INSERT INTO PRODUCER (ID, NAME, IS_ACTIVE) VALUES (:ID, :NAME, 'T')");
    return ID;
}

int TMedicineMerge::MeasureNameID(const QString& Name)
{
    int& ID = FMeasureNames[Name.toUpper()];
    if (ID == 0)
        ID = FindOrAdd(Name, "SELECT FIRST 1 ID FROM MEASURE_NAME WHERE UPPER(NAME) = UPPER(:NAME)",
                       "MEASURE_NAME_ID",
                       "INSERT INTO MEASURE_NAME (ID, NAME, SHORT_NAME) VALUES (:ID, :NAME, :NAME)");
    return ID;
}
