#include "Src/deliveries/editor/LineColours.h"

#include "Platform/grid/GridCell.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/editor/DeliveryLines.h"
#include "Src/nomenclatures/articles/ArticleMarks.h"
#include "Src/shared-ui/forms/Legend.h"

namespace {

const QColor WithoutBarcode(210, 210, 255);
const QColor ReassuringCell(165, 216, 110);
const QColor ExpiringSoon(40, 157, 233);
const QColor WithoutGroup(254, 209, 133);

void ColourName(TGridCell& Cell, const TDeliveryLine& Line)
{
    MarkArticleName(Cell);
    const int Days = AppOptions->MarkDeliveryItemsWithShortExpiryDate();
    if (Days > 0 && Line.EXPIRY_DATE.isValid() && N18Date().daysTo(Line.EXPIRY_DATE) <= Days)
        Cell.Background = ExpiringSoon;
    if (AppOptions->MarkDeliveryArticlesWithDefaultGroup() && Line.ARTICLE_GROUP_ID <= 0)
        Cell.Background = WithoutGroup;
}

bool MarksFullyPaid(bool IsNZOKDelivery)
{
    return IsNZOKDelivery || !AppOptions->AdvancedOptions()->DontMarkInRedFullyPaidArtsInFreeDels();
}

void ColourPriceChange(TGridCell& Cell, Currency Rise)
{
    if (AppOptions->MarkAutoDelBuyPriceDiff() && qAbs(Rise) > Currency(AppOptions->MinAutoDelBuyPriceDiff()))
        Cell.Background = Rise > 0 ? AlarmingCell : ReassuringCell;
}

} // namespace

void ColourDeliveryCell(TGridCell& Cell, const TDeliveryLine& Line, bool IsNZOKDelivery)
{
    if (!Line.HAS_BARCODE)
        Cell.Background = WithoutBarcode;
    if (Line.IsChecked)
        Cell.Background = ReassuringCell;

    if (Cell.Is("ARTICLE_NAME"))
        ColourName(Cell, Line);
    else if (Cell.Is("SALE_PRICE") && Line.MAX_PRICE_NZOK > 0 && Line.SALE_PRICE > Line.MAX_PRICE_NZOK)
        Cell.Background = AlarmingCell;
    else if (Cell.Is("LAST_SUPPL_UNIT_PRICE"))
        ColourPriceChange(Cell, Line.SUPPLIER_UNIT_PRICE - Line.LAST_SUPPL_UNIT_PRICE);
    else if (Cell.Is("LAST_SALE_PRICE"))
        ColourPriceChange(Cell, Line.SALE_PRICE - Line.LAST_SALE_PRICE);
    else if (Cell.Is("EMVS_BARCODES_INFO") && Line.LacksPacks())
        Cell.Background = AlarmingCell;

    if (Line.IS_FULLY_PAID && MarksFullyPaid(IsNZOKDelivery)) {
        Cell.Font.setBold(true);
        Cell.Colour = FullyPaidText;
    }
}

QLabel* DeliveryLegend(bool IsNZOKDelivery)
{
    const bool ComparesPrices = AppOptions->MarkAutoDelBuyPriceDiff();
    std::vector<TLegendEntry> Entries{
        {{WithoutBarcode}, "без баркод"},
        {{ReassuringCell}, ComparesPrices ? "проверен ред, поевтиняло" : "проверен ред"},
        {{AlarmingCell},
         ComparesPrices ? "поскъпнало, над НЗОК, без кодове" : "над цената по НЗОК, без кодове"},
    };
    if (AppOptions->MarkDeliveryItemsWithShortExpiryDate() > 0)
        Entries.push_back({{ExpiringSoon}, "изтича скоро"});
    if (AppOptions->MarkDeliveryArticlesWithDefaultGroup())
        Entries.push_back({{WithoutGroup}, "без група"});
    if (MarksFullyPaid(IsNZOKDelivery))
        Entries.push_back({{}, "напълно платено от НЗОК", FullyPaidText});
    return Legend(Entries);
}
