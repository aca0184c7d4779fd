#include "Src/stock/consignment/ConsignReversion.h"

#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/reports/NamedReports.h"
#include "Src/stock/counting/ArticleCount.h"

using TReturned = TConsignReversionArticle;

void TConsignReversionArticle::TakeTyped(const QString& Text)
{
    int Typed = 0;
    if (!ParseMeasuresQuantity(Text, Typed, MeasureID, Measures))
        throw EError(MalformedQuantity(Text));
    DeltaQuantity = std::clamp(Typed, 0, Returnable());
}

TConsignReversion::TConsignReversion()
    : Lines({
          {"ARTICLE_ID", &TReturned::ArticleID},
          {"ARTICLE_NAME", &TReturned::ArticleName},
          {"PARCEL_NO", &TReturned::ParcelNo},
          {"MEASURE_NAME", &TReturned::MeasureName},
          {"QUANTITY_STRING", [](const TReturned& Line) { return Line.Text(Line.Quantity); }},
          {"QUANTITY_LEFT_STRING", [](const TReturned& Line) { return Line.Text(Line.QuantityLeft); }},
          {"DELTA_QUANTITY_STRING", [](const TReturned& Line) { return Line.Text(Line.DeltaQuantity); },
           [](TReturned& Line, const QVariant& Typed) { Line.TakeTyped(Typed.toString()); }},
      })
{}

bool TConsignReversion::IsModified() const
{
    for (const TReturned& Line : Lines)
        if (Line.DeltaQuantity != Line.StoredDelta)
            return true;
    return false;
}

void TConsignReversion::LoadFromDelivery(int Delivery)
{
    ID = -1;
    DeliveryID = Delivery;
    LoadLines();
}

void TConsignReversion::Load(int DocumentNo)
{
    const QVariantList Header =
        GetQueryValue(
            "SELECT ID, DELIVERY_ID, REMARK FROM INV_COR WHERE DOCUMENT_TYPE_ID = :TYPE AND DOCUMENT_NO = :NO",
            {{"TYPE", DocumentTypeID}, {"NO", DocumentNo}})
            .toList();
    if (Header.isEmpty())
        throw EError(Format("Не е намерено връщане от консигнация с номер %d.", {DocumentNo}));
    ID = Header[0].toInt();
    DeliveryID = Header[1].toInt();
    Remark = Header[2].toString();
    LoadLines();
}

void TConsignReversion::LoadLines()
{
    const auto Rows =
        OpenQuery(R"(SELECT L.ID, L.ARTICLEID, A.CYR_NAME, P.PARCEL_NO, L.MEASURE_ID, L.QUANTITY,
                            L.QUANTITY_LEFT,
                            (SELECT -SUM(QUANTITY) FROM INV_COR_ITEM
                             WHERE INV_COR_ID = :ID AND DELIVERY_ITEM_ID = L.ID) RETURNED
                     FROM DELIVERY_ITEM L
                     LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
                     LEFT JOIN ARTICLE A ON A.ID = L.ARTICLEID
                     WHERE L.DELIVERY_ID = :DELIVERY
                     ORDER BY L.ID)",
                  {{"ID", ID}, {"DELIVERY", DeliveryID}});
    Lines.Clear();
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        TReturned& Line = Lines.Add();
        Line.DeliveryItemID = Row["ID"].AsInteger();
        Line.ArticleID = Row["ARTICLEID"].AsInteger();
        Line.ArticleName = Row["CYR_NAME"].AsString();
        Line.ParcelNo = Row["PARCEL_NO"].AsString();
        Line.MeasureID = Row["MEASURE_ID"].AsInteger();
        Line.Measures = LoadArticleMeasures(Line.ArticleID);
        if (!Line.Measures.empty())
            Line.MeasureName = Line.Measures[std::max(0, IndexOfMeasure(Line.Measures, Line.MeasureID))].Name;
        Line.Quantity = Row["QUANTITY"].AsInteger();
        Line.QuantityLeft = Row["QUANTITY_LEFT"].AsInteger();
        Line.DeltaQuantity = Line.StoredDelta = Row["RETURNED"].AsInteger();
    }
}

void TConsignReversion::ReturnAll()
{
    for (TReturned& Line : Lines)
        Line.DeltaQuantity = Line.Returnable();
}

void TConsignReversion::FollowStock()
{
    for (TReturned& Line : Lines)
        Line.QuantityLeft = GetLotQuantityLeft(Line.DeliveryItemID);
}

void TConsignReversion::Save()
{
    if (!IsModified())
        return;
    int StoredID = ID;
    try {
        ChangeDatabase({lkStock, lkIssueDocuments}, [&] { Store(StoredID); });
    } catch (const EError&) {
        FollowStock();
        throw;
    }
    ID = StoredID;
    for (TReturned& Line : Lines)
        Line.StoredDelta = Line.DeltaQuantity;
    FollowStock();
}

void TConsignReversion::Store(int& StoredID) const
{
    if (IsNew())
        StoredID = InsertInvCor({.TypeID = DocumentTypeID,
                                 .Date = N18Now(),
                                 .UserID = GetCurrentUserID(),
                                 .Remark = Remark.isEmpty() ? QString() : Remark,
                                 .DeliveryID = DeliveryID})
                       .ID;
    else if (!RecordExistsByKey("INV_COR", "ID", ID))
        throw EError("Междувременно документът е изтрит от друг компютър.");

    QList<TKnownLot> Lots;
    for (const TReturned& Line : Lines) {
        if (Line.DeltaQuantity == Line.StoredDelta)
            continue;
        if (const QString Why = WhyArticleIsFrozen(Line.ArticleID, dkConsignment); !Why.isEmpty())
            throw EError(Line.ArticleName + "\n" + Why);
        Lots.append({Line.DeliveryItemID, Line.ArticleID, AtomicFactor(Line.Measures)});
    }
    CheckKnownLots(Lots);

    const TParams Document{{"ID", StoredID}};
    for (const TReturned& Line : Lines) {
        if (Line.DeltaQuantity == Line.StoredDelta)
            continue;
        const int Returned =
            GetQueryValue(
                "SELECT -SUM(QUANTITY) FROM INV_COR_ITEM WHERE INV_COR_ID = :ID AND DELIVERY_ITEM_ID = :LOT",
                Document + TParams{{"LOT", Line.DeliveryItemID}})
                .toInt();
        if (Returned != Line.StoredDelta)
            throw EError(Line.ArticleName + "\nВръщането ѝ междувременно е променено от друго работно място. Затворете "
                                            "документа без запис и го отворете отново.");
        if (!TakeWithInvCor(StoredID, Line.DeliveryItemID, Line.DeltaQuantity - Returned))
            throw EError(
                Format("Невъзможно връщане на %u %s на %s. Вероятно междувременно количеството е коригирано "
                       "на друго гише.",
                       {Line.DeltaQuantity, GetAtomicMeasureName(Line.ArticleID), Line.ArticleName}));
    }
    ExecSQL("DELETE FROM INV_COR_ITEM WHERE INV_COR_ID = :ID AND QUANTITY = 0", Document);
    if (!QueryHasRows("SELECT FIRST 1 ID FROM INV_COR_ITEM WHERE INV_COR_ID = :ID", Document)) {
        ExecSQL("DELETE FROM INV_COR WHERE ID = :ID", Document);
        StoredID = -1;
    }
}

void TConsignReversion::Print()
{
    PrintNamedDocument("Връщане от консигнация", *this);
}
