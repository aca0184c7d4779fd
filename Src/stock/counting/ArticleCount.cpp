#include "Src/stock/counting/ArticleCount.h"

#include "Library/values/Rounding.h"
#include "Platform/data/DataSet.h"
#include "Platform/values/Errors.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/Messages.h"

const char InventoryIsOver[] = "Инвентаризацията е приключена от някои друг! Промените по лекарството, \n"
                               "което редактирате в момента няма да бъдат запазени!";
const char ArticleIsNotListed[] = "Търсеното от вас лекарство не бе намерено!";

static Currency CorrectedBuyPrice(const TCountedLots& Lots)
{
    return RoundCurrencyTo2(rmHalfUp, Lots.BuyPrice) + RoundCurrencyTo2(rmHalfUp, Lots.DeltaPrice);
}

TArticleCount::TArticleCount(int ArticleID)
    : ArticleID(ArticleID),
      Lots({
          {"DELIVERY_TYPE_ID", &TCountedLots::DeliveryType},
          {"PARCEL_NO", &TCountedLots::ParcelNo},
          {"EXPIRY_DATE", &TCountedLots::ExpiryDate},
          {"SUPPLIER_NAME", &TCountedLots::SupplierName},
          {"SHELF_ID", &TCountedLots::ShelfID,
           [](TCountedLots& Row, const QVariant& ID) { Row.ShelfID = ID.toInt(); }},
          {"BUY_PRICE_VIS", &CorrectedBuyPrice},
          {"SALE_PRICE", &TCountedLots::SalePrice},
          {"MEASURE_NAME", [this](const TCountedLots&) { return Measure().Name; }},
          {"QUANTITY_LEFT", &TCountedLots::Left},
          {"QUANTITY_FOUND", &TCountedLots::Found},
          {"QUANTITY_LEFT_VIS", [this](const TCountedLots& Row) { return Text(Row.Left); }},
          {"QUANTITY_FOUND_VIS", [this](const TCountedLots& Row) { return Text(Row.Found); },
           [this](TCountedLots& Row, const QVariant& Typed) { Row.Found = Parsed(Typed.toString()); }},
      }),
      FMeasures(LoadArticleMeasures(ArticleID))
{
    if (FMeasures.empty())
        FMeasures.push_back({.IsAtomic = true});
}

void TArticleCount::AddLots(TDataSet& Rows)
{
    for (; !Rows.IsEof(); Rows.Next()) {
        const int Left = Rows["QUANTITY_LEFT"].AsInteger();
        const int Found = Left + Rows["QUANTITY_DELTA"].AsInteger();
        const int ShelfID = Rows["SHELF_ID"].AsInteger();
        Lots.Add() = {.LotID = Rows["LOT_ID"].AsInteger(),
                      .ParcelID = Rows["PARCEL_ID"].AsInteger(),
                      .SupplierID = Rows["SUPPLIER_ID"].AsInteger(),
                      .DeliveryType = Rows["DELIVERY_TYPE_ID"].AsInteger(),
                      .BuyPrice = Rows["BUY_PRICE"].AsCurrency(),
                      .SalePrice = Rows["SALE_PRICE"].AsCurrency(),
                      .DeltaPrice = Rows["DELTA_PRICE"].AsCurrency(),
                      .ParcelNo = Rows["PARCEL_NO"].AsString(),
                      .SupplierName = Rows["SUPPLIER_NAME"].AsString(),
                      .ExpiryDate = Rows["EXPIRY_DATE"].AsDate(),
                      .Left = Left,
                      .Found = std::max(Found, 0),
                      .ShelfID = ShelfID,
                      .StoredFound = Found,
                      .StoredShelfID = ShelfID};
    }
}

void TArticleCount::RefuseWhenOver() const
{
    if (IsOver())
        throw EError(InventoryIsOver);
}

void TArticleCount::FollowStock(const std::function<int(const TCountedLots&)>& LeftNow, bool IsCountedSince)
{
    QList<TKnownLot> Known;
    for (const TCountedLots& Row : Lots)
        if (Row.IsChanged())
            Known.append({Row.LotID, ArticleID, AtomicFactor(FMeasures)});
    CheckKnownLots(Known);

    bool IsDoubtful = false;
    for (TCountedLots& Row : Lots) {
        const int Moved = LeftNow(Row) - Row.Left;
        if (!IsCountedSince && (Row.Found == Row.Left || !Row.IsChanged()))
            Row.Found += Moved;
        else
            IsDoubtful |= Moved != 0;
        Row.Left += Moved;
        Row.StoredFound += Moved;
    }
    if (IsDoubtful)
        throw EError("Междувременно количеството е променено на друго гише. Проверете намереното количество "
                     "и потвърдете отново.");
}

QString TArticleCount::Text(int Quantity) const
{
    return QuantityToMeasuresText(Quantity, Measure().ID, FMeasures);
}

int TArticleCount::Parsed(const QString& Text) const
{
    int Quantity = 0;
    const bool IsRead = ParseMeasuresQuantity(Text, Quantity, Measure().ID, FMeasures);
    if (Quantity < 0 || Text.trimmed().startsWith('-'))
        throw EError("Количеството не може да е отрицателно!");
    if (!IsRead)
        throw EError(MalformedQuantity(Text));
    return Quantity;
}

QString MalformedQuantity(const QString& Text)
{
    return "Невалиден формат „" + Text +
           "“ на намереното количество.\nТрябва да е във вида Кол. Оп./Кол. Бл./Кол. Тбл.";
}

bool ConfirmInventoryEnd()
{
    return Confirm(
        "Инвентаризацията е процес, който се извършва на всички компютри във Вашата мрежа.\n"
        "Ако приключите инвентаризацията от този компютър, тя ще бъде приключена и на останалите компютри.\n\n"
        "Сигурни ли сте, че желаете да приключите инвентаризацията?");
}

void RecountAllArticles()
{
    constexpr int AtATime = 500;
    const QStringList IDs = FillStringsFromQuery("SELECT ID FROM ARTICLE", "ID");
    for (qsizetype From = 0; From < IDs.size(); From += AtATime)
        ChangeDatabase({lkStock, lkArticles}, [&] {
            for (const QString& ID : IDs.mid(From, AtATime))
                ExecSQL("EXECUTE PROCEDURE SP_FIX_SINGLE_ART_DENORM_VALUES(:ID)", {{"ID", ID.toInt()}});
        });
}
