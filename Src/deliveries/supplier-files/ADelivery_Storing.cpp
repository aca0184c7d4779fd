#include "Src/deliveries/supplier-files/ADelivery.h"

#include "Library/texts/Texts.h"
#include "Library/values/Rounding.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/nomenclatures/parcels/Batches.h"
#include "Src/settings/AppGeneralOptions.h"

// Makes a lot of the line, not yet priced.
TDeliveryItem TADelivery::InPacks(const TADeliveryItem& Line) const
{
    const int Factor = Line.Measure.Factor;
    const double Units =
        Line.Source ? Line.QUANTITY : std::nearbyint(Line.FileQuantity * Line.Factor() / Factor);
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

// Prices a lot. Goods that came free are sold, too: at the article's last price when no other is found.
TPriceSourceType TADelivery::PriceLot(TDeliveryItem& Lot, const TADeliveryItem& Line)
{
    const TDeliveryItem Unpriced = Lot;
    const bool IsTyped = Line.TypedSalePrice.has_value();
    const TPriceSourceType Source = FPricing->CalculateItemPrices(Lot, *Line.Article, IsTyped);
    if (IsTyped || !Lot.SALE_PRICE.IsZero() || Line.LastSalePrice.IsZero())
        return Source;
    Lot = Unpriced;
    Lot.SALE_PRICE = Line.LastSalePrice;
    FPricing->CalculateItemPrices(Lot, *Line.Article, true);
    return psLastPrice;
}

// Shows the price that a pack will get, or the file's as long as the line has no article.
void TADelivery::ShowSalePrice(TADeliveryItem& Line)
{
    const bool IsPriced = Line.Measure.ID > 0;
    Line.OverridePrice = Line.TypedSalePrice.has_value();
    Line.ShownFactor = IsPriced ? Line.Measure.Factor : 1;
    if (IsPriced) {
        TDeliveryItem Lot = InPacks(Line);
        Line.PriceSourceType = PriceLot(Lot, Line);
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

void TADelivery::MakeLots(const TProgress& Progress)
{
    Items.clear();
    FOtherExpiries.clear();
    std::erase_if(Infos, [](const TInfoItem& Info) { return Info.InfoType != itBadFormat; });
    for (const TADeliveryItem& Line : Lines) {
        if (Line.IsMarkedForDeletion)
            continue;
        if (!Line.Article)
            throw EError("Няма указан код за " + Line.FileArticleName);
        if (Line.Measure.ID <= 0)
            throw EError(Format("Стоката с код %d няма мярка \"Опаковка\"!", {Line.ARTICLE_ID}));
        if (Line.HasBadBuyPrice && (Line.BUY_PRICE.IsZero() || Line.SUPPLIER_UNIT_PRICE.IsZero()))
            throw EError("Доставната цена на " + Line.FileArticleName +
                         " не може да бъде прочетена от файла. Въведете я в таблицата, в „С ТО“.");
        if (Line.HasBadSalePrice && Line.TypedSalePrice.value_or(0) <= 0)
            throw EError("Продажната цена на " + Line.FileArticleName +
                         " не може да бъде прочетена от файла. Въведете я в таблицата.");
        TDeliveryItem& Lot = Items.emplace_back(InPacks(Line));
        if (!Line.Source &&
            qAbs(Lot.QUANTITY - Line.FileQuantity * Line.Factor() / Line.Measure.Factor) > 0.01)
            throw EError(
                Format("Количеството на %s във файла е %s и не може да бъде заведено, защото стоката не "
                       "се дели така.\r\nПроверете мярката ѝ (F7) или изтрийте позицията (F8).",
                       {Line.FileArticleName, QString::number(Line.FileQuantity)}));
        if (FPricing->TakesPricesFromFile() && Lot.SALE_PRICE.IsZero() &&
            !(IsNZOK() && Line.Article->IS_DRUG()))
            Infos.push_back({itNoSalePrice, {}, Lot});
        PriceLot(Lot, Line);
        if (Lot.SALE_PRICE.IsZero() && !IsNZOK())
            throw EError(Line.FileArticleName + " няма продажна цена. Въведете я в таблицата.");
        CheckBatch(Lot);
        CheckLimits(Lot, *Line.Article);
        if (Progress)
            Progress(int(Items.size()), Lines.Count());
    }
    ItemsChanged = true;
}

// Gives the lot the expiry that its batch has on the shelf, and notes a different one.
void TADelivery::CheckBatch(TDeliveryItem& Lot)
{
    const auto [Known, IsBlocked] = FindBatch(Lot.ARTICLE_ID, Lot.PARCEL_NO, Lot.EXPIRY_DATE);
    if (IsBlocked)
        Infos.push_back({itBlockedBatch, {}, Lot});
    if (!Known.isValid() || Known == Lot.EXPIRY_DATE)
        return;
    if (Lot.EXPIRY_DATE.isValid() && !IsSameMonth(Lot.EXPIRY_DATE, Known)) {
        Infos.push_back({itOtherExpiry, "Записаният е " + Known.toString("dd.MM.yyyy"), Lot});
        FOtherExpiries.emplace_back(Items.size() - 1, Lot.EXPIRY_DATE);
    }
    Lot.EXPIRY_DATE = Known;
}

QString TADelivery::OtherExpiries() const
{
    QStringList Lots;
    for (const auto& [At, InFile] : FOtherExpiries)
        Lots += Format("%s, партида %s: записан е %s, във файла е %s",
                       {Items[At].ARTICLE_NAME, Items[At].PARCEL_NO,
                        Items[At].EXPIRY_DATE.toString("dd.MM.yyyy"), InFile.toString("dd.MM.yyyy")});
    return FirstFew(Lots).join("\r\n");
}

void TADelivery::TakeFilesExpiries()
{
    for (const auto& [At, InFile] : std::exchange(FOtherExpiries, {})) {
        Items[At].EXPIRY_DATE = InFile;
        Items[At].IsExpiryAgreed = true;
    }
    std::erase_if(Infos, [](const TInfoItem& Info) {
        return Info.InfoType == itOtherExpiry || Info.InfoType == itShortExpiry;
    });
    for (const TDeliveryItem& Lot : Items)
        CheckExpiry(Lot);
}

void TADelivery::CheckExpiry(const TDeliveryItem& Lot)
{
    const int Days = GeneralOptions->ADParcelDateCheckPeriod();
    if (Days > 0 && Lot.EXPIRY_DATE.isValid() && DEL_DATE().date().daysTo(Lot.EXPIRY_DATE) < Days)
        Infos.push_back({itShortExpiry, {}, Lot});
}

// Notes limits that the lot, which has just been priced, goes beyond.
void TADelivery::CheckLimits(const TDeliveryItem& Lot, const TArticle& Article)
{
    const auto NoteIf = [&](bool Is, TInfoType Type) {
        if (Is)
            Infos.push_back({Type, {}, Lot});
    };
    NoteIf(!IsNZOK() && Article.IS_MINISTRY_PRICE() && FPricing->SalePriceAboveMax(), itAboveRegulatedPrice);
    NoteIf(!IsNZOK() && Article.IS_MEDICINE() && !Article.WITH_PRESCRIPTION_ONLY() &&
               Article.DIRECT_SALE_MAX_PRICE() > 0 && Lot.SALE_PRICE > Article.DIRECT_SALE_MAX_PRICE(),
           itAboveFreeSalePrice);
    CheckExpiry(Lot);
    NoteIf(IsNZOK() && Article.HasFundMaxPrice() &&
               Lot.SALE_PRICE > RoundCurrencyTo2(rmHalfUp, Article.MAX_PRICE()),
           itAboveNZOKPrice);
}

void TADelivery::Store()
{
    ChangeDatabase({lkStock, lkArticles}, [this] {
        if (NewestOfInvoice(File.InvoiceNo, SUPPLIER_ID()) != FKnownDelivery)
            throw EError("Фактура " + File.InvoiceNo +
                         " междувременно е заведена от друго работно място.\r\n"
                         "Затворете прозореца и проверете доставката.");
        for (const TADeliveryItem& Line : Lines) {
            if (Line.IsMarkedForDeletion)
                continue;
            LearnSupplierCode(SUPPLIER_ID(), Line.ARTICLE_ID, Line.SupplierCode,
                              File.IsCentral() ? ECodeClash::Leave : ECodeClash::Refuse);
            if (!Line.Description.isEmpty())
                ExecSQL("UPDATE ARTICLE SET DESCRIPTION = :DESCRIPTION WHERE ID = :ID",
                        {{"ID", Line.ARTICLE_ID}, {"DESCRIPTION", Line.Description}});
        }
        Save();
    });
}
