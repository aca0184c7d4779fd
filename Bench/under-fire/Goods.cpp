#include "Bench/under-fire/Goods.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/nomenclatures/articles/Article.h"

#include <QRandomGenerator>

namespace {

constexpr int SampleSupplier = 3;
constexpr double ReducedVAT = 9;

void AddLot(TDelivery& Delivery, int Goods, int Units)
{
    TArticle Article;
    Article.Load(ArticleOf(Goods));
    TDeliveryItem& Lot = Delivery.AddItem(Article, Units);
    Lot.PARCEL_NO = Delivery.INVOICE_NO();
    Lot.EXPIRY_DATE = N18Date().addYears(3);
    Lot.SALE_PRICE = Goods == Token ? TokenPrice : Currency(AtRandom(300, 2000) / 100.0);
    Lot.SUPPLIER_UNIT_PRICE = Lot.BUY_PRICE = Lot.SALE_PRICE / 2;
}

void Head(TDelivery& Delivery, const QString& InvoiceNo)
{
    Delivery.SetSUPPLIER_ID(SampleSupplier);
    Delivery.SetIS_TAXED(true);
    Delivery.SetINVOICE_NO(InvoiceNo);
}

} // namespace

QString BarcodeOf(int Goods)
{
    const QString Digits = QString("3807770000%1").arg(Goods, 2, 10, QChar('0'));
    int Sum = 0;
    for (int At = 0; At < Digits.size(); ++At)
        Sum += Digits[At].digitValue() * (At % 2 ? 3 : 1);
    return Digits + QString::number((10 - Sum % 10) % 10);
}

int ArticleOf(int Goods)
{
    return GetQueryValue("SELECT ID FROM ARTICLE WHERE BARCODE1 = :CODE", {{"CODE", BarcodeOf(Goods)}})
        .toInt();
}

int UnitsInPack(int Goods)
{
    return Goods % 2 ? 10 : 1;
}

TBasket BasketOf(int Customer)
{
    QRandomGenerator Taste(static_cast<quint32>(Customer));
    TBasket Basket{{Token, Customer}};
    for (int Wish = Taste.bounded(1, 5); Wish > 0; --Wish) {
        const int Goods = Taste.bounded(1, GoodsCount);
        Basket[Goods] = Taste.bounded(1, 4);
    }
    return Basket;
}

QString NameOf(int Customer)
{
    return Customer % 3 == 0 ? QString("Купувач %1 Огнянов").arg(Customer) : QString();
}

void StockUp()
{
    TDelivery LastResort;
    Head(LastResort, "LAST");
    LastResort.SetDEL_DATE(N18Now().addDays(2)); // older lots are sold first
    for (int Goods = Token; Goods < GoodsCount; ++Goods) {
        TArticle Article;
        Article.MakeNew(UnitsInPack(Goods), "таблетка");
        Article.SetCYR_NAME(GoodsPrefix + QString::number(Goods));
        Article.SetANAME(Article.CYR_NAME());
        Article.SetBARCODE1(BarcodeOf(Goods));
        if (Goods == Token)
            Article.SetVAT(ReducedVAT);
        Article.Save(false);
        AddLot(LastResort, Goods, Goods == Token ? 1'000'000'000 : 10'000'000);
    }
    LastResort.Save();

    TDelivery First;
    FillDelivery(First, 0);
    First.Save();
}

void FillDelivery(TDelivery& Delivery, int Number)
{
    Head(Delivery, InvoicePrefix + QString::number(Number));
    for (int Goods = Token + 1; Goods < GoodsCount; ++Goods)
        AddLot(Delivery, Goods, AtRandom(2 * UnitsInPack(Goods), 8 * UnitsInPack(Goods)));
}

int AtRandom(int Least, int Most)
{
    return QRandomGenerator::global()->bounded(Least, Most + 1);
}
