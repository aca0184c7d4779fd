#include "Src/deliveries/editor/PriceCheckForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/document/DeliveryItem.h"
#include "Src/deliveries/editor/LineColours.h"

TArticleDeliveriesPriceCheckFrm::TArticleDeliveriesPriceCheckFrm(const std::vector<TDeliveryItem>& Lines,
                                                                 bool IsNZOKDelivery, QWidget* Owner)
    : TGridForm("Сравнение на цените по здравна каса", Owner),
      FPrices({{"ID", TFieldType::Integer},
               {"CYR_NAME", TFieldType::String, 100},
               {"NZOK_CODE", TFieldType::String, 10},
               {"PARCEL", TFieldType::String, 50},
               {"FREE_SALE_PRICE", TFieldType::Currency},
               {"NZOK_PRICE", TFieldType::Currency},
               {"DIFF", TFieldType::Currency},
               {"DELIVERY_ID", TFieldType::Integer},
               {"NSCRLP_PRICE", TFieldType::Currency},
               {"NSCRLP_PRICE_DIFF", TFieldType::Currency}})
{
    FPrices.Open();
    for (const TDeliveryItem& Line : Lines)
        Compare(Line, IsNZOKDelivery);
    dgrPrices->SetDataSet(&FPrices);
    dgrPrices->SortBy("DIFF");
    FPrices.First();
    dgrPrices->OnCell = [](TGridCell& Cell) {
        if (Cell["DIFF"].value<Currency>() < 0 || Cell["NSCRLP_PRICE_DIFF"].value<Currency>() > 0)
            Cell.Background = AlarmingCell;
    };
    ServeGrid(dgrPrices);
    Lay({{dgrPrices}, {acClose}});
    FitToColumns();
}

void TArticleDeliveriesPriceCheckFrm::Compare(const TDeliveryItem& Line, bool IsNZOKDelivery)
{
    // Finds the lot to compare with: the cheapest one for free sale, or the dearest one of the fund's.
    const QVariantList Other = GetQueryValue(QString(R"(SELECT FIRST 1 D.DOCUMENT_NO, DI.SALE_PRICE
                                                        FROM DELIVERY_ITEM DI
                                                        JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
                                                        WHERE DI.ARTICLEID = :ID AND DI.QUANTITY_LEFT > 0
                                                          AND IIF(D.DEL_TYPE_ID = 2, 2, 1) = :STOCK
                                                        ORDER BY DI.SALE_PRICE %1)")
                                                 .arg(IsNZOKDelivery ? "ASC" : "DESC"),
                                             {{"ID", Line.ARTICLE_ID}, {"STOCK", IsNZOKDelivery ? 1 : 2}})
                                   .toList();
    const auto OtherPrice = Other.value(1).value<Currency>();
    const Currency Free = IsNZOKDelivery ? OtherPrice : Line.SALE_PRICE;
    const Currency Fund = IsNZOKDelivery ? Line.SALE_PRICE : OtherPrice;
    const auto Max = GetQueryValue("SELECT NSCRLP_MAX_PRICE FROM ARTICLE_IAL_INFO WHERE ID = :ID",
                                   {{"ID", Line.ARTICLE_ID}})
                         .value<Currency>();
    FPrices.AppendRow({Line.ARTICLE_ID, Line.ARTICLE_NAME, Line.NZOK_CODE, Line.PARCEL_NO, Free, Fund,
                       Other.isEmpty() ? Currency() : Free - Fund, Other.value(0).toInt(),
                       Max > 0 ? QVariant::fromValue(Max) : QVariant(),
                       Max > 0 ? QVariant::fromValue(Line.SALE_PRICE - Max) : QVariant()});
}
