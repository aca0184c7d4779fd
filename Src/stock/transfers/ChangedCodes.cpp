#include "Src/stock/transfers/ChangedCodes.h"

#include "Platform/db/Statement.h"
#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/users/Session.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/stock/transfers/StoreTransfer.h"

namespace {

TChangedCode::TSide SideOf(int ArticleID)
{
    const QVariantList Row = GetQueryValue(R"(
        SELECT N.NZOK_CODE, A.CYR_NAME
        FROM ARTICLE_NZOK N
        INNER JOIN ARTICLE A ON A.ID = N.ID
        WHERE N.ID = :ID)",
                                           {{"ID", ArticleID}})
                                 .toList();
    return {ArticleID, Row.value(0).toString(), Row.value(1).toString()};
}

// A code in the fund's newest list.
struct TListedCode {
    int ArticleID;
    QString Name; // without the part that is spelled in different ways
    bool IsActive;
};

// A name that can be compared. What follows the form of a medicine is written in many ways, so strength and
// pack size take its place.
QString NameWithoutForm(const QString& Name, const QString& Form, const QString& Strength, int PerPack)
{
    const qsizetype At = Form.isEmpty() ? -1 : Name.indexOf(Form);
    return At < 0 ? Name : Name.left(At) + ' ' + Strength + " X " + QString::number(PerPack);
}

std::vector<TListedCode> ReadNewestList()
{
    constexpr char Sql[] = R"(
        SELECT A.ID, H.IS_ACTIVE, A.NAME, UPPER(MN.NAME), UPPER(A.ACTIVE_QUANTITY), N.QUANTITY_PER_PACK
        FROM NHIF_ART_NZOK_HIST H
        INNER JOIN ARTICLE_NZOK N ON N.NZOK_CODE = H.NZOK_CODE
        INNER JOIN ARTICLE A ON A.ID = N.ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
        WHERE H.PRESCRIPTION_TYPE_ID <> 8 -- veterans and the like
          AND H.NHIF_PERIOD_ID = (
              SELECT FIRST 1 P.ID
              FROM NHIF_PERIOD P
              WHERE EXISTS (SELECT 1 FROM NHIF_ART_NZOK_HIST L WHERE L.NHIF_PERIOD_ID = P.ID)
              ORDER BY P.START_DATE DESC)
        ORDER BY H.NZOK_CODE)";
    std::vector<TListedCode> Codes;
    ForEachRow(DM->MainTransaction, Sql, {}, [&](const TStatement& Row) {
        Codes.push_back({Row.Value(0).toInt(),
                         NameWithoutForm(Row.Value(2).toString(), Row.Value(3).toString(),
                                         Row.Value(4).toString(), Row.Value(5).toInt()),
                         IsTrue(Row.Value(1).toString())});
    });
    return Codes;
}

} // namespace

TChangedCodes::TChangedCodes()
    : TObjectList({
          {"ARTICLE_ID", [](const TChangedCode& Pair) { return Pair.Old.ID; }},
          {"ARTICLE_NZOK_CODE", [](const TChangedCode& Pair) { return Pair.Old.NZOKCode; }, 5},
          {"ARTICLE_NAME", [](const TChangedCode& Pair) { return Pair.Old.Name; }, 100},
          {"DEST_ARTICLE_ID", [](const TChangedCode& Pair) { return Pair.New.ID; }},
          {"DEST_ARTICLE_NZOK_CODE", [](const TChangedCode& Pair) { return Pair.New.NZOKCode; }, 5},
          {"DEST_ARTICLE_NAME", [](const TChangedCode& Pair) { return Pair.New.Name; }, 100},
          {"MEASURES_IDENTICAL", &TChangedCode::MeasuresIdentical},
      })
{
    OnNew = {}; // the grid adds no rows
}

TChangedCode* TChangedCodes::Find(const QString& OldCode) const
{
    for (TChangedCode& Pair : *this)
        if (Pair.Old.NZOKCode == OldCode)
            return &Pair;
    return nullptr;
}

void TChangedCodes::FindPairs(bool InStockOnly, bool AllStores,
                              const std::function<void(int Done, int Total)>& Progress)
{
    const std::vector<TListedCode> Codes = ReadNewestList();
    QHash<QString, int> Active; // the first article of each name
    for (const TListedCode& Code : Codes)
        if (Code.IsActive && !Active.contains(Code.Name))
            Active.insert(Code.Name, Code.ArticleID);
    for (size_t At = 0; At < Codes.size(); ++At) {
        Progress(static_cast<int>(At), static_cast<int>(Codes.size()));
        const TListedCode& Code = Codes[At];
        const int NewID = Active.value(Code.Name, -1);
        if (Code.IsActive || NewID < 0 ||
            (InStockOnly && GetArticleQuantityLeft(Code.ArticleID, dkNZOK, AllStores) == 0))
            continue;
        const TChangedCode::TSide Old = SideOf(Code.ArticleID);
        TChangedCode* Pair = Find(Old.NZOKCode);
        Link(Pair ? *Pair : Add(std::make_unique<TChangedCode>(TChangedCode{Old})), NewID);
    }
}

TChangedCode& TChangedCodes::AddOld(int ArticleID)
{
    const TChangedCode::TSide Old = SideOf(ArticleID);
    if (Find(Old.NZOKCode))
        throw EError("Избраната стока вече присъства в списъка!");
    return Add(std::make_unique<TChangedCode>(TChangedCode{Old}));
}

void TChangedCodes::Link(TChangedCode& Pair, int NewArticleID)
{
    Pair.New = SideOf(NewArticleID);
    CompareMeasures(Pair);
}

void TChangedCodes::CompareMeasures(TChangedCode& Pair)
{
    Pair.MeasuresIdentical =
        Pair.New.ID > 0 && GetAtomicMeasureFactor(Pair.Old.ID) == GetAtomicMeasureFactor(Pair.New.ID);
}

void TChangedCodes::Transfer(bool AllStores, const std::function<void(int Done, int Total)>& Progress) const
{
    for (int At = 0; At < Count(); ++At) {
        Progress(At, Count());
        const TChangedCode& Pair = (*this)[At];
        if (!Pair.MayMove() || Pair.New.ID == Pair.Old.ID)
            continue;
        const int Factor = GetAtomicMeasureFactor(Pair.Old.ID);
        const auto Lots = OpenQuery(R"(
            SELECT DI.ID, DI.QUANTITY_LEFT, D.DEL_TYPE_ID
            FROM DELIVERY_ITEM DI
            INNER JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
            WHERE DI.ARTICLEID = :ID AND DI.QUANTITY_LEFT > 0 AND (D.DEL_TYPE_ID = 2 OR :ALL_STORES = 'T')
            ORDER BY DI.ID)",
                                    {{"ID", Pair.Old.ID}, {"ALL_STORES", AllStores}});
        Lots->Fetch(std::numeric_limits<int>::max()); // reads all lots before the first one is moved
        for (TDataSet& Lot = *Lots; !Lot.IsEof(); Lot.Next()) {
            TStoreTransfer Move;
            Move.IsNZOKLinkedArticlesTransfer = true;
            const TDeliveryKind Store = KindOfStore(Lot["DEL_TYPE_ID"].AsInteger());
            Move.TransferQuantity(GetCurrentUserID(), Store, Store,
                                  {Lot["ID"].AsInteger(), Pair.Old.ID, Factor},
                                  Lot["QUANTITY_LEFT"].AsInteger(), Pair.New.ID);
        }
    }
}
