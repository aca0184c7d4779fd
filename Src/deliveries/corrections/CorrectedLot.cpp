#include "Src/deliveries/corrections/CorrectedLot.h"

#include "Library/values/Rounding.h"
#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/editor/DeliveryLines.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"

bool TCorrectedLot::CorrectsPrice() const
{
    return !RoundCurrencyTo3(rmHalfUp, DELTA_PRICE).IsZero();
}

Currency TCorrectedLot::TotalDeltaPrice() const
{
    const Currency Changed = CorrectsQuantity() ? ExactBuyPrice * CORRECTED_QUANTITY : DELTA_PRICE * QUANTITY;
    return RoundBuyPrice(Changed / AtomicFactor(Measures));
}

QString TCorrectedLot::Settle(TDeliveryKind Kind)
{
    QStringList Faults;
    int Quantity = CORRECTED_QUANTITY;
    if (!ParseMeasuresQuantity(TypedQuantity.trimmed().isEmpty() ? "0" : TypedQuantity, Quantity, MEASURE_ID,
                               Measures)) {
        Faults += QString("„%1“ не е количество. Въведете например -1 или -1/5.").arg(TypedQuantity);
        Quantity = CORRECTED_QUANTITY;
    }
    try {
        CheckArticleMayMove(ARTICLE_ID, Kind);
    } catch (const EError& Refusal) {
        Faults += Refusal.Message();
        Quantity = OLD_CORRECTED_QUANTITY;
    }
    if (qint64(QUANTITY_LEFT) - OLD_CORRECTED_QUANTITY + Quantity < 0 && Quantity != CORRECTED_QUANTITY) {
        Faults += "Оставащото количество не може да е отрицателно!";
        Quantity = CORRECTED_QUANTITY;
    }
    const bool HadQuantity = CorrectsQuantity();
    CORRECTED_QUANTITY = Quantity;
    if (RoundCurrencyTo3(rmHalfUp, TypedDeltaPrice) != RoundCurrencyTo3(rmHalfUp, DELTA_PRICE))
        DELTA_PRICE = TypedDeltaPrice;
    if (CorrectsQuantity() && CorrectsPrice()) { // a line corrects one of the two: the older correction stays
        if (HadQuantity)
            DELTA_PRICE = 0;
        else
            CORRECTED_QUANTITY = 0;
    }
    if (const Currency Left = BUY_PRICE + RoundBuyPrice(DELTA_PRICE); DELTA_PRICE < 0 && Left <= 0) {
        DELTA_PRICE = -ExactBuyPrice; // the shown price would leave a debt of some cents
        if (Left < 0)
            Faults += "Покупната цена не може да бъде отрицателна!";
    }
    TypedQuantity = Text(CORRECTED_QUANTITY);
    TypedDeltaPrice = DELTA_PRICE;
    return Faults.join("\r\n");
}

namespace {

std::vector<TObjectColumn<TCorrectedLot>> CorrectedLotColumns()
{
    using L = TCorrectedLot;
    return {
        {"ARTICLE_ID", &L::ARTICLE_ID},
        {"NZOK_CODE", &L::NZOK_CODE, 10},
        {"ARTICLE_NAME", &L::ARTICLE_NAME, 100},
        {"PARCEL_NO", &L::PARCEL_NO, 50},
        {"MEASURE_NAME", &L::MEASURE_NAME, 100},
        {"QUANTITY_LEFT", &L::QUANTITY_LEFT},
        {"CORRECTED_QUANTITY", &L::CORRECTED_QUANTITY},
        {"QUANTITY_VISUAL", [](const L& Lot) { return Lot.Text(Lot.QUANTITY); }, 100},
        {"QUANTITY_LEFT_VISUAL", [](const L& Lot) { return Lot.Text(Lot.QUANTITY_LEFT); }, 100},
        {"CORRECTED_QUANTITY_VISUAL", &L::TypedQuantity,
         [](L& Lot, const QVariant& Text) { Lot.TypedQuantity = Text.toString(); }, 100},
        {"BUY_PRICE", &L::BUY_PRICE},
        {"DELTA_PRICE", &L::TypedDeltaPrice,
         [](L& Lot, const QVariant& Price) { Lot.TypedDeltaPrice = Price.value<Currency>(); }},
        {"TOTAL_DELTA_PRICE", &L::TotalDeltaPrice},
    };
}

} // namespace

TCorrectedLots::TCorrectedLots() : TObjectList(CorrectedLotColumns()) {}

void TCorrectedLots::Load(int DeliveryID, int CorrectionID)
{
    Clear();
    Stored.Forget();
    Stored.See({"INV_COR_ITEM", "INV_COR_ID", {"QUANTITY", "DELTA_PRICE"}}, CorrectionID);
    const auto Rows = OpenQuery(R"(
        SELECT DI.ID, DI.ARTICLEID, DI.MEASURE_ID, DI.QUANTITY + COALESCE(EARLIER.QUANTITY, 0) QUANTITY, DI.QUANTITY_LEFT,
               DI.BUY_PRICE + COALESCE(EARLIER.DELTA_PRICE, 0) BUY_PRICE, A.CYR_NAME, AN.NZOK_CODE, P.PARCEL_NO,
               C.QUANTITY CORRECTED, C.DELTA_PRICE
        FROM DELIVERY_ITEM DI
        LEFT JOIN (SELECT E.DELIVERY_ITEM_ID, SUM(E.QUANTITY) QUANTITY, SUM(E.DELTA_PRICE) DELTA_PRICE
                   FROM INV_COR H
                   JOIN INV_COR_ITEM E ON E.INV_COR_ID = H.ID
                   WHERE H.DELIVERY_ID = :DELIVERY AND H.DOCUMENT_TYPE_ID + 0 IN (1, 6)
                     AND (:CORRECTION < 0 OR H.ID < :CORRECTION)
                   GROUP BY E.DELIVERY_ITEM_ID) EARLIER ON EARLIER.DELIVERY_ITEM_ID = DI.ID  -- as paper and debt count
        LEFT JOIN (SELECT DELIVERY_ITEM_ID, SUM(QUANTITY) QUANTITY, SUM(DELTA_PRICE) DELTA_PRICE
                   FROM INV_COR_ITEM
                   WHERE INV_COR_ID = :CORRECTION
                   GROUP BY DELIVERY_ITEM_ID) C ON C.DELIVERY_ITEM_ID = DI.ID  -- may stand in several rows
        LEFT JOIN PARCEL P ON P.ID = DI.PARCEL_ID
        LEFT JOIN ARTICLE A ON A.ID = DI.ARTICLEID
        LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
        WHERE DI.DELIVERY_ID = :DELIVERY
        ORDER BY DI.ID)",
                                {{"DELIVERY", DeliveryID}, {"CORRECTION", CorrectionID}});
    for (TQuery& Row = *Rows; !Row.IsEof(); Row.Next()) {
        TCorrectedLot& Lot = Add();
        Lot.DELIVERY_ITEM_ID = Row["ID"].AsInteger();
        Lot.ARTICLE_ID = Row["ARTICLEID"].AsInteger();
        Lot.ARTICLE_NAME = Row["CYR_NAME"].AsString();
        Lot.NZOK_CODE = Row["NZOK_CODE"].AsString();
        Lot.PARCEL_NO = Row["PARCEL_NO"].AsString();
        Lot.MEASURE_ID = Row["MEASURE_ID"].AsInteger();
        Lot.Measures = LoadArticleMeasures(Lot.ARTICLE_ID);
        if (!Lot.Measures.empty())
            Lot.MEASURE_NAME = Lot.Measures[qMax(0, IndexOfMeasure(Lot.Measures, Lot.MEASURE_ID))].Name;
        Lot.QUANTITY = Row["QUANTITY"].AsInteger();
        Lot.QUANTITY_LEFT = Row["QUANTITY_LEFT"].AsInteger();
        Lot.ExactBuyPrice = Row["BUY_PRICE"].AsCurrency();
        Lot.BUY_PRICE = RoundBuyPrice(Lot.ExactBuyPrice);
        Lot.CORRECTED_QUANTITY = Lot.OLD_CORRECTED_QUANTITY = Row["CORRECTED"].AsInteger();
        Lot.TypedQuantity = Lot.Text(Lot.CORRECTED_QUANTITY);
        Lot.TypedDeltaPrice = Lot.DELTA_PRICE = Row["DELTA_PRICE"].AsCurrency();
    }
}

bool TCorrectedLots::CorrectQuantities() const
{
    for (const TCorrectedLot& Lot : *this)
        if (Lot.CorrectsQuantity())
            return true;
    return false;
}

bool TCorrectedLots::CorrectPrices() const
{
    for (const TCorrectedLot& Lot : *this)
        if (Lot.CorrectsPrice())
            return true;
    return false;
}
