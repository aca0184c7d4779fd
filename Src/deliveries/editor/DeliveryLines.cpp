#include "Src/deliveries/editor/DeliveryLines.h"

#include "Library/values/Rounding.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/fiscal/devices/FiscalTexts.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

std::vector<TObjectColumn<TDeliveryLine>> LineColumns()
{
    using L = TDeliveryLine;
    return {
        {"ARTICLE_ID", &L::ARTICLE_ID},
        {"NZOK_CODE", &L::NZOK_CODE, 10},
        {"ARTICLE_NAME", &L::ARTICLE_NAME, 100},
        {"PARCEL_NO", &L::PARCEL_NO, 50},
        {"QUANTITY", &L::QUANTITY},
        {"QUANTITY_VISUAL", &L::QuantityText, 100},
        {"MEASURE_NAME", &L::MEASURE_NAME, 100},
        {"BUY_PRICE", &L::BUY_PRICE},
        {"SUPPLIER_DISCOUNT", &L::SUPPLIER_DISCOUNT},
        {"REBATE", &L::REBATE},
        {"OVERRATE", &L::OVERRATE},
        {"SALE_PRICE", &L::SALE_PRICE},
        {"SHELF_ID", &L::SHELF_ID},
        {"IS_FOR_SALE", [](const L& Line) { return !Line.IS_NOT_FOR_SALE; }},
        {"EXPIRY_DATE", &L::EXPIRY_DATE},
        {"EXPIRATION_DATE",
         [](const L& Line) {
             return Line.EXPIRY_DATE.isValid() ? Line.EXPIRY_DATE.toString("MM/yyyy") : QString("-");
         },
         7},
        {"MAX_PRICE_NZOK", &L::MAX_PRICE_NZOK},
        {"TOTAL_BUY_PRICE", &L::TotalBuyPrice},
        {"EMVS_STATUS", &L::PacksStatus},
        {"EMVS_BARCODES_INFO",
         [](const L& Line) {
             return Line.EMVS_PRODUCT
                        ? QString("%1 / %2").arg(Line.EMVSInfo.ItemsCount()).arg(Line.PacksNeeded())
                        : QString();
         },
         20},
        {"LAST_SUPPL_UNIT_PRICE", &L::LAST_SUPPL_UNIT_PRICE},
        {"LAST_SALE_PRICE", &L::LAST_SALE_PRICE},
    };
}

} // namespace

Currency RoundBuyPrice(Currency Price)
{
    return RND(GeneralOptions->UseDelBP3DigitsAfterSign() ? 1000 : 100, rmHalfUp, Price);
}

QString BuyPriceMask()
{
    return GeneralOptions->UseDelBP3DigitsAfterSign() ? "0.000" : "0.00";
}

void TDeliveryLine::ReadArticle()
{
    const QString Sql = R"(
        SELECT COALESCE(H.MAX_PRICE, AN.MAX_PRICE), A.GROUP_ID, COALESCE(A.BARCODE1, '') || COALESCE(A.BARCODE2, ''), A.PRINT_BARCODE,
               I.EMVS_PRODUCT
        FROM ARTICLE A
        LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
        LEFT JOIN NHIF_ART_NZOK_HIST H ON %1
        LEFT JOIN ARTICLE_INFO I ON I.ID = A.ID
        WHERE A.ID = :ID)";
    const QVariantList Row =
        GetQueryValue(Sql.arg(InFundListOf(":DAY")), {{"ID", ARTICLE_ID}, {"DAY", N18Date()}}).toList();
    MAX_PRICE_NZOK = Row.value(0).value<Currency>();
    ARTICLE_GROUP_ID = Row.value(1).toInt();
    HAS_BARCODE = !Row.value(2).toString().isEmpty();
    PRINT_BARCODE = IsTrue(Row.value(3).toString());
    EMVS_PRODUCT = IsTrue(Row.value(4).toString());
    Measures = LoadArticleMeasures(ARTICLE_ID);
    if (const int At = IndexOfMeasure(Measures, MEASURE_ID); At >= 0)
        MEASURE_NAME = Measures[At].Name;
}

QString TDeliveryLine::QuantityText() const
{
    return QuantityToMeasuresText(QUANTITY, MEASURE_ID, Measures);
}

Currency TDeliveryLine::TotalBuyPrice() const
{
    return RoundBuyPrice(ValueAt(RoundBuyPrice(BUY_PRICE)));
}

int TDeliveryLine::PacksStatus() const
{
    return EMVS_PRODUCT && (ID > 0 || EMVSInfo.ItemsCount() > 0) ? EMVSInfo.GetBarcodesStatus() : -1;
}

TDeliveryLines::TDeliveryLines(const std::vector<TDeliveryItem>& Items) : TObjectList(LineColumns())
{
    for (const TDeliveryItem& Item : Items)
        Add(std::make_unique<TDeliveryLine>(Item));
}

std::vector<TDeliveryItem> TDeliveryLines::Items() const
{
    std::vector<TDeliveryItem> Result;
    for (const TDeliveryItem& Item : *this)
        Result.push_back(Item);
    return Result;
}

TDeliveryTotals TDeliveryLines::Totals() const
{
    TDeliveryTotals Sum;
    for (const TDeliveryLine& Line : *this) {
        const Currency Bought = Line.ValueAt(Line.BUY_PRICE);
        const int Packs = Line.QUANTITY / Line.Factor();
        Sum.ToPay += Bought;
        Sum.AtSalePrices += RoundCurrencyTo2(rmHalfUp, Line.ValueAt(Line.SALE_PRICE));
        Sum.Discount += Line.ValueAt(Line.SUPPLIER_UNIT_PRICE) - Bought / (1 + Line.VAT / 100);
        Sum.Packs += Packs;
        Sum.Labels += Line.PRINT_BARCODE ? Packs : 0;
    }
    return Sum;
}

QString ExportedDeliveryText(const QList<const TDeliveryLine*>& Lines, bool IsNZOK)
{
    const QDate NoExpiry(1899, 12, 30);
    QString Text;
    for (const TDeliveryLine* Line : Lines) {
        const QStringList Fields{
            QString::number(Line->ARTICLE_ID) + (IsNZOK ? 'K' : 'S'),
            Line->ARTICLE_NAME,
            QString::number(Line->PacksNeeded()),
            "ОП",
            FormatAmount(Line->SUPPLIER_UNIT_PRICE),
            FormatAmount(Line->BUY_PRICE / (1 + Line->VAT / 100)),
            (Line->EXPIRY_DATE.isValid() ? Line->EXPIRY_DATE : NoExpiry).toString("yyyyMMdd"),
            Line->PARCEL_NO,
            "",
            FormatAmount(Line->SALE_PRICE)};
        Text += Fields.join('\t') + "\r\n";
    }
    return Text;
}
