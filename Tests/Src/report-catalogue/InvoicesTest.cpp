#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/nzok-reporting/documents/FundInvoiceContext.h"
#include "Src/reports/ReportParameters.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Src/sale/model/OwnGoods.h"
#include "Tests/Support/Keys.h"

#include <QRandomGenerator>
#include <QScopedValueRollback>
#include <QTemporaryDir>

using testing::AllOf;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

// A sale of 11.10 at 20 % VAT and 21.80 at 9 %, with 5 per cent off the whole.
class Invoices : public TOwnGoodsTest {
protected:
    Invoices()
    {
        Sale->Customer.Load(There("SELECT MIN(ID) FROM INVOICE WHERE BULSTAT > ''").toInt());
        Sale->SetDiscount(5);
        Sell(*Sale, Stocked("10.90", 1, 9), "2");
        Sell(*Sale, Stocked("10", 30), "1/7", 10);
        Sale->Save();
        SaveSaleInvoice(*Sale);
    }

    // Prints the invoice. Its preview must open.
    void PrintOnPaper()
    {
        InstallReports();
        RegisterReportCatalogue();
        const TReportController Controller(nullptr);
        Answers.Do([](TForm& Preview) { Preview.close(); });
        Sale->PrintInvoice();
    }

    const QScopedValueRollback<bool> Mode{N18Mode, false};
    const std::unique_ptr<TSale> Sale = NewSale();
};

TEST_F(Invoices, AnInvoiceNamesBothPartiesAndEachRateOfVAT)
{
    Options->SetNumberOfCopiesOfDirectSaleInvoice(1);
    EXPECT_THAT(Printed("Директна продажба - фактура 07", Sale.get()),
                AllOf(HasSubstr(Sale->InvoiceNo().toString().toStdString()),
                      HasSubstr(Sale->Customer.Bulstat().toStdString()), HasSubstr("BG999900109"),
                      ContainsRegex("ОРИГИНАЛ.*КОПИЕ"), ContainsRegex("1 7/30 8.3333 10 20 9.25"),
                      ContainsRegex("основа за 9%: 19.00"), ContainsRegex("ДДС за 20%: 1.76"),
                      ContainsRegex("плащане: 31.26"), HasSubstr("ТРИДЕСЕТ И ЕДИН ЛЕВА")));
    EXPECT_THAT(Printed("Директна продажба (опиати) - фактура 07", Sale.get()),
                AllOf(ContainsRegex("37 0.2778 10 20 9.25"), ContainsRegex("плащане: 31.26")));
}

TEST_F(Invoices, APriceIsThatOfTheListHoweverItsDiscountIsRounded)
{
    Sell(*Sale, Stocked("10.80"), "1", 3);
    Sale->Save();
    EXPECT_THAT(Printed("Директна продажба - фактура 07", Sale.get()), ContainsRegex("1 9.0000 3 20 8.73"));
}

TEST_F(Invoices, TheRowsAddUpToTheTotal)
{
    const auto Thirds = NewSale();
    Thirds->Customer.Load(Sale->Customer.ID());
    for (int Row = 0; Row < 3; ++Row)
        Sell(*Thirds, Stocked("1"));
    Thirds->Save();
    SaveSaleInvoice(*Thirds);
    EXPECT_THAT(Printed("Директна продажба - фактура 07", Thirds.get()),
                ContainsRegex("20 0.84 .*20 0.83 .*20 0.83 .*Обща стойност: 2.50"));
}

TEST_F(Invoices, TheRowsOfEachRateAddUpToItsTaxBase)
{
    RegisterReportCatalogue();
    TReportController Controller(nullptr);
    const auto ExpectToAddUp = [&](const char* DataClass, QObject& Paper, const TInvoiceTotals& Totals) {
        Controller.Context = &Paper;
        const auto Data = Controller.CreateReportDataModule(DataClass, DataClass);
        TDataSet& Rows = *Data->Report.MainDataSet();
        Currency Sum;
        std::map<double, Currency> OfRate;
        for (Rows.First(); !Rows.IsEof(); Rows.Next()) {
            const Currency Net = Rows["TOTAL_PRICE_NO_VAT"].AsCurrency();
            Sum += Net;
            OfRate[Rows["VAT"].AsFloat()] += Net;
        }
        EXPECT_EQ(Sum, Totals.Net) << DataClass;
        EXPECT_EQ(Totals.Groups.GetTotal(&TInvoiceTotalsVATGroupInfo::TaxBase), Totals.TaxBase) << DataClass;
        if (Totals.Net == Totals.TaxBase) // the sale has no discount
            for (const TInvoiceTotalsVATGroupInfo& Group : Totals.Groups.Groups())
                EXPECT_EQ(OfRate[Group.VATRate], Group.TaxBase) << DataClass << ' ' << Group.VATRate;
    };
    QRandomGenerator Dice(3);
    for (int No = 0; No < 32; ++No) {
        SCOPED_TRACE(No);
        const auto Mixed = NewSale();
        Mixed->Customer.Load(Sale->Customer.ID());
        Mixed->SetDiscountMethodNumber(No / 8 % 2);
        Mixed->SetIsTaxed(No % 16 != 5);
        for (int Line = Dice.bounded(1, 5); Line > 0; --Line) {
            const int Article = NewArticle(7, No & 1 ? QList{20, 9, 0}[Dice.bounded(3)] : 20);
            for (const int Units : {9, 90})
                NewLot(Article, Units, Currency(Dice.bounded(1, 3000) / 100.0));
            Sell(*Mixed, Article, No & 2 ? "2/3" : "1", No & 2 ? Dice.bounded(20) : 0);
        }
        Mixed->SetDiscount(No % 8 == 7 ? 7.5 : 0);
        Mixed->Save();
        SaveSaleInvoice(*Mixed);
        ExpectToAddUp("Директна продажба 07", *Mixed, InvoiceTotals(*Mixed));
        ExpectToAddUp("Директна продажба - рецепта наркотични в-ва 07", *Mixed, InvoiceTotals(*Mixed));
        for (const bool IsLast : {false, true}) {
            TSaleCorrection Note;
            Note.PrepareForSale(Mixed->ID());
            for (TSaleCorrectionItem& Item : Note.Items)
                Item.SetDeltaQuantity(-(IsLast ? Item.QuantityBefore : (Item.QuantityBefore + 1) / 2));
            Note.Save();
            ExpectToAddUp("Корекционна фактура", Note, Note.Totals());
        }
    }
}

TEST_F(Invoices, TheProformaAndThePackingListShowTheirOwn)
{
    SharedReportParameters().Clear();
    SharedReportParameters().SetParameterValue("IsProforma", "T");
    EXPECT_THAT(Printed("Директна продажба - на екран", Sale.get()),
                AllOf(HasSubstr("ПРОФОРМА"), ContainsRegex("10.00 10 11.10")));
    SharedReportParameters().Clear();
    SharedReportParameters().SetParameterValue("IsPackingList", "T");
    EXPECT_THAT(Printed("Директна продажба - опаковъчен лист", Sale.get()),
                AllOf(HasSubstr("1 7/30 98 23/30"), Not(ContainsRegex("31.26"))));
}

TEST_F(Invoices, ACreditNoteShowsWhatIsReturnedAndWhatIsCheaper)
{
    TSaleCorrection Note;
    Note.PrepareForSale(Sale->ID());
    Note.Items[0].SetDeltaQuantity(-30);
    Note.Items[1].SetDeltaPrice(Leva("-1.09"));
    Note.Save();
    EXPECT_THAT(Printed("Кредитно известие - данъчно", &Note),
                AllOf(HasSubstr("към фактура № " + Sale->InvoiceNo().toString().toStdString()),
                      ContainsRegex("-30 0.2778 10 20 -7.50"), ContainsRegex("2 -1.0000 0? ?9 -2.00"),
                      ContainsRegex("плащане: -10.62"),
                      HasSubstr("Основание: връщане на стока и намаление на цената")));
    for (const auto& [PaidBy, GoesBack] : {std::pair(2, "Плащане: в брой"), {5, "Плащане: по банков път"}}) {
        Change("UPDATE SALE SET PAYMENT_TYPE_ID = :TYPE WHERE ID = :ID",
               {{"TYPE", PaidBy}, {"ID", Sale->ID()}});
        EXPECT_THAT(Printed("Кредитно известие - данъчно", &Note), HasSubstr(GoesBack));
    }
}

TEST_F(Invoices, PrintedAgainAfterNewRatesAndDiscountsNotALetterDiffers)
{
    TSaleCorrection Note;
    Note.PrepareForSale(Sale->ID());
    Note.Items[0].SetDeltaQuantity(-30);
    Note.Save();
    const auto Papers = [&] {
        const auto Again = Loaded(Sale->ID());
        TSaleCorrection Stored;
        Stored.LoadByID(Note.ID);
        return Printed("Директна продажба - фактура 07", Again.get()) +
               Printed("Кредитно известие - данъчно", &Stored);
    };
    const std::string Issued = Papers();
    ChangeDatabase({}, [] {
        ExecSQL("UPDATE ARTICLE SET VAT = 0, BASE_PRICE = 99");
        ExecSQL("UPDATE DELIVERY_ITEM SET VAT = 0, SALE_PRICE = SALE_PRICE + 1");
        ExecSQL("UPDATE CUSTOMER SET DISCOUNT = 50");
    });
    GeneralOptions->SetIS_TAX_REGISTERED(false);
    EXPECT_EQ(Papers(), Issued);
}

TEST_F(Invoices, TheFundsNotesShowTheirKindsAndTheTwoPartsOfAReport)
{
    Change(
        R"(INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, INVOICE_DATE, CONTRACT_NO, CONTRACT_DATE, PERIOD_START, PERIOD_END, RZOK_ID)
           VALUES (9001, 77, '2013-01-16', '22-15', '2012-03-01', '2012-12-31', '2013-01-15', 3))");
    Change(
        R"(INSERT INTO RZOK_COR_INVOICE (ID, RZOK_INVOICE_ID, INVOICE_NO, INVOICE_DATE, TYPE1_QUANTITY, TYPE1_PRICE,
                                         TYPE2_PRICE, TYPE3_PRICE, TOTAL_PRICE, TOTAL_PRICE_VAT, PART1_TYPE1_PRICE,
                                         PART1_TYPE2_PRICE, PART1_TOTAL_PRICE, PART2_TYPE1_PRICE, PART2_TOTAL_PRICE)
           VALUES (9002, 9001, 78, '2013-02-01', 4, -120.50, -30.255, 0, -120.50, -24.10, -100, -30.255, -100, -20.50, -20.50))");
    QObject Note;
    Note.setProperty("ID", 9002);
    EXPECT_REFUSAL(Printed("Кредитно известие - НЗОК", &Note), "Известието към НЗОК се отпечатва от своя")
        << "another kind of document";
    Note.setProperty("RZOK_INVOICE_ID", 9001);

    EXPECT_THAT(Printed("Кредитно известие - НЗОК", &Note),
                AllOf(HasSubstr("към фактура № 0000000077"), HasSubstr("РЗОК Варна съгласно"),
                      HasSubstr("НРД 2012"), ContainsRegex("от НРД 4 -120.50"),
                      ContainsRegex("ДДС: -24.10 ВСИЧКО: -144.60")));
    EXPECT_THAT(Printed("Кредитно известие фин.отчет - НЗОК", &Note),
                AllOf(HasSubstr("КРЕДИТНО"), ContainsRegex(" 150.76"), HasSubstr("СТО И ДВАДЕСЕТ ЛЕВА"),
                      Not(HasSubstr("ЗЗОЛ"))));
    EXPECT_THAT(Printed("Кредитно известие фин.отчет - НЗОК след 01.05.2014", &Note),
                AllOf(ContainsRegex("Част 1.* 130.26.*СТО ЛЕВА.*Част 2.* 20.50"),
                      Not(ContainsRegex("Част 2.*130.26"))));
}

TEST_F(Invoices, TheFundPaysWhatThePrescriptionsOfThePeriodSay)
{
    const QDate First(2020, 3, 1), Last(2020, 3, 15);
    Change("UPDATE SALE SET SALE_DATE = :DAY WHERE SALE_TYPE_ID = 2", {{"DAY", First}});
    Change("UPDATE ARTICLE_NZOK SET IS_FULLY_PAID = 'T', PRODUCT_GROUP_ID = 1 + MOD(ID, 2)");
    Change(
        R"(UPDATE OR INSERT INTO TVN_ENV_VARS (VAR_NAME, VAR_VALUE) VALUES ('Tvn2NZOKBonusFixedAmount', '2.50')
              MATCHING (VAR_NAME))");
    Change(
        R"(INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, INVOICE_DATE, PERIOD_START, PERIOD_END, RZOK_ID, IS_INVOICE)
           VALUES (9001, 77, '2020-03-16', :SINCE, :UNTIL, 22, 'F'))",
        {{"SINCE", First}, {"UNTIL", Last}});
    const TFundClaim Claim(DM->MainTransaction, First, Last, TFundClaim::WithStorned);
    const auto Has = [](Currency Amount) {
        return HasSubstr(FormatFloat("#,##0.00", Amount).simplified().toStdString());
    };
    TFundInvoiceContext Invoice(9001);

    const TClaimSums All = Claim.Sums();
    GeneralOptions->SetNZOK_REPORT_TYPE(1);
    EXPECT_THAT(Printed("Финансов отчет към НЗОК", &Invoice),
                AllOf(HasSubstr("№ 77 / 16.03.2020"), Has(All.Paid), Has(All.Paid - All.Fund), Has(All.Fees),
                      Has(All.Fund + All.Fees)));
    const std::string InParts = Printed("Фин. отчет към НЗОК след 01052014", &Invoice);
    for (const int Part : {1, 2}) {
        const TClaimSums Sums = Claim.Sums(TFundClaim::Of(Part, EPatients::All));
        EXPECT_THAT(InParts, AllOf(Has(Sums.Paid), Has(Sums.Fund + Sums.Fees)));
    }
    GeneralOptions->SetNZOK_REPORT_TYPE(0);
    EXPECT_THAT(Printed("Фактура към НЗОК", &Invoice), AllOf(HasSubstr("НРД"), Has(All.Fund + All.Free)));
    Change("DELETE FROM RZOK_INVOICE WHERE ID = 9001");
    EXPECT_REFUSAL(Printed("Фактура към НЗОК", &Invoice), "Документът към НЗОК вече");
}

TEST_F(Invoices, GoodsWithoutVATAskForTheReasonAndTheInvoiceGivesIt)
{
    Sell(*Sale, Stocked("5", 1, 0));
    Sale->Save();
    Answers.Do([](TForm& Question) {
        EnterText(Find<QWidget>(Question, "edValue"), "чл. 39 от ЗДДС");
        Question.CloseWith(mrOk);
    });
    PrintOnPaper();
    EXPECT_FALSE(Sale->Customer.IsModified());
    EXPECT_THAT(Printed("Директна продажба - фактура 07", Sale.get()),
                AllOf(HasSubstr("нулева ставка: чл. 39 от ЗДДС"), ContainsRegex("основа за 0%: 4.75")));
}

TEST_F(Invoices, ACashRegisterPrintsItOnlyWhereItCan)
{
    const QTemporaryDir Tickets;
    Options->SetPrintInvoicesOnCashRegister(true);
    Options->SetTicketFilePath(Tickets.path());
    for (const auto& [Type, IsConnected] : {std::pair{crEltradeFisk, false}, {crDatecs, true}}) {
        Options->SetCashRegisterType(Type);
        Options->SetIsCashRegisterConnected(IsConnected);
        PrintOnPaper();
    }
    EXPECT_TRUE(QDir(Tickets.path()).isEmpty());

    Options->SetCashRegisterType(crEltradeFisk);
    Sale->PrintInvoice();
    QString Written;
    for (const QFileInfo& File : QDir(Tickets.path()).entryInfoList(QDir::Files))
        Written += FromWin1251(ReadFile(File.filePath()));
    EXPECT_THAT(Written.toStdString(), AllOf(HasSubstr(Sale->InvoiceNo().toString().toStdString()),
                                             HasSubstr(Sale->Customer.Bulstat().toStdString())));
}
