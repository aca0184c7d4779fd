#include "Src/core/database/StockLedger.h"

#include "Library/messages/WaitForm.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"

bool TakeQuantity(int DeliveryItemID, int Quantity)
{
    return GetQueryValue("EXECUTE PROCEDURE SP_TAKE_QUANTITY (:LOT, :QUANTITY)",
                         {{"LOT", DeliveryItemID}, {"QUANTITY", Quantity}}) == "T";
}

static QSet<int> CheckSomeLots(const QList<TKnownLot>& Lots)
{
    QStringList Places;
    TParams IDs;
    QHash<int, TKnownLot> Known;
    for (const TKnownLot& Lot : Lots) {
        const QString Place = QString("LOT_%1").arg(IDs.size());
        Places += ":" + Place;
        IDs.append({Place, Lot.ID});
        Known.insert(Lot.ID, Lot);
    }
    const auto Rows = OpenQuery(QString(R"(
        SELECT L.ID, L.ARTICLEID, M.FACTOR,
               IIF(FN_MAY_BE_SOLD(L.ID, L.IS_NOT_FOR_SALE, COALESCE(P.IS_BLOCKED, 'F'), CURRENT_CONNECTION), 'F', 'T')
                   IS_HELD
        FROM DELIVERY_ITEM L
        LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T'
        WHERE L.ID IN (%1))")
                                    .arg(Places.join(", ")),
                                IDs);
    QSet<int> Held;
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        const TKnownLot Lot = Known[Row["ID"].AsInteger()];
        const bool IsMoved = Lot.ArticleID != Row["ARTICLEID"].AsInteger();
        if (IsMoved || (!Row["FACTOR"].IsNull() && Lot.PackFactor != Row["FACTOR"].AsInteger()))
            throw EError(Format(
                IsMoved
                    ? "Движението на %s междувременно е прехвърлено към друга стока.\n"
                      "Изтрийте реда и въведете другата стока."
                    : "Мерките на %s междувременно са променени и количествата вече не са верни.\n"
                      "Изтрийте реда и въведете стоката отново; записан документ затворете и отворете пак.",
                {GetQueryValue("SELECT CYR_NAME FROM ARTICLE WHERE ID = :ID", {{"ID", Lot.ArticleID}})}));
        if (Row["IS_HELD"].AsBoolean())
            Held.insert(Lot.ID);
    }
    return Held;
}

QSet<int> CheckKnownLots(const QList<TKnownLot>& Lots)
{
    constexpr qsizetype MostPlaces = 1000; // a list of the database holds no more than 1500
    QSet<int> Held;
    for (qsizetype At = 0; At < Lots.size(); At += MostPlaces)
        Held += CheckSomeLots(Lots.mid(At, MostPlaces));
    return Held;
}

void RecalcDenormalizedQuantities()
{
    TDVExecWaitForm Wait("Опресняване на данните...");
    Wait.Show();
    ChangeDatabase({lkSales, lkStock, lkArticles}, [] {
        OpenQuery("SELECT * FROM SP_CHECK_QNT_LEFT_DENORM")->RowCount(); // each row read is one put right
        LastArtDenormAutoRecalcDate.Write(N18Date());
    });
}
