#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/Printouts.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/nzok-reporting/documents/FundInvoiceContext.h"
#include "Src/nzok-reporting/veterans/VeteranReport.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/special-sales/drugs/DrugSale.h"
#include "Src/stock/consignment/ConsignReport.h"
#include "Src/stock/issues/IssueRows.h"
#include "Src/stock/old-protocols/ProtocolInfo.h"
#include "Src/stock/transfers/StoreTransfer.h"
#include "Tests/Src/report-catalogue/AskingReports.h"

namespace {

// A paper: the report that prints it, the query for its
// documents, and the function that loads one of them by its ID.
struct TPaper {
    const char *Report, *Documents;
    std::function<std::shared_ptr<QObject>(int ID)> Load;
    bool IsForThePharmacy = false; // shows the articles' present names
};

template <typename T, auto LoadIt>
std::shared_ptr<QObject> Loaded(int ID)
{
    auto Document = std::make_shared<T>();
    (Document.get()->*LoadIt)(ID);
    return Document;
}

template <typename T>
std::shared_ptr<QObject> Named(int ID)
{
    return std::make_shared<T>(ID);
}

// A protocol, which has to live as long as its rows.
struct TProtocol {
    explicit TProtocol(int ID) { Document.Load(ID); }
    TIzpisvane Document{ikProtocol, false};
    TIssueRows Rows{Document};
};

std::shared_ptr<QObject> ProtocolsInvoice(int ID)
{
    const auto Protocol = std::make_shared<TProtocol>(ID);
    Protocol->Rows.Fill();
    Protocol->Rows.PrintAsInvoice = true;
    return {Protocol, &Protocol->Rows};
}

std::shared_ptr<QObject> DeliveryCorrection(int ID)
{
    auto Correction = std::make_shared<TDeliveryCorrectionPrintout>();
    Correction->ID = ID;
    return Correction;
}

const TPaper Papers[] = {
    {"Директна продажба - фактура 07",
     "SELECT ID FROM SALE WHERE INVOICE_NO > 0 AND SALE_TYPE_ID = 1 AND ID NOT IN (SELECT ID FROM DRUG_SALE)",
     [](int ID) {
         auto Sale = std::make_shared<TSale>();
         Sale->Load(ID);
         return Sale;
     }},
    {"Директна продажба (опиати) - фактура 07",
     "SELECT S.ID FROM SALE S JOIN DRUG_SALE D ON D.ID = S.ID WHERE S.INVOICE_NO > 0", Named<TDrugSale>},
    {"Рецепта - фактура 07", "SELECT ID FROM SALE WHERE INVOICE_NO > 0 AND SALE_TYPE_ID = 2",
     Loaded<TPrescription, &TPrescription::Load>},
    {"Кредитно известие - данъчно", "SELECT ID FROM SALE_COR",
     Loaded<TSaleCorrection, &TSaleCorrection::LoadByID>},
    {"Единично изписване", "SELECT ID FROM INV_COR_INVOICE", ProtocolsInvoice},
    {"Складова разписка", "SELECT DOCUMENT_NO ID FROM DELIVERY WHERE DEL_TYPE_ID = 1",
     Loaded<TDelivery, &TDelivery::LoadByDocumentNo>, true},
    {"Корекционна складова разписка", "SELECT ID FROM INV_COR WHERE DOCUMENT_TYPE_ID = 1", DeliveryCorrection,
     true},
    {"Инвентаризационен протокол", "SELECT ID FROM INV_COR WHERE DOCUMENT_TYPE_ID = 2",
     Named<TInvOldProtocolInfo>, true},
    {"Протокол за промяна на продажни цени", "SELECT ID FROM SALE_PRICE_COR", Named<TSalePriceProtocolInfo>,
     true},
    {"Отчет по консигнация", "SELECT ID FROM CONSIGN_REPORT",
     [](int ID) {
         auto Report = std::make_shared<TConsignReport>(
             GetQueryValue("SELECT SUPPLIER_ID FROM CONSIGN_REPORT WHERE ID = :ID", {{"ID", ID}}).toInt());
         Report->Load(ID);
         return Report;
     },
     true},
    {"Фин. отчет към НЗОК след 01052014", "SELECT ID FROM RZOK_INVOICE", Named<TFundInvoiceContext>},
    {"Фактура - ветерани", "SELECT ID FROM ACC_DOCUMENT",
     Loaded<TVeteranReportDocument, &TVeteranReportDocument::LoadOfDocument>},
};

} // namespace

// Papers that were handed out, and reports about a closed month, must not change later.
class ClosedMonth : public TAskingReportsTest {
protected:
    using TTexts = std::map<QString, std::string>;

    ClosedMonth()
    {
        CreditNoteHooks.LoadPrescription = LoadPrescription;
        InstallReports();
        RegisterReportCatalogue();
        General.SetUseFirstSalePricesInDeliveryPreview(true); // otherwise a goods receipt has today's prices
        Change(R"(UPDATE SALE
                  SET SALE_DATE = :DAY
                  WHERE ID = (SELECT MAX(S.ID)
                              FROM SALE S
                              JOIN VETERAN_SALE V ON V.ID = S.ID
                              JOIN CUSTOMER_ADD C ON C.ID = S.CUSTOMER_ID
                              JOIN VETERAN_GROUP G ON G.ID = C.VETERAN_GROUP_ID AND G.NHIF_CATEGORY = 1))",
               {{"DAY", Last.startOfDay()}}); // some months have no such sale
        TVeteranReportDocument().IssueInvoice(vtVeterans, First, Last, Last);
        IssueGoodsWithAnInvoice();
        MoveGoodsInEveryOtherWay();
        TDrugSale Drugs(GetQueryValue("SELECT MAX(ID) FROM DRUG_SALE").toInt());
        SaveSaleInvoice(Drugs);
        SaveSaleInvoice(*LoadPrescription(GetQueryValue(R"(SELECT MAX(P.ID)
                                                           FROM PRESCRIPTION P
                                                           JOIN SALE S ON S.ID = P.ID
                                                           WHERE S.SALE_DATE BETWEEN :FIRST_DAY AND :LAST_DAY AND S.CUSTOMER_ID > 0)",
                                                        {{"FIRST_DAY", First}, {"LAST_DAY", Last}})
                                              .toInt()));
    }

    void IssueGoodsWithAnInvoice()
    {
        TIzpisvane Protocol(ikProtocol, false);
        Protocol.PrepareNew("");
        Protocol.CustomerID = GetQueryValue("SELECT MIN(ID) FROM INVOICE WHERE BULSTAT <> ''");
        Protocol.AddArticleAllLots(GetQueryValue(R"(SELECT FIRST 1 L.ARTICLEID
                                                    FROM DELIVERY_ITEM L
                                                    JOIN DELIVERY D ON D.ID = L.DELIVERY_ID AND D.DEL_TYPE_ID = 1
                                                    WHERE L.QUANTITY_LEFT > 0)")
                                       .toInt());
        Protocol.WantsInvoice = true;
        Protocol.Save();
        OnTheLastDay("INV_COR SET DOCUMENT_DATE = :DAY WHERE ID = :ID", Protocol.ID);
    }

    // A supplier credits goods that are sold already, consignment goods are sold and reported, goods move to
    // another store, and a prescription is taken back.
    void MoveGoodsInEveryOtherWay()
    {
        const int Credited = NewArticle(), Moved = NewArticle(), Consigned = NewArticle();
        const int CreditedLot = Deliver(Credited, dkFreeSale);
        SellPacks(Credited, 60);
        TDeliveryCorrectionInvoice Credit(dkFreeSale);
        Credit.LoadByDocumentNo(9001);
        Credit.SetDELIVERY_ID(
            GetQueryValue("SELECT DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = :ID", {{"ID", CreditedLot}})
                .toInt());
        Credit.LoadLots();
        Credit.Lots[0].DELTA_PRICE = -2;
        Credit.Save();
        OnTheLastDay("INV_COR SET DOCUMENT_DATE = :DAY WHERE ID = :ID", Credit.ID());

        Deliver(Consigned, dkConsignment);
        SellPacks(Consigned, 30);
        TConsignReport Report(SupplierID);
        Report.BeginDate = First;
        Report.EndDate = Last;
        EXPECT_TRUE(Report.Save());
        OnTheLastDay("CONSIGN_REPORT SET REPORT_DATE = :DAY WHERE ID = :ID", Report.ID);

        TStoreTransfer().TransferQuantity(GetCurrentUserID(), dkFreeSale, dkNZOK,
                                          {Deliver(Moved, dkFreeSale), Moved, 1}, 50, -1);
        const QVariantList Pair =
            GetQueryValue("SELECT SRC_DOC_ID, DEST_DOC_ID FROM STORE_TRANSFER").toList();
        OnTheLastDay("INV_COR SET DOCUMENT_DATE = :DAY WHERE ID = :ID", Pair[0]);
        OnTheLastDay("DELIVERY SET DEL_DATE = :DAY, PAYMENT_DATE = :DAY WHERE ID = :ID", Pair[1]);

        TSaleCorrection Storno;
        Storno.PrepareForSale(
            GetQueryValue("SELECT MIN(ID) FROM SALE WHERE SALE_TYPE_ID = 2 AND SALE_DATE >= :DAY",
                          {{"DAY", First}})
                .toInt());
        Storno.StornoAll();
        Storno.Save();
        OnTheLastDay("SALE_COR SET DOCUMENT_DATE = :DAY WHERE ID = :ID", Storno.ID);
    }

    void OnTheLastDay(const QString& Update, const QVariant& ID) const
    {
        Change("UPDATE " + Update, {{"DAY", Last.startOfDay()}, {"ID", ID}});
    }

    // Delivers a hundred packs, bought at 12 and sold at 18 with VAT. A consignor charges none.
    int Deliver(int ArticleID, TDeliveryKind Store) const
    {
        TDelivery Delivery(Store);
        Delivery.SetSUPPLIER_ID(SupplierID);
        Delivery.SetIS_TAXED(Store != dkConsignment);
        TArticle Article;
        Article.Load(ArticleID);
        TDeliveryItem& Lot = Delivery.AddItem(Article, 100);
        Lot.PARCEL_NO = "П1";
        Lot.EXPIRY_DATE = N18Date().addYears(2);
        Lot.SUPPLIER_UNIT_PRICE = 10;
        Lot.BUY_PRICE = 12;
        Lot.SALE_PRICE = 18;
        Delivery.Save();
        Change("UPDATE DELIVERY SET DEL_DATE = :DAY, PAYMENT_DATE = :DUE WHERE ID = :ID",
               {{"DAY", First.startOfDay()}, {"DUE", Last.addDays(-1)}, {"ID", Delivery.ID()}});
        return Delivery.Items.front().ID;
    }

    void SellPacks(int ArticleID, int Packs) const
    {
        const auto Sale = NewSale();
        Sale->UseSaveTimeAsSaleDate = false;
        Sale->SetSaleDate(First.addDays(3).startOfDay());
        Sale->SetPaymentDate(First.addDays(3));
        Sell(*Sale, ArticleID, QString::number(Packs));
        Sale->Save();
    }

    static TTexts PrintedPapers(bool OnlyGivenAway = false)
    {
        TTexts Texts;
        for (const TPaper& Paper : Papers) {
            if (OnlyGivenAway && Paper.IsForThePharmacy)
                continue;
            SCOPED_TRACE(Paper.Report);
            const auto Rows = OpenQuery(Paper.Documents);
            EXPECT_FALSE(Rows->IsEmpty());
            for (; !Rows->IsEof(); Rows->Next()) {
                const int ID = (*Rows)["ID"].AsInteger();
                Texts[QString("%1 %2").arg(Paper.Report).arg(ID)] =
                    Printed(Paper.Report, Paper.Load(ID).get());
            }
        }
        return Texts;
    }

    TTexts PrintedReports()
    {
        TTexts Texts;
        const TReportController Controller(nullptr);
        for (const TReport& Report : Asking(Controller)) {
            if (Report.ReportName.contains("неплатени", Qt::CaseInsensitive))
                continue; // they tell what is owed now
            Answers.Do([&](TForm& Form) {
                auto* End = Form.findChild<QDateTimeEdit*>("dpEndDate");
                auto* Day = Form.findChild<QDateTimeEdit*>("ToDate");
                if (End) {
                    Find<QDateTimeEdit>(Form, "dpStartDate")->setDate(First);
                    End->setDate(Last);
                    NameWhatIsRequired(Form);
                } else if (Day) {
                    Day->setDate(Last);
                    if (Report.ReportName.startsWith("Стокова наличност"))
                        Answers.Click("Yes", "ЗАДНА ДАТА");
                }
                Find<TAction>(Form, End || Day ? "acConfirm" : "acCancel")->Execute();
            });
            try {
                Texts[Report.ReportName] = Printed(Report.ReportName);
            } catch (const EAbort&) {
            }
        }
        Texts["Общ баланс"] =
            GetQueryValue("SELECT LIST(ARES) FROM SP_SPR_OVERALL_BALANCE(:FIRST_DAY, :LAST_DAY)",
                          {{"FIRST_DAY", First.startOfDay()}, {"LAST_DAY", Last.endOfDay()}})
                .toString()
                .toStdString();
        return Texts;
    }

    TTexts CashBook() const
    {
        TTexts Texts;
        for (QDate Day = First; Day <= Last; Day = Day.addDays(1))
            Texts["Каса " + Day.toString(Qt::ISODate)] =
                GetQueryValue(R"(SELECT (SELECT SALDO FROM SP_CASH_BOOK_OPENING(:DAY)) || ' '
                                        || (SELECT LIST(PKO_CODE || ' ' || TOTAL || ' ' || NAME) FROM SP_SPR_CASH_BOOK_INCOMES(:DAY)) || ' '
                                        || COALESCE((SELECT LIST(RKO_CODE || ' ' || AMOUNT_PAID) FROM SP_SPR_CASH_BOOK_EXPENSES(:DAY)), '')
                                 FROM RDB$DATABASE)",
                              {{"DAY", Day}})
                    .toString()
                    .toStdString();
        return Texts;
    }

    // Suppliers correct prices, the pharmacy changes prices, rates, discounts and settings, and customers
    // bring goods back.
    static void LetAMonthPass()
    {
        ChangeDatabase({}, [] {
            ExecSQL(
                "INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_DATE) VALUES (99999, 1, CURRENT_TIMESTAMP)");
            ExecSQL(R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, DELTA_PRICE)
                       SELECT NEXT VALUE FOR INV_COR_ITEM_ID, 99999, ID, -BUY_PRICE / 4
                       FROM LOT)");
            ExecSQL("INSERT INTO SALE_PRICE_COR (ID, DOCUMENT_DATE) VALUES (99999, CURRENT_TIMESTAMP)");
            ExecSQL(R"(INSERT INTO SALE_PRICE_COR_ITEM
                       SELECT NEXT VALUE FOR SALE_PRICE_COR_ITEM_ID, 99999, ID, QUANTITY_LEFT, SALE_PRICE, SALE_PRICE + 1
                       FROM DELIVERY_ITEM)");
            ExecSQL("UPDATE DELIVERY_ITEM SET SALE_PRICE = SALE_PRICE + 1");
            ExecSQL("UPDATE ARTICLE SET VAT = 9");
            ExecSQL("UPDATE CUSTOMER SET DISCOUNT = 7");
            ExecSQL("UPDATE COMPANY_DATA SET IS_TAX_REGISTERED = 'F'");
            ExecSQL(
                "UPDATE ARTICLE_NZOK SET REINBURSEMENT = REINBURSEMENT / 2, IS_FREE = 'T', IS_ACTIVE = 'F'");
            for (const char* Rounding :
                 {"PrescrItemCalc5SignsNZOK2019", "UseRnd2ForMerchantRoundInDirectSale"})
                ExecSQL(
                    "UPDATE OR INSERT INTO TVN_ENV_VARS (VAR_NAME, VAR_VALUE) VALUES (:NAME, 'T') MATCHING (VAR_NAME)",
                    {{"NAME", Rounding}});
        });
        const auto Sales = OpenQuery(R"(SELECT FIRST 20 ID
                                        FROM SALE
                                        WHERE SALE_TYPE_ID = 1 AND SALE_DATE < DATEADD(1 - EXTRACT(DAY FROM CURRENT_DATE) DAY TO CURRENT_DATE)
                                          AND ID NOT IN (SELECT SALE_ID FROM SALE_COR) AND ID NOT IN (SELECT ID FROM DRUG_SALE)
                                        ORDER BY IIF(ID IN (SELECT SALE_ID FROM SALE_ITEM WHERE CONSIGN_REPORT_ID > 0), 0, 1), SALE_DATE DESC)");
        for (; !Sales->IsEof(); Sales->Next()) {
            TSaleCorrection Note;
            Note.PrepareForSale((*Sales)["ID"].AsInteger());
            Note.Items[0].SetDeltaQuantity(-1);
            Note.Save();
        }
    }

    static void ExpectSame(const TTexts& Now, const TTexts& Before)
    {
        for (const auto& [Name, Text] : Before) {
            const QString Was = QString::fromStdString(Text),
                          Is = QString::fromStdString(Now.contains(Name) ? Now.at(Name) : "");
            const auto From = std::max<qsizetype>(std::ranges::mismatch(Was, Is).in1 - Was.begin() - 60, 0);
            EXPECT_EQ(Was, Is) << qPrintable(Name + "\n  was " + Was.mid(From, 120) + "\n  is  " +
                                             Is.mid(From, 120));
        }
    }

    ~ClosedMonth() override { CreditNoteHooks.LoadPrescription = {}; }

    static constexpr int SupplierID = 3;
    const QDate Last = N18Date().addDays(-N18Date().day()), First = Last.addDays(1 - Last.day());
};

TEST_F(ClosedMonth, AndAllThatWasIssuedSaysTheSameAMonthLater)
{
    const TTexts GivenAway = PrintedPapers(true), Papers = PrintedPapers(), Reports = PrintedReports(),
                 Cash = CashBook();
    LetAMonthPass();
    ExpectSame(PrintedPapers(), Papers);
    ExpectSame(PrintedReports(), Reports);
    ExpectSame(CashBook(), Cash);

    // Items that the fund refuses get a credit note. The report that was issued stays the same. What came back
    // before it was never claimed.
    Change(R"(UPDATE SALE_ITEM SET IS_STORNED = 'T'
              WHERE MOD(ID, 3) = 0 AND SALE_ID IN (SELECT ID FROM PRESCRIPTION UNION SELECT ID FROM VETERAN_SALE)
                AND SALE_ID NOT IN (SELECT ID FROM N18_SALE WHERE IS_STORNED = 'T'))");
    ExpectSame(PrintedPapers(), Papers);

    Change("UPDATE ARTICLE SET CYR_NAME = CYR_NAME || ' (нова опаковка)'");
    ExpectSame(PrintedPapers(true), GivenAway);

    EXPECT_EQ(GetQueryValue(R"(SELECT COUNT(*) - COUNT(DISTINCT INVOICE_NO)
                               FROM (SELECT INVOICE_NO FROM SALE WHERE INVOICE_NO > 0
                                     UNION ALL
                                     SELECT INVOICE_NO FROM SALE_COR WHERE INVOICE_NO > 0
                                     UNION ALL
                                     SELECT INNER_INVOICE_NO FROM INV_COR_INVOICE
                                     UNION ALL
                                     SELECT INVOICE_NO FROM ACC_DOCUMENT))")
                  .toInt(),
              0)
        << "a number stands twice";
}

namespace {

// A place where a sum can be read: columns of a report about the month, added up (those after a minus are
// subtracted), or the result of a query.
struct TPlace {
    const char *Report, *Columns = "";
    QVariantMap Choices = {};
};

} // namespace

class SumsOfTheMonth : public ClosedMonth {
protected:
    double Sum(const TPlace& Place)
    {
        const TParams Days{{"FIRST_DAY", First}, {"LAST_DAY", Last}};
        if (!*Place.Columns)
            return GetQueryValue(Place.Report, Days).toDouble();
        double Total = 0;
        ForEachRow(Place, [&](TDataSet& Rows) {
            for (const QString& Column : QString(Place.Columns).split(' '))
                Total += Column.startsWith('-') ? -Rows[Column.mid(1)].AsFloat() : Rows[Column].AsFloat();
        });
        return Total;
    }

    void ForEachRow(const TPlace& Place, const std::function<void(TDataSet& Rows)>& Do)
    {
        QVariantMap Choices = Place.Choices;
        if (!Choices.contains("ToDate") && !Choices.contains("dpEndDate"))
            Choices.insert({{"dpStartDate", First}, {"dpEndDate", Last}});
        Choose(Answers, Choices);
        if (Choices.contains("ToDate"))
            Answers.Click("Yes"); // confirms a day in the past
        TReportController Controller(nullptr);
        const auto Data = Controller.CreateReportDataModule(
            GetQueryValue("SELECT DATACLASS FROM REPORT WHERE REPORT_NAME = :NAME", {{"NAME", Place.Report}})
                .toString(),
            Place.Report);
        TDataSet& Rows = *Data->Report.MainDataSet();
        for (Rows.Open(); !Rows.IsEof(); Rows.Next())
            Do(Rows);
    }

    void ExpectSame(const std::vector<TPlace>& Places)
    {
        const double Expected = Sum(Places[0]);
        EXPECT_NE(Expected, 0) << Places[0].Report;
        for (const TPlace& Place : Places)
            EXPECT_NEAR(Sum(Place), Expected, 0.01) << Place.Report << ' ' << Place.Columns;
    }

    const QVariantMap WithoutInner{{"ShowInnerMovements", false}};
};

TEST_F(SumsOfTheMonth, AreTheSameWhereverTheyStand)
{
    const QDate DayBefore = First.addDays(-1);
    const std::pair<const char*, std::vector<TPlace>> Table[] = {
        {"what was sold",
         {{"Рекапитулация", "SUMA_OT_PRODAVBITE"},
          {"Реализация за период от време - По дни", "SUMA_PROD"},
          {"Реализация за период от време - По позиции", "TOTAL"},
          {"Справка за рентабилност по стоки", "TOTAL"},
          {"Оборотна ведомост", "SUMA_OT_PRODAVBITE -SUMA_KOR_PR_DEBIT"}}},
        {"what it earned",
         {{"Реализация за период от време - По дни", "PROFIT"},
          {"Реализация за период от време - По позиции", "PROFIT"},
          {"Справка за рентабилност по стоки", "PROFIT"},
          {"Рекапитулация", "SUMA_OT_PRODAVBITE_BEZ_DDS -SUMA_NA_POKUPKITE_BEZ_DDS"}}},
        {"what was bought",
         {{"Дневник на покупките", "TOTAL_BUY_PRICE", WithoutInner},
          {"Дневник на покупките - рабат", "TOTAL_BUY_PRICE", WithoutInner},
          {"Статистика на доставките", "TOTAL_BUY_PRICE"},
          {"Статистика на доставките по позиции", "TOTAL_BUY_PRICE"},
          {"Справка за рентабилност по доставчици", "TOTAL_BUY_PRICE"}}},
        {"the stock at the end",
         {{"Оборотна ведомост", "KRAJNO_SALDO_SUMA_BEZ_DDS"},
          {"Стокова наличност", "SUMA_POKUPNI_CENI_BEZ_DDS", {{"ToDate", Last}}}}},
        {"the packs at the end, whichever sales are shown",
         {{"Оборотна ведомост", "KRAJNO_SALDO_KOL", {{"SaleIsTicketPrinted", 2}}},
          {"Оборотна ведомост", "KRAJNO_SALDO_KOL", {{"SaleIsTicketPrinted", 0}}}}},
        {"the stock at the beginning",
         {{"Оборотна ведомост", "SUMA_NACHALNO_SALDO_BEZ_DDS"},
          {"Стокова наличност", "SUMA_POKUPNI_CENI_BEZ_DDS", {{"ToDate", DayBefore}}}}},
    };
    for (const auto& [Sum, Places] : Table) {
        SCOPED_TRACE(Sum);
        ExpectSame(Places);
    }
}

TEST_F(SumsOfTheMonth, EachInvoiceStandsInOneOfTheTwoLists)
{
    const auto Numbers = OpenQuery("SELECT DISTINCT INVOICE_NO FROM ISSUED_INVOICE WHERE INVOICE_NO > 0");
    QMap<qint64, int> Listed;
    for (const char* List : {"Опис на фактури към продажби", "Опис на фактури към НЗОК"})
        ForEachRow({List, "", {{"dpStartDate", First.addYears(-5)}, {"dpEndDate", N18Date()}}},
                   [&](TDataSet& Rows) { ++Listed[Rows["INVOICE_NO"].AsInt64()]; });
    for (; !Numbers->IsEof(); Numbers->Next())
        EXPECT_EQ(Listed.value(Numbers->Field(0).AsInt64()), 1) << Numbers->Field(0).AsInt64();
}

TEST_F(SumsOfTheMonth, TheAccountantsLedgerHasWhatSuppliersAreOwed)
{
    const char* Owed = R"(
        SELECT SUM(PAID + NOT_PAID) + (SELECT SUM(TOTAL_BUY_PRICE)
                                       FROM CONSIGN_REPORT
                                       WHERE REPORT_DATE >= :FIRST_DAY AND REPORT_DATE < :LAST_DAY + 1)
        FROM SUPPLIER R
        LEFT JOIN SP_DELIVERY_DOCS_PAYMENT(:FIRST_DAY, :LAST_DAY, R.ID, :LAST_DAY) D ON D.DEL_TYPE_ID <> 3
        WHERE R.STICKER IS DISTINCT FROM '00')";
    ExpectSame({{"Дневник на покупките - счетоводен", "TOTAL_BUY_PRICE", WithoutInner}, {Owed}});
}

TEST_F(SumsOfTheMonth, WhatWasPaidForGoodsIsInStockOrWentWithThem)
{
    const char* BoughtAndNoLongerThere = R"(
        SELECT SUM(COST)
        FROM (SELECT TOTAL_BUY_PRICE COST
              FROM SP_SPR_STAT_NA_DOST_PO_POZICII(:FIRST_DAY, :LAST_DAY)
              UNION ALL
              SELECT QUANTITY * 1E0 / FACTOR
                         * CASE WHEN MOVED_AT < :FIRST_DAY THEN OLD_PRICE - NEW_PRICE
                                WHEN SOURCE = 3 AND DOC_TYPE_ID NOT IN (1, 5, 6) THEN PRICE - NEW_PRICE  -- not sold
                                ELSE -NEW_PRICE END
              FROM (SELECT M.*, U.FACTOR,
                           L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:FIRST_DAY - 1, L.ID)) OLD_PRICE,
                           L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(M.MOVED_AT, L.ID)) PRICE,
                           L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:LAST_DAY, L.ID)) NEW_PRICE
                    FROM STOCK_MOVE M
                    LEFT JOIN DELIVERY_ITEM L ON L.ID = M.LOT_ID
                    LEFT JOIN MEASURE U ON U.ARTICLE_ID = M.ARTICLE_ID AND U.IS_ATOMIC = 'T'
                    WHERE M.MOVED_AT < :LAST_DAY + 1)))";
    ExpectSame({{"Рекапитулация", "SUMA_NA_POKUPKITE"}, {BoughtAndNoLongerThere}});
}

TEST_F(SumsOfTheMonth, APharmacyWithoutVATEarnsWhatItDidNotSpend)
{
    Change("UPDATE SALE SET IS_TAXED = 'F'");
    const char* ByDays = "Реализация за период от време - По дни";
    ExpectSame({{ByDays, "PROFIT"}, {ByDays, "SUMA_PROD -SUMA_PROD_PO_POKUPNI"}});
}

TEST_F(SumsOfTheMonth, GoodsThatCameAfterTheLastSaleWithVATLeaveTheSameInBothReports)
{
    Change(R"(UPDATE SALE
              SET IS_TAXED = 'F'
              WHERE SALE_DATE >= (SELECT FIRST 1 DEL_DATE
                                  FROM DELIVERY
                                  WHERE DEL_DATE >= :FIRST_DAY AND DEL_DATE < :LAST_DAY AND TOTAL_BUY_PRICE > 1000
                                  ORDER BY CAST(DEL_DATE AS TIME) DESC))",
           {{"FIRST_DAY", First}, {"LAST_DAY", Last}});
    ExpectSame({{"Дневник на покупките", "MARGIN", WithoutInner},
                {"Статистика на доставките по позиции", "MARGIN"}});
}

TEST_F(SumsOfTheMonth, ABalanceBeginsWhereTheLastOneEnded)
{
    const auto Stock = [](const char* When, QDate From, QDate To) {
        return GetQueryValue(R"(SELECT SUBSTRING(ARES FROM POSITION('<td align' IN ARES))
                                FROM SP_SPR_OVERALL_BALANCE(:SINCE, :UNTIL)
                                WHERE ARES CONTAINING :LINE)",
                             {{"SINCE", From.startOfDay()}, {"UNTIL", To.endOfDay()}, {"LINE", When}})
            .toString()
            .toStdString();
    };
    for (QDate Day = First; Day <= N18Date(); Day = Day.addDays(1))
        EXPECT_EQ(Stock("в началото", Day, N18Date()), Stock("в края", First.addMonths(-1), Day.addDays(-1)))
            << Day.toString(Qt::ISODate).toStdString();
}

TEST_F(SumsOfTheMonth, ATurnoverSheetBeginsWithTheVerySumsOfTheLastOne)
{
    const QVariantMap Before{{"dpStartDate", First.addMonths(-1)}, {"dpEndDate", First.addDays(-1)}};
    EXPECT_EQ(Sum({"Оборотна ведомост", "SUMA_NACHALNO_SALDO_BEZ_DDS"}),
              Sum({"Оборотна ведомост", "KRAJNO_SALDO_SUMA_BEZ_DDS", Before}));
}
