#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"
#include "Src/deliveries/document/DeliveryItem.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/sale/list/MergeSales.h"
#include "Src/stock/inactive/InactiveArticles.h"
#include "Tests/Detours/Events.h"

// Each event by which a document becomes another one, changes it or undoes it happens twice: by a detour, and
// directly. Afterwards the reports, and all that the program remembers, must be the same.

namespace {

using TTexts = std::map<QString, QString>;

// A query for something that the program remembers or reckons from FIRST_DAY to LAST_DAY.
struct TMemory {
    const char *Name, *Sql;
};
const TMemory Memories[] = {
    {"lots", R"(SELECT L.ARTICLEID, D.DEL_TYPE_ID, SUM(L.QUANTITY_LEFT)
                FROM DELIVERY_ITEM L
                JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                GROUP BY 1, 2
                HAVING SUM(L.QUANTITY_LEFT) <> 0
                ORDER BY 1, 2)"},
    {"stock", "SELECT * FROM ARTICLE_STOCK ORDER BY ID"},
    {"worth of the stock",
     R"(SELECT D.DEL_TYPE_ID, CAST(SUM(L.QUANTITY_LEFT * 1E0 / COALESCE(M.FACTOR, 1)
                                        * (L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID))))
                                    AS NUMERIC(18,2))
        FROM DELIVERY_ITEM L
        JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T'
        GROUP BY 1
        ORDER BY 1)"},
    {"sales",
     R"(SELECT ARTICLE_ID, N_SALE_TYPE_ID, SUM(QUANTITY), SUM(CLIENT), SUM(FUND), SUM(VETERAN), CAST(SUM(COST) AS NUMERIC(18,2))
        FROM SP_SPR_STAT_NA_PRODAVBITE(:FIRST_DAY, :LAST_DAY + 1)
        GROUP BY 1, 2
        HAVING SUM(QUANTITY) <> 0
        ORDER BY 1, 2)"},
    {"cash", "SELECT SUM(AMOUNT) FROM SP_CASH_MOVES(:FIRST_DAY, :LAST_DAY)"},
    {"demand", "SELECT * FROM SP_DEMAND(1, :FIRST_DAY, :LAST_DAY) WHERE UNITS <> 0 ORDER BY 1"},
    {"demand of the fund", "SELECT * FROM SP_DEMAND(2, :FIRST_DAY, :LAST_DAY) WHERE UNITS <> 0 ORDER BY 1"},
    {"need", R"(SELECT 1, N.* FROM SP_ORDER_NEED(1, 1, :FIRST_DAY, :LAST_DAY) N
                UNION ALL SELECT 3, N.* FROM SP_ORDER_NEED(3, 1, :FIRST_DAY, :LAST_DAY) N
                UNION ALL SELECT 4, N.* FROM SP_ORDER_NEED(4, 1, :FIRST_DAY, :LAST_DAY) N
                UNION ALL SELECT 32, N.* FROM SP_ORDER_NEED(3, 2, :FIRST_DAY, :LAST_DAY) N
                ORDER BY 1, 2)"},
    {"customers by turnover",
     "SELECT * FROM SP_SPR_PROM_BY_TURNOVER(:FIRST_DAY, :LAST_DAY + 1, NULL, 0.01, 1, 0, 0, 0, 0) ORDER BY 1"},
    {"agency", R"(SELECT ARTICLE_ID, SUM(MOVED)
                  FROM SP_SPR_SESPA_PERIOD_REPORT(:FIRST_DAY, :LAST_DAY, 0, 0)
                  GROUP BY 1
                  ORDER BY 1)"},
    {"debts to suppliers", R"(SELECT S.ID, SUM(D.PAID), SUM(D.NOT_PAID)
                              FROM SUPPLIER S
                              LEFT JOIN SP_DELIVERY_DOCS_PAYMENT(:FIRST_DAY, :LAST_DAY, S.ID) D ON TRUE
                              WHERE S.STICKER <> '00'  -- in whose name goods are moved
                              GROUP BY 1
                              ORDER BY 1)"},
    {"consignment", R"(SELECT S.ID, C.ARTICLE_ID, SUM(C.PACKS), SUM(C.TOTAL_BUY_PRICE)
                       FROM SUPPLIER S
                       LEFT JOIN SP_SPR_CONSIGN_REPORT(:FIRST_DAY, :LAST_DAY, S.ID, -1) C ON TRUE
                       GROUP BY 1, 2
                       HAVING SUM(C.PACKS) <> 0
                       ORDER BY 1, 2)"},
    {"debts of customers", R"(SELECT CUSTOMER_ID, SUM(NOT_PAID)
                              FROM SP_SPR_NEPLATENI_KL_ZADYLJENIQ(:FIRST_DAY, :LAST_DAY, :LAST_DAY)
                              GROUP BY 1
                              HAVING SUM(NOT_PAID) <> 0
                              ORDER BY 1)"},
    {"controlled drugs", R"(SELECT ARTICLE_ID, KRAJNO_SALDO_KOL, PRODADENO_KOLICHESTWO
                            FROM SP_SPR_OT4ET_UPOIWA6TI_PSIHOTR(:FIRST_DAY, :LAST_DAY, 0, 1)
                            ORDER BY 1)"},
    {"forms",
     "SELECT SALE_DOC_NO, NAME FROM SP_SPR_DRUG_PRESCRIPTIONS(:FIRST_DAY, :LAST_DAY, 0, 0) ORDER BY 1"},
    {"surplus", R"(SELECT ARTICLE_ID, QUANTITY_LEFT, GIVEN_QUANTITY, CAST(SUM_PRICE_EXTRA AS NUMERIC(18,2))
                   FROM SP_SPR_SVRYHNALI4NOSTI(:FIRST_DAY, 0, NULL)
                   ORDER BY 1)"},
    {"purchases",
     R"(SELECT SUPPLIER_ID, ARTICLE_ID, SUM(QUANTITY), CAST(SUM(TOTAL_BUY_PRICE) AS NUMERIC(18,2))
        FROM SP_SPR_STAT_NA_DOST_PO_POZICII(:FIRST_DAY, :LAST_DAY)
        WHERE NOT IS_TRANSFER
        GROUP BY 1, 2
        ORDER BY 1, 2)"},
    {"balance", "SELECT ARES FROM SP_SPR_OVERALL_BALANCE(:FIRST_DAY, :LAST_DAY)"},
};

// Reports that add up goods or days. Those that list documents differ, since a detour has more documents.
const QStringList Reports{"Опис на продадените лекарства - НЗОК",
                          "Реализация за период от време - По дни",
                          "Реализация за период от време - По позиции",
                          "Справка за минимален и максимален запас",
                          "Справка за рентабилност по стоки",
                          "Справка за свръхналичности според продажбите",
                          "Стокова наличност по стоки",
                          "Ценоразпис"};

struct TDetour {
    const char* Name;
    std::function<void(bool IsDetour)> Happen;
};

const TDetour Events[] = {
    {"SomeReturned",
     [](bool Detour) {
         const int Sale = Sell(Stocked(), Detour ? "3" : "2", {NewPatron()});
         if (Detour)
             TakeBack(Sale, 1);
     }},
    {"AllReturned",
     [](bool Detour) {
         const int Goods = Stocked(), Patron = NewPatron();
         if (Detour)
             TakeBack(Sell(Goods, "3", {Patron}));
         Sell(Goods, "1", {Patron});
     }},
    {"Voided",
     [](bool Detour) {
         const int Goods = Stocked(), Patron = NewPatron();
         if (Detour)
             VoidSale(Sell(Goods, "3", {Patron}));
         Sell(Goods, "1", {Patron});
     }},
    {"InvoicedAndSomeReturned",
     [](bool Detour) {
         const int Firm = GetQueryValue("SELECT MIN(ID) FROM INVOICE WHERE BULSTAT <> ''").toInt(),
                   Sale = Sell(Stocked(), Detour ? "3" : "2", {Firm});
         InvoiceSale(Sale);
         if (Detour)
             TakeBack(Sale, 1);
     }},
    {"SoldOnCreditAndPaid",
     [](bool Detour) {
         const int Sale =
             Sell(Stocked(), "3", {NewPatron(), ptCash, Detour ? N18Date().addDays(10) : QDate()});
         if (Detour)
             Pay(Sale, Currency(22.5));
     }},
    {"SoldOnCreditPaidAndReturned",
     [](bool Detour) {
         const int Goods = Stocked(), Patron = NewPatron();
         Sell(Goods, "1", {Patron});
         if (!Detour)
             return;
         const int Sale = Sell(Goods, "3", {Patron, ptCash, N18Date().addDays(10)});
         Pay(Sale, Currency(22.5));
         TakeBack(Sale);
         Pay(Sale, Currency(-22.5));
     }},
    {"SoldFromAProtocol",
     [](bool Detour) {
         const int Goods = NewGoods(), Lot = Receive(Goods), Patron = NewPatron();
         Detour ? SellFromProtocol(Lot, 3, Patron) : Sell(Goods, "3", {Patron});
     }},
    {"ToVeteranAndSomeReturned",
     [](bool Detour) {
         const int Veteran = GetQueryValue(R"(SELECT FIRST 1 S.CUSTOMER_ID
                                              FROM VETERAN_SALE V
                                              JOIN SALE S ON S.ID = V.ID
                                              WHERE V.IS_VETERAN_SALE = 'T')")
                                 .toInt(),
                   Sale = Sell(Stocked(), Detour ? "3" : "2", {.CustomerID = Veteran, .IsVeteran = true});
         if (Detour)
             TakeBack(Sale, 1);
     }},
    {"OnFormAndSomeReturned",
     [](bool Detour) {
         const int Sale = SellOnForm(Stocked({.IsControlled = true}), Detour ? 3 : 2, NewPatron());
         if (Detour)
             TakeBack(Sale, 1);
     }},
    {"OnFormAndAllReturned",
     [](bool Detour) {
         const int Goods = Stocked({.IsControlled = true}), Patron = NewPatron();
         if (Detour)
             TakeBack(SellOnForm(Goods, 3, Patron));
         SellOnForm(Goods, 1, Patron);
     }},
    {"MergedSalesAndSomeReturned",
     [](bool Detour) {
         for (const TPaymentType Payment : {ptCash, ptMixed}) {
             const int Goods = Stocked(), Patron = NewPatron();
             const int First = Sell(Goods, "3", {Patron, Payment}),
                       Second = Sell(Goods, "2", {Patron, Payment});
             TakeBack(Detour ? MergeSales({First, Second}) : First, 1);
         }
     }},
    {"MergedCustomers",
     [](bool Detour) {
         const int Goods = Stocked(), First = NewPatron(), Second = NewPatron();
         Sell(Goods, "3", {Detour ? First : Second});
         if (Detour)
             MergeCustomerInto(First, Second);
     }},

    {"MovedThereAndBack",
     [](bool Detour) {
         const int Goods = NewGoods(), Lot = Receive(Goods);
         if (Detour)
             MoveLot(MoveLot(Lot, 5, dkNZOK), 5, dkFreeSale);
         Sell(Goods, "18", {NewPatron()});
     }},
    {"LessDelivered",
     [](bool Detour) {
         const int Goods = NewGoods(), Lot = Receive(Goods, {.Packs = Detour ? 20 : 16});
         if (Detour)
             CorrectLot(Lot, {.Packs = -4});
         Sell(Goods, "3", {NewPatron()});
     }},
    {"LessDeliveredForTheFund",
     [](bool Detour) {
         const int Medicine = NewGoods({.IsOfFund = true}),
                   Lot = Receive(Medicine, {.Packs = Detour ? 20 : 16, .Store = dkNZOK});
         if (Detour)
             CorrectLot(Lot, {.Packs = -4});
     }},
    {"CheaperByCredit",
     [](bool Detour) {
         const int Goods = NewGoods(), Lot = Receive(Goods, {.BuyPrice = Detour ? 6 : 5});
         if (Detour)
             CorrectLot(Lot, {.Price = -1});
         Sell(Goods, "3", {NewPatron()});
     }},
    {"CheaperByCreditAndMoved",
     [](bool Detour) {
         const int Goods = NewGoods(), Lot = Receive(Goods, {.BuyPrice = Detour ? 6 : 5});
         if (Detour)
             CorrectLot(Lot, {.Price = -1});
         MoveLot(Lot, 10, dkNZOK);
         Sell(Goods, "3", {NewPatron()});
     }},
    {"MovedAndCheaperByCredit",
     [](bool Detour) {
         const int Goods = NewGoods(), Lot = Receive(Goods, {.BuyPrice = Detour ? 6 : 5});
         MoveLot(Lot, 10, dkNZOK);
         if (Detour)
             CorrectLot(Lot, {.Price = -1});
         Sell(Goods, "3", {NewPatron()});
     }},
    {"MovedAndCorrected",
     [](bool Detour) {
         const int Goods = NewGoods(),
                   Lot = Receive(Goods, {.BuyPrice = Detour ? 6 : 5, .Batch = Detour ? "ГРЕШНА" : "ВЯРНА"});
         MoveLot(Lot, 10, dkNZOK);
         if (Detour)
             EditLot(Lot, [](TDeliveryItem& Line) {
                 Line.BUY_PRICE = 5;
                 Line.SUPPLIER_UNIT_PRICE = Currency(5) / 1.2;
                 Line.PARCEL_NO = "ВЯРНА";
             });
         Sell(Goods, "3", {NewPatron()});
     }},
    {"MergedArticles",
     [](bool Detour) {
         const int Second = NewGoods(), First = NewGoods(), Patron = NewPatron();
         Receive(Detour ? First : Second);
         Sell(Detour ? First : Second, "3", {Patron});
         Receive(Second);
         Sell(Second, "1", {Patron});
         ChangeDatabase({}, [&] {
             ExecSQL("UPDATE ARTICLE SET IS_SALABLE = 'F' WHERE ID = :ID", {{"ID", First}});
         });
         if (Detour)
             TArticleSuccession{{First}, {Second}}.Transfer();
     }},
    {"OtherPacks",
     [](bool Detour) {
         const int Goods = Stocked({.UnitsInPack = Detour ? 10 : 20});
         TakeBack(Sell(Goods, Detour ? "1/5" : "1/10", {NewPatron()}), 1);
         if (Detour)
             ChangePacks(Goods, 20);
     }},

    {"ConsignedAndSomeReturned",
     [](bool Detour) {
         const int Sale = Sell(Stocked({}, {.Store = dkConsignment}), Detour ? "3" : "2", {NewPatron()});
         if (Detour)
             TakeBack(Sale, 1);
     }},
    {"ConsignedAndMovedThereAndBack",
     [](bool Detour) {
         const int Goods = NewGoods(), Lot = Receive(Goods, {.Store = dkConsignment});
         if (Detour)
             MoveLot(MoveLot(Lot, 20, dkFreeSale), 20, dkConsignment);
         Sell(Goods, "3", {NewPatron()});
     }},
    {"ConsignedAndCheaperByCredit",
     [](bool Detour) {
         const int Goods = NewGoods(),
                   Lot = Receive(Goods, {.BuyPrice = Detour ? 6 : 5, .Store = dkConsignment});
         if (Detour)
             CorrectLot(Lot, {.Price = -1});
         Sell(Goods, "3", {NewPatron()});
     }},

    {"PrescriptionReturned",
     [](bool Detour) {
         const int Medicine = Stocked({.IsOfFund = true}, {.SalePrice = 10, .Store = dkNZOK}),
                   Patient = NewPatron("8001010008");
         if (Detour)
             TakeBack(Prescribe(Medicine, 2, Patient));
         Prescribe(Medicine, 3, Patient);
     }},
    {"PrescriptionConfirmedLater",
     [](bool Detour) {
         const int Medicine = Stocked({.IsOfFund = true}, {.SalePrice = 10, .Store = dkNZOK}),
                   Patient = NewPatron("8001010008"), Sale = Prescribe(Medicine, 3, Detour ? -1 : Patient);
         if (Detour)
             ConfirmPrescription(Sale, Patient);
     }},
    {"PrescribedFromTheFreeStore",
     [](bool Detour) {
         const int Medicine = NewGoods({.IsOfFund = true}), Patient = NewPatron("8001010008"),
                   Lot = Receive(Medicine, {.SalePrice = 10, .Store = Detour ? dkFreeSale : dkNZOK});
         if (Detour)
             MoveLot(Lot, 20, dkNZOK);
         Prescribe(Medicine, 3, Patient);
     }},
    {"OtherPacksOfAMedicine",
     [](bool Detour) {
         const int Medicine =
             Stocked({.UnitsInPack = Detour ? 10 : 20, .IsOfFund = true}, {.SalePrice = 10, .Store = dkNZOK});
         Prescribe(Medicine, Detour ? 15 : 30, NewPatron("8001010008"));
         if (!Detour)
             return;
         ChangePacks(Medicine, 20);
         ChangeDatabase({}, [&] {
             ExecSQL("UPDATE ARTICLE_NZOK SET QUANTITY_PER_PACK = 20 WHERE ID = :ID", {{"ID", Medicine}});
         });
     }},
};

// A pharmacy in which all events have happened, either by detours or directly.
struct TDetours : TEventfulPharmacy {
    explicit TDetours(bool IsDetour)
    {
        for (const TDetour& Event : Events) {
            SCOPED_TRACE(Event.Name);
            const int Before = GetMaxValue("ID", "ARTICLE");
            EXPECT_NO_THROW(Event.Happen(IsDetour));
            for (const char* Name : {"NAME", "CYR_NAME"}) // reports show these names
                Change(QString("UPDATE ARTICLE SET %1 = :EVENT || ID WHERE ID > :BEFORE").arg(Name),
                       {{"EVENT", Event.Name}, {"BEFORE", Before}});
        }
    }
    void TestBody() override {}

    TTexts Everything()
    {
        TTexts Texts;
        for (const auto& [Name, Sql] : Memories)
            Texts[Name] = TextOf(Sql, {{"FIRST_DAY", First}, {"LAST_DAY", Last}});
        Texts["claim"] = ClaimText();

        Answers.DoOtherwise([this](TForm& Form) {
            if (auto* End = Form.findChild<QDateTimeEdit*>("dpEndDate")) {
                Find<QDateTimeEdit>(Form, "dpStartDate")->setDate(First);
                End->setDate(Last);
                NameWhatIsRequired(Form);
            }
            Find<TAction>(Form, "acConfirm")->Execute();
        });
        InstallReports();
        RegisterReportCatalogue();
        TReportController Controller(nullptr);
        for (const TReport& Report : Asking(Controller)) {
            if (!Reports.contains(Report.ReportName))
                continue;
            const auto Data = Controller.CreateReportDataModule(Report.DataClass, Report.ReportName);
            const QByteArray Layout =
                GetQueryValue("SELECT TEMPLATE FROM REPORT WHERE ID = :ID", {{"ID", Report.ID}})
                    .toByteArray();
            Texts[Report.ReportName] = MatrixText(*Data->Report.MakePages(QString::fromUtf8(Layout), true));
        }
        return Texts;
    }

    QString ClaimText() const
    {
        QString Text;
        const TFundClaim Claim(DM->MainTransaction, HalfMonth, Last);
        for (const TFundClaim::TPrescription& Prescription : Claim.Prescriptions())
            for (const TFundClaim::TLine& Line : Prescription.Lines)
                Text +=
                    QString(
                        "%1 %2: %3 packs of %4 prescribed, paid %5, by the fund %6, for %7 days, fee %8\n")
                        .arg(Prescription.PatientEGN, Line.NZOKCode)
                        .arg(double(Line.Given) / Line.PackUnits)
                        .arg(double(Line.Prescribed) / Line.PackUnits)
                        .arg(Line.Paid.ToString(), Line.Fund.ToString())
                        .arg(Line.Days)
                        .arg(Prescription.Fee.ToString());
        return Text;
    }
};

QStringList LinesOf(const QString& Text)
{
    QStringList Lines;
    for (const QString& Line : Text.split('\n'))
        if (!Line.contains("Отпечатано на"))
            Lines += Line.simplified();
    return Lines;
}

} // namespace

TEST(Detours, EndWhereTheDirectWayDoes)
{
    TTexts Direct = TDetours(false).Everything();
    for (const auto& [Name, Text] : TDetours(true).Everything()) {
        QStringList ByDetour = LinesOf(Text), Directly = LinesOf(Direct[Name]);
        for (const QString& Line : LinesOf(Text))
            if (Directly.removeOne(Line))
                ByDetour.removeOne(Line);
        EXPECT_EQ(ByDetour.join('\n'), Directly.join('\n')) << qPrintable(Name);
    }
}
