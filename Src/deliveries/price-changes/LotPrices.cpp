#include "Src/deliveries/price-changes/LotPrices.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"

namespace {

TDeliveryItem LoadLot(int ID)
{
    TDeliveryItem Lot;
    if (!Lot.Load(ID))
        throw EError("Позицията не е намерена. Вероятно е изтрита от друго работно място.");
    return Lot;
}

const TDelivery& Loaded(TDelivery& Delivery, int ID)
{
    Delivery.LoadByID(ID);
    return Delivery;
}

} // namespace

TLotPrices::TLotPrices(int DeliveryItemID)
    : Lot(LoadLot(DeliveryItemID)), Prices(Loaded(Delivery, Lot.DELIVERY_ID))
{
    ReadArticle();
    const auto Corrected =
        GetQueryValue("SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, :ID)", {{"ID", Lot.ID}})
            .value<Currency>();
    Prices.ReadFrom(Lot);
    for (double* Value :
         {&Prices.SupplierUnitPrice, &Prices.LineDiscount, &Prices.SalePrice, &Prices.Overrate})
        *Value = Round2(*Value);
    if (Corrected.IsZero())
        return;
    Prices.BuyPrice += Corrected.ToDouble();
    Prices.SalePriceFromBuyPrice = true;
    Prices.Overrate = Prices.OverrateFromSalePrice();
}

void TLotPrices::ReadArticle()
{
    Article.LoadForNHIFDate(Lot.ARTICLE_ID, N18Date());
    Prices.SetArticle(Article);
    Prices.MinistryBasePrice = Article.BASE_PRICE().ToDouble();
    Prices.MaxPrice = -1; // the fund's limit only warns here, so it bounds no price
}

void TLotPrices::TakeSalePrice(double Price)
{
    Prices.SalePrice = Round2(Price);
    Prices.Overrate = Prices.OverrateFromSalePrice();
}

void TLotPrices::TakeOverrate(double Percent)
{
    Prices.Overrate = Round2(Percent);
    Prices.Calculate(CalcSalePrice);
}

std::optional<double> TLotPrices::RealOverrate() const
{
    const double Real =
        Prices.BuyPrice == 0 ? 0 : Round2((Prices.RoundedSalePrice() / Prices.BuyPrice - 1) * 100);
    return Round2(Round2(Prices.Overrate) - Real) >= 1 ? std::optional(Real) : std::nullopt;
}

QStringList TLotPrices::Warnings() const
{
    QStringList Texts;
    if (Prices.RoundedSalePrice() < Round2(Prices.BuyPrice))
        Texts += "Продажната цена е по-ниска от покупната!";
    if (Delivery.IsNZOK() && Currency(Prices.RoundedSalePrice()) > Article.MAX_PRICE())
        Texts += "Продажната цена е по-висока от максимално позволената според данните в номенклатурата!";
    if (Article.IS_MINISTRY_PRICE() && Prices.SalePriceAboveMax())
        Texts += "Продажната цена е по-висока от пределната цена!";
    return Texts;
}

void TLotPrices::Store(TSalePriceCorrection& Protocol, const std::function<void(TDeliveryItem&)>& More) const
{
    ChangeDatabase({lkStock, lkArticles, lkPriceCorrections}, [&] {
        const Currency OldPrice = LoadLot(Lot.ID).SALE_PRICE;
        TDeliveryItem Changed = Lot;
        Changed.SALE_PRICE = Currency(Prices.RoundedSalePrice());
        Changed.OVERRATE = Round2(Prices.Overrate);
        if (More)
            More(Changed);
        Changed.Update();
        if (Changed.SALE_PRICE != OldPrice)
            Protocol.Note({Lot.ID, Changed.QUANTITY_LEFT, OldPrice, Changed.SALE_PRICE});
    });
}

std::unique_ptr<TQuery> CreateLotsInStockQuery()
{
    return CreateQuery(R"(
        SELECT D.ID DELIVERY_ID, DI.ID DELIVERY_ITEM_ID, D.DOCUMENT_NO, S.NAME SUPPLIER_NAME, D.DEL_TYPE_ID,
               DI.CERTIFICATE_NO, P.EXPIRY_DATE, P.PARCEL_NO, DI.SALE_PRICE, DI.QUANTITY_LEFT, D.DEL_DATE,
               DI.QUANTITY_LEFT QNT_LEFT_VISUAL,
               DI.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, DI.ID)) BUY_PRICE
        FROM DELIVERY_ITEM DI
        LEFT JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        LEFT JOIN PARCEL P ON P.ID = DI.PARCEL_ID
        LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
        WHERE DI.ARTICLEID = :ARTICLE_ID AND DI.QUANTITY_LEFT > 0
          AND CAST(:DELIVERY_TYPE_ID AS INTEGER) IN (0, IIF(D.DEL_TYPE_ID = 2, 2, 1))
        ORDER BY D.DOCUMENT_NO)",
                       {{"ARTICLE_ID", 0}, {"DELIVERY_TYPE_ID", 0}});
}

QStringList SalePriceWarnings(const QList<int>& Lots, Currency Price)
{
    QStringList Texts;
    for (const int ID : Lots) {
        TLotPrices Pricing(ID);
        Pricing.TakeSalePrice(Price.ToDouble());
        for (const QString& Warning : Pricing.Warnings())
            Texts +=
                QString("%1, доставка %2: %3")
                    .arg(Pricing.Lot.ARTICLE_NAME, QString::number(Pricing.Delivery.DOCUMENT_NO()), Warning);
    }
    return Texts;
}

void ChangeLotsSalePrice(const QList<int>& Lots, Currency Price, TSalePriceCorrection& Correction,
                         const std::function<void(int)>& OnProgress)
{
    QStringList Failures;
    for (int At = 0; At < Lots.size(); ++At) {
        QString Name = "Позиция " + QString::number(Lots[At]);
        try {
            TLotPrices Pricing(Lots[At]);
            Name = QString("%1, доставка %2")
                       .arg(Pricing.Lot.ARTICLE_NAME, QString::number(Pricing.Delivery.DOCUMENT_NO()));
            Pricing.TakeSalePrice(Price.ToDouble());
            if (Currency(Pricing.Prices.RoundedSalePrice()) != Pricing.Lot.SALE_PRICE)
                Pricing.Store(Correction);
        } catch (const EError& Failure) {
            Failures += Name + ": " + Failure.Message();
        }
        if (OnProgress)
            OnProgress(qRound(100.0 * (At + 1) / Lots.size()));
    }
    if (!Failures.isEmpty())
        throw EError("Продажната цена на тези позиции не е променена:\r\n" + Failures.join("\r\n"));
}

void ChangeArticleSalePricesSilently(int ArticleID, Currency SalePrice, TDeliveryKind Store)
{
    if (SalePrice < Currency(0.01))
        return;
    const auto Rows = CreateLotsInStockQuery();
    Rows->SetParam("ARTICLE_ID", ArticleID);
    Rows->SetParam("DELIVERY_TYPE_ID", StoreID(Store == dkNZOK ? dkNZOK : dkFreeSale));
    QList<int> Lots;
    for (Rows->Open(); !Rows->IsEof(); Rows->Next())
        Lots += (*Rows)["DELIVERY_ITEM_ID"].AsInteger();
    ChangeDatabase({lkStock, lkArticles, lkPriceCorrections}, [&] {
        TSalePriceCorrection Correction;
        ChangeLotsSalePrice(Lots, SalePrice, Correction);
    });
}
