#include "Src/deliveries/supplier-files/ADelivery.h"

#include "Library/values/Rounding.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/settings/AppGeneralOptions.h"

// The line as a lot, before it is priced.
TDeliveryItem TADelivery::InPacks(const TADeliveryItem& Line) const
{
    const int Factor = Line.Measure.Factor;
    const double Units =
        Line.Source ? Line.QUANTITY : std::nearbyint(double(Line.QUANTITY) * Line.Factor() / Factor);
    if (qAbs(Units) > std::numeric_limits<int>::max())
        throw EError("Количеството на " + Line.FileArticleName + " е твърде голямо!");
    TDeliveryItem Lot = Line;
    Lot.QUANTITY = Lot.QUANTITY_LEFT = int(Units);
    Lot.MEASURE_ID = Line.Measure.ID;
    Lot.STICKER = Line.Source ? Line.STICKER : FSticker;
    Lot.IS_NOT_FOR_SALE = NotForSaleByDefault;
    Lot.SUPPLIER_UNIT_PRICE = Line.SUPPLIER_UNIT_PRICE * Factor;
    Lot.BUY_PRICE = Line.BUY_PRICE * Factor;
    Lot.SALE_PRICE =
        Line.TypedSalePrice ? *Line.TypedSalePrice * Factor / Line.ShownFactor : Line.SALE_PRICE * Factor;
    return Lot;
}

// The one that a pack will get; the file's as long as the line has no article.
void TADelivery::ShowSalePrice(TADeliveryItem& Line)
{
    const bool IsPriced = Line.Measure.ID > 0;
    Line.OverridePrice = Line.TypedSalePrice.has_value();
    Line.ShownFactor = IsPriced ? Line.Measure.Factor : 1;
    if (IsPriced) {
        TDeliveryItem Lot = InPacks(Line);
        Line.PriceSourceType = FPricing->CalculateItemPrices(Lot, *Line.Article, Line.OverridePrice);
        Line.ShownSalePrice = Lot.SALE_PRICE;
        Line.OVERRATE = Lot.OVERRATE;
        if (Line.Source)
            Line.SUPPLIER_DISCOUNT = Lot.SUPPLIER_DISCOUNT;
        return;
    }
    Line.PriceSourceType = Line.OverridePrice ? psTyped : psFile;
    Line.ShownSalePrice = Line.TypedSalePrice.value_or(Line.SALE_PRICE);
    FPricing->VAT = Line.ARTICLE_VAT;
    FPricing->SupplierUnitPrice = Line.SUPPLIER_UNIT_PRICE.ToDouble();
    FPricing->BuyPrice = Line.BuyPriceWithVAT().ToDouble();
    FPricing->SalePrice = Line.ShownSalePrice.ToDouble();
    Line.OVERRATE = FPricing->OverrateFromSalePrice();
}

QStringList TADelivery::MakeLots(const TProgress& Progress)
{
    QStringList Warnings;
    Items.clear();
    std::erase_if(Infos, [](const TInfoItem& Info) { return Info.InfoType != itBadFormat; });
    for (const TADeliveryItem& Line : Lines) {
        if (Line.IsMarkedForDeletion)
            continue;
        if (!Line.Article)
            throw EError("Няма указан код за " + Line.FileArticleName);
        if (Line.Measure.ID <= 0)
            throw EError(Format("Стоката с код %d няма мярка \"Опаковка\"!", {Line.ARTICLE_ID}));
        if (Line.HasBadPrice && Line.TypedSalePrice.value_or(0) <= 0)
            throw EError("Цената на " + Line.FileArticleName +
                         " не може да бъде прочетена от файла. Въведете продажната ѝ цена в таблицата.");
        TDeliveryItem& Lot = Items.emplace_back(InPacks(Line));
        if (FPricing->TakesPricesFromFile() && Lot.SALE_PRICE.IsZero() &&
            !(IsNZOK() && Line.Article->IS_DRUG())) {
            if (Lot.SUPPLIER_UNIT_PRICE.IsZero()) {
                Warnings += Format(
                    "Стоката: %s е записана с нулева продажна цена!\r\nЦената ще бъде променена на 0.01!",
                    {Lot.ARTICLE_NAME});
                Lot.SALE_PRICE = Currency(0.01);
            } else
                Infos.push_back({itNoSalePrice, {}, Lot});
        }
        FPricing->CalculateItemPrices(Lot, *Line.Article, Line.TypedSalePrice.has_value());
        CheckLimits(Lot, *Line.Article);
        if (Progress)
            Progress(int(Items.size()), Lines.Count());
    }
    ItemsChanged = true;
    return Warnings;
}

// Of the lot that has just been priced.
void TADelivery::CheckLimits(const TDeliveryItem& Lot, const TArticle& Article)
{
    const auto NoteIf = [&](bool Is, TInfoType Type) {
        if (Is)
            Infos.push_back({Type, {}, Lot});
    };
    const QDate Day = DEL_DATE().date();
    const int Days = GeneralOptions->ADParcelDateCheckPeriod();
    NoteIf(!IsNZOK() && Article.IS_MINISTRY_PRICE() && FPricing->SalePriceAboveMax(), itAboveRegulatedPrice);
    NoteIf(!IsNZOK() && Article.IS_MEDICINE() && !Article.WITH_PRESCRIPTION_ONLY() &&
               Article.DIRECT_SALE_MAX_PRICE() > 0 && Lot.SALE_PRICE > Article.DIRECT_SALE_MAX_PRICE(),
           itAboveFreeSalePrice);
    NoteIf(Days > 0 && Lot.EXPIRY_DATE.isValid() && Day.daysTo(Lot.EXPIRY_DATE) < Days, itShortExpiry);
    NoteIf(IsNZOK() && Article.HasFundMaxPrice() &&
               Lot.SALE_PRICE > RoundCurrencyTo2(rmHalfUp, Article.MAX_PRICE()),
           itAboveNZOKPrice);
}

void TADelivery::Store()
{
    ChangeDatabase({lkStock, lkArticles}, [this] {
        for (const TADeliveryItem& Line : Lines) {
            if (Line.IsMarkedForDeletion)
                continue;
            LearnSupplierCode(SUPPLIER_ID(), Line.ARTICLE_ID, Line.SupplierCode,
                              File.IsCentral ? ECodeClash::Leave : ECodeClash::Refuse);
            if (!Line.Description.isEmpty())
                ExecSQL("UPDATE ARTICLE SET DESCRIPTION = :DESCRIPTION WHERE ID = :ID",
                        {{"ID", Line.ARTICLE_ID}, {"DESCRIPTION", Line.Description}});
        }
        Save();
    });
}
