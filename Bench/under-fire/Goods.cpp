#include "Bench/under-fire/Goods.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/nomenclatures/articles/Article.h"

#include <QRandomGenerator>

#include <array>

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
        Basket[Goods] = Taste.bounded(1, Goods == Verified ? 2 : 4);
    }
    return Basket;
}

QString SerialOf(int Customer)
{
    return QString("F%1").arg(Customer);
}

QString PackCodeOf(int Customer)
{
    return "010" + BarcodeOf(Verified) + "1729123110L7a-1·21" + SerialOf(Customer);
}

EVisit VisitOf(int Customer, bool HasUniqueNumber)
{
    constexpr std::array Visits{EVisit::Prescription, EVisit::Plain, EVisit::Card, EVisit::Plain,
                                EVisit::CardWithDiscount};
    return HasUniqueNumber ? Visits[size_t(Customer / 3) % Visits.size()] : EVisit::Plain;
}

QString NameOf(int Customer, EVisit Visit)
{
    switch (Visit) {
    case EVisit::Plain:
        return Customer % 3 == 0 ? QString("Купувач %1 Огнянов").arg(Customer) : QString();
    case EVisit::Prescription:
        return QString("Пациент %1").arg(Customer);
    default:
        return "Редовен клиент";
    }
}

QString EGNOf(int Customer)
{
    constexpr std::array Weights{2, 4, 8, 5, 10, 9, 7, 3, 6};
    const QString Digits = QDate(1950, 1, 1).addDays(Customer % 15'000).toString("yyMMdd") +
                           QString::number(100 + Customer / 15'000);
    int Sum = 0;
    for (size_t At = 0; At < Weights.size(); ++At)
        Sum += Digits[qsizetype(At)].digitValue() * Weights[At];
    return Digits + QString::number(Sum % 11 % 10);
}

void RegisterPatient(int Customer)
{
    if (!QueryHasRows("SELECT 1 FROM PATIENT WHERE EGN = :EGN", {{"EGN", EGNOf(Customer)}}))
        ChangeDatabase({}, [&] {
            const TParams Patient{{"ID", NextID("CUSTOMER_ID")}};
            ExecSQL("INSERT INTO CUSTOMER (ID, NAME, DISCOUNT) VALUES (:ID, :NAME, 0)",
                    Patient + TParams{{"NAME", NameOf(Customer, EVisit::Prescription)}});
            ExecSQL("INSERT INTO CUSTOMER_ADD (ID, GDPR_AGREEMENT) VALUES (:ID, 'T')", Patient);
            ExecSQL("INSERT INTO PATIENT (ID, EGN, BOOKLET_NO, DISCOUNT_NZOK) VALUES (:ID, :EGN, :NO, 0)",
                    Patient +
                        TParams{{"EGN", EGNOf(Customer)}, {"NO", QString::number(FirstSheetNo + Customer)}});
            ExecSQL(R"(INSERT INTO PATIENT_BOOKLET (ID, PATIENT_ID, BOOKLET_NO)
                       SELECT NEXT VALUE FOR PATIENT_BOOKLET_ID, ID, BOOKLET_NO FROM PATIENT WHERE ID = :ID)",
                    Patient);
        });
}

TParams Identify(int Customer)
{
    return {{"TOKEN", BarcodeOf(Token)},
            {"CUSTOMER", Customer},
            {"SHEET_NO", QString::number(FirstSheetNo + Customer)}};
}

QString CardOf(int Till)
{
    return QString::number(7'710'000'000 + Till);
}

void StockUp()
{
    TDelivery LastResort;
    Head(LastResort, "LAST");
    LastResort.SetDEL_DATE(N18Date().endOfDay()); // since older lots are sold first
    for (int Goods = Token; Goods < GoodsCount; ++Goods) {
        TArticle Article;
        Article.MakeNew(UnitsInPack(Goods), "таблетка");
        Article.SetCYR_NAME(GoodsPrefix + QString::number(Goods));
        Article.SetANAME(Article.CYR_NAME());
        Article.SetBARCODE1(BarcodeOf(Goods));
        if (Goods == Token)
            Article.SetVAT(ReducedVAT);
        if (Goods == Verified)
            Article.SetBARCODE2("0" + BarcodeOf(Goods));
        Article.Save(false);
        AddLot(LastResort, Goods, Goods == Token ? 1'000'000'000 : 10'000'000);
    }
    LastResort.Save();
    ChangeDatabase({lkArticles}, [] {
        ExecSQL("UPDATE OR INSERT INTO ARTICLE_INFO (ID, EMVS_PRODUCT) VALUES (:ID, 'T')",
                {{"ID", ArticleOf(Verified)}});
    });

    TDelivery OfFund(dkNZOK);
    Head(OfFund, "FUND");
    TArticle Medicine;
    Medicine.Load(
        GetQueryValue("SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = :CODE", {{"CODE", MedicineCode}})
            .toInt());
    TDeliveryItem& Lot = OfFund.AddItem(Medicine, 10'000'000);
    Lot.PARCEL_NO = OfFund.INVOICE_NO();
    Lot.EXPIRY_DATE = N18Date().addYears(3);
    Lot.SALE_PRICE = Currency(6.9);
    Lot.SUPPLIER_UNIT_PRICE = Lot.BUY_PRICE = Currency(4);
    OfFund.Save();

    TDelivery First;
    FillDelivery(First, 0);
    First.Save();
}

void FillDelivery(TDelivery& Delivery, int Number)
{
    Head(Delivery, InvoicePrefix + QString::number(Number));
    for (int Goods = Token + 1; Goods < GoodsCount; ++Goods)
        AddLot(Delivery, Goods, AtRandom(5 * UnitsInPack(Goods), 30 * UnitsInPack(Goods)));
}

int AtRandom(int Least, int Most)
{
    return QRandomGenerator::global()->bounded(Least, Most + 1);
}
