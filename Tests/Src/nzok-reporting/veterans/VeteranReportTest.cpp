#include "Src/nzok-reporting/veterans/VeteranReport.h"
#include "Platform/files/Files.h"
#include "Platform/tables/SheetReader.h"
#include "Platform/values/CodePages.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/nzok-reporting/veterans/VeteranExportDlgForm.h"
#include "Src/nzok-reporting/veterans/VeteranWorkbook.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QTemporaryDir>
#include <QTest>

#include <gmock/gmock-matchers.h>

using testing::HasSubstr;

namespace {

// Ten sales of the sample are changed: they become those of a veteran, of two war invalids with a heavy and a
// light disability, and of somebody who suffered in a war.
class VeteranReport : public TOpenPharmacyTest {
protected:
    static constexpr int Veteran = 16, HeavyInvalid = 3, LightInvalid = 19, Sufferer = 20;
    const QDate First{2020, 3, 1}, Last{2020, 3, 31};

    VeteranReport()
    {
        Change("DELETE FROM VET_PRESCR_ITEM"); // leaves only the sales that follow
        Change("UPDATE CUSTOMER_ADD SET DISAB_PERCENT = DECODE(ID, 3, 60, 19, 40) WHERE ID IN (3, 19)");
        Change(R"(UPDATE CUSTOMER_ADD
                  SET IS_VETERAN = 'T', VETERAN_GROUP_ID = (SELECT MIN(ID) FROM VETERAN_GROUP WHERE NHIF_CATEGORY = 3)
                  WHERE ID = 20)");
        const int Patients[] = {Veteran, HeavyInvalid, LightInvalid, Sufferer};
        for (int Sale = 0; Sale < 10; ++Sale)
            Sell(Patients[Sale % 4], First.addDays(Sale * 3));
    }

    static int Sell(int Patient, QDate Day)
    {
        const QVariant ID = GetQueryValue(R"(
            SELECT MAX(S.ID) FROM SALE S
            WHERE S.SALE_TYPE_ID = 1 AND S.SALE_DATE > '2021-01-01'
              AND NOT EXISTS (SELECT 1 FROM SALE_COR WHERE SALE_ID = S.ID)
              AND NOT EXISTS (SELECT 1 FROM VETERAN_SALE WHERE ID = S.ID))");
        Change("UPDATE SALE SET SALE_DATE = :DAY, CUSTOMER_ID = :PATIENT, DISCOUNT = 75 WHERE ID = :ID",
               {{"DAY", Day}, {"PATIENT", Patient}, {"ID", ID}});
        Change("INSERT INTO VETERAN_SALE (ID, IS_VETERAN_SALE) VALUES (:ID, 'T')", {{"ID", ID}});
        Change(R"(INSERT INTO VET_PRESCR_ITEM (ID, PRESCRIBED_QUANTITY, MKB, UNIT_REIMBURSATION_PRICE)
                  SELECT ID, 0, 'I10', 0 FROM SALE_ITEM WHERE SALE_ID = :ID)",
               {{"ID", ID}});
        return ID.toInt();
    }

    static Currency OnReceipts()
    {
        return GetQueryValue(R"(
            SELECT SUM(V.VETERAN)
            FROM SP_SPR_STAT_NA_PRODAVBITE(DATE '2020-03-01', DATE '2020-04-01') V)")
            .value<Currency>();
    }

    void ExpectRefused(const std::function<void()>& Work, const char* Words)
    {
        try {
            Work();
            ADD_FAILURE() << Words;
        } catch (const EError& Error) {
            EXPECT_THAT(Error.Message().toStdString(), HasSubstr(Words));
        }
    }
};

} // namespace

TEST_F(VeteranReport, CountsAPackAsItWasThen)
{
    const auto FirstLine = [&] {
        return TVeteransClaim(DM->MainTransaction, vtVeterans, First, Last).Prescriptions()[0].Lines[0];
    };
    const TVeteransClaim::TLine Before = FirstLine();
    const QVariant Article = Before.ArticleID, Units = Before.PackUnits;
    Change(
        "UPDATE OR INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE, QUANTITY_PER_PACK) VALUES (:ID, 'AV999', :UNITS)",
        {{"ID", Article}, {"UNITS", Units}});
    Change("INSERT INTO NHIF_PERIOD (ID, START_DATE, END_DATE) VALUES (900, :FIRST_DAY, :LAST_DAY)",
           {{"FIRST_DAY", First}, {"LAST_DAY", Last}});
    Change(R"(INSERT INTO NHIF_ART_NZOK_HIST (ID, NHIF_PERIOD_ID, NZOK_CODE, QUANTITY_PER_PACK)
              VALUES (-900, 900, 'AV999', 2 * CAST(:UNITS AS INTEGER)))",
           {{"UNITS", Units}});
    const TVeteransClaim::TLine Now = FirstLine();
    EXPECT_EQ((QVariantList{Now.PackUnits, Now.Given, Now.State}),
              (QVariantList{2 * Before.PackUnits, 2 * Before.Given, Before.State}));
}

TEST_F(VeteranReport, InvoicesAddUpToTheReceiptsAndAPeriodIsBilledOnce)
{
    TVeteranReportDocument Veterans, Others;
    GeneralOptions->SetRZOKVeteranContractNo("77-1");
    Veterans.IssueInvoice(vtVeterans, First, Last, Last);
    GeneralOptions->SetRZOKVeteranContractNo("77-2");
    Veterans.Load(Veterans.ID());
    EXPECT_EQ(Veterans.AccDoc.ContractNo(), "77-1") << "a later one is of later invoices";
    Others.IssueInvoice(vtInvalidsAndSufferers, First, Last, Last);
    EXPECT_EQ(Veterans.AccDoc.TotalPrice() + Others.AccDoc.TotalPrice(), OnReceipts());
    const auto GoesBack = [&] {
        return TVeteransClaim(DM->MainTransaction, vtVeterans, First, Last, TFundClaim::OnlyStorned)
            .Sum()
            .State;
    };
    const auto Refuse = [&](const char* Which) { // refuses one of the veteran's sales
        Change(QString("UPDATE SALE_ITEM SET IS_STORNED = 'T' WHERE SALE_ID = (SELECT %1(ID) FROM SALE WHERE "
                       "CUSTOMER_ID = 16 AND SALE_DATE BETWEEN '2020-03-01' AND '2020-03-31')")
                   .arg(Which));
    };
    Refuse("MIN");
    EXPECT_GT(GoesBack(), Currency());
    Veterans.RebuildInvoice(); // the new invoice leaves the refused sale out
    EXPECT_EQ(GoesBack(), Currency());
    Refuse("MAX");
    EXPECT_GT(GoesBack(), Currency());
    Change("UPDATE SALE_ITEM SET IS_STORNED = 'F'");
    Veterans.RebuildInvoice();
    EraseCustomer(Veteran);
    EXPECT_EQ(TVeteransClaim(DM->MainTransaction, vtVeterans, First, Last).Sum().State,
              Veterans.AccDoc.TotalPrice())
        << "what was billed stays";
    EXPECT_EQ(Others.AccDoc.TotalPriceNoVat() + Others.AccDoc.TotalVat(), Others.AccDoc.TotalPrice());
    for (const TAccDocument* Paper : {&Veterans.AccDoc, &Others.AccDoc}) {
        EXPECT_NEAR(Paper->TotalPriceNoVat().ToDouble(), Paper->TotalPrice().ToDouble() / 1.2, 0.0051);
        Currency Lines;
        for (const TAccDocumentItem& Item : Paper->Items)
            Lines += ToCents(Item.ITEM_TOTAL_NO_VAT()); // as it is printed
        EXPECT_EQ(Lines, Paper->TotalPriceNoVat());
    }
    EXPECT_NE(Veterans.AccDoc.InvoiceNo(), Others.AccDoc.InvoiceNo());
    QStringList Lines;
    for (const TAccDocumentItem& Item : Others.AccDoc.Items)
        Lines << Item.ITEM_NAME().section(" - ", 1) + ' ' + QString::number(Item.ITEM_TYPE());
    EXPECT_EQ(Lines.join('|'), "ВОЕННОИНВАЛИДИ  ДО 50% 1|ВОЕННОИНВАЛИДИ  НАД 50% 2|ВОЕННОПОСТРАДАЛИ 0");

    ExpectRefused([&] { TVeteranReportDocument().IssueInvoice(vtVeterans, Last, Last.addDays(9), Last); },
                  "вече във фактура");
    ExpectRefused(
        [&] { TVeteranReportDocument().IssueInvoice(vtVeterans, Last.addDays(1), Last.addDays(9), Last); },
        "Няма данни");

    // An invoice that is built anew keeps its number, and without any sales it stays as it was.
    Change("UPDATE SALE SET DISCOUNT = 50 WHERE ID IN (SELECT ID FROM VETERAN_SALE)");
    TVeteranReportDocument Again;
    ASSERT_TRUE(Again.LoadInvoice(vtVeterans, First, Last));
    Again.RebuildInvoice();
    EXPECT_LT(Again.AccDoc.TotalPrice(), Veterans.AccDoc.TotalPrice());
    EXPECT_EQ(Again.AccDoc.InvoiceNo(), Veterans.AccDoc.InvoiceNo());
    Change("UPDATE SALE SET DISCOUNT = 0 WHERE ID IN (SELECT ID FROM VETERAN_SALE)");
    const Currency Billed = Again.AccDoc.TotalPrice();
    ExpectRefused([&] { Again.RebuildInvoice(); }, "Няма данни");
    EXPECT_EQ(Again.AccDoc.TotalPrice(), Billed) << "it can still be printed";
    TVeteranReportDocument Stored;
    ASSERT_TRUE(Stored.LoadInvoice(vtVeterans, First, Last));
    EXPECT_EQ(Stored.AccDoc.Items.Count(), 1);

    Others.AccDoc.Items[0].SetITEM_TOTAL(Currency(-6.53)); // came back when its own month was invoiced already
    EXPECT_THAT(Printed("Фактура - ветерани", &Others), HasSubstr("-6,53"));
}

TEST_F(VeteranReport, TheStateOwesWhatThePapersOfASaleSayFromHoweverManyLotsItCame)
{
    Change(R"(UPDATE SALE_ITEM I
              SET ARTICLE_ID = (SELECT MIN(ARTICLE_ID) FROM SALE_ITEM WHERE SALE_ID = I.SALE_ID),
                  GIVEN_QUANTITY = 2 + MOD(ID * 7, 29), UNIT_SALE_PRICE = 3.17 + MOD(ID * 13, 97) * 0.11
              WHERE SALE_ID IN (SELECT ID FROM SALE WHERE SALE_DATE < '2020-04-01'))");
    const char OnPapers[] = R"(SELECT SUM(T.REIMBURSED)
                               FROM VETERAN_SALE V
                               JOIN SALE S ON S.ID = V.ID AND S.SALE_DATE < '2020-04-01'
                               LEFT JOIN SP_SALE_TOTAL(V.ID) T ON TRUE)";
    EXPECT_EQ(OnReceipts(), GetQueryValue(OnPapers).value<Currency>());

    // Everything is brought back: first a tablet of each lot, then the rest.
    for (const char* Taken : {"-1", "1 - I.GIVEN_QUANTITY"}) {
        Change(R"(INSERT INTO SALE_COR (ID, SALE_ID, DOCUMENT_DATE)
                  SELECT NEXT VALUE FOR SALE_COR_ID, ID, DATE '2020-03-31'
                  FROM SALE WHERE SALE_DATE >= '2020-03-01' AND SALE_DATE < '2020-04-01')");
        Change(QString(R"(INSERT INTO SALE_COR_ITEM (ID, SALE_COR_ID, SALE_ITEM_ID, DELTA_QUANTITY)
                          SELECT NEXT VALUE FOR SALE_COR_ITEM_ID, C.ID, I.ID, %1
                          FROM (SELECT SALE_ID, MAX(ID) ID FROM SALE_COR WHERE DOCUMENT_DATE = '2020-03-31' GROUP BY SALE_ID) C
                          JOIN SALE_ITEM I ON I.SALE_ID = C.SALE_ID)")
                   .arg(Taken));
        EXPECT_EQ(OnReceipts() == Currency(), *Taken == '1');
    }
    Change(R"(UPDATE DELIVERY_ITEM L
              SET QUANTITY_LEFT = (SELECT SUM(QUANTITY) FROM STOCK_MOVE WHERE LOT_ID = L.ID))");
}

TEST_F(VeteranReport, ANoteCorrectsOneWayAndHoldsItsInvoice)
{
    TVeteranReportDocument Invoice;
    Invoice.IssueInvoice(vtInvalidsAndSufferers, First, Last, Last);
    const auto Correct = [&](TVeteranReportDocument& Note, const QList<Currency>& By, int Refusals) {
        Answers.Do([&](TForm& Editor) {
            TDataSet& Lines = *Find<TGrid>(Editor, "dgrItems")->DataSet();
            int At = 0;
            for (const Currency Amount : By) {
                Lines.MoveTo(At++);
                Lines.Edit();
                Lines["ITEM_TOTAL_COR"] = Amount;
                Lines.Post();
            }
            while (Refusals-- > 0)
                Answers.Click("OK");
            Find<TAction>(Editor, "acConfirm")->Execute();
            if (Editor.isVisible())
                Find<TAction>(Editor, "acCancel")->Execute();
        });
        return Note.AccDoc.Correct(Invoice.AccDoc);
    };
    TVeteranReportDocument Mixed, Note;
    EXPECT_FALSE(Correct(Mixed, {Currency(-1), Currency(), Currency(2)}, 1));
    ASSERT_TRUE(Correct(Note, {Currency(-1.20), Currency(), Currency(-2.40)}, 0));
    EXPECT_EQ(Note.AccDoc.TotalPrice(), Currency(-3.60));
    EXPECT_EQ(Note.AccDoc.TotalPriceNoVat(), Currency(-3));
    Change("UPDATE ACC_DOCUMENT SET TOTAL_PRICE = TOTAL_PRICE + 1"); // another workstation has built it anew
    ExpectRefused([&] { Note.IssueNote(Invoice); }, "друго работно място");
    Change("UPDATE ACC_DOCUMENT SET TOTAL_PRICE = TOTAL_PRICE - 1");
    Note.AccDoc.SetInvoiceDate(Last);
    Note.IssueNote(Invoice);
    Choose(Answers, {{"dpStartDate", First}, {"dpEndDate", Last}});
    EXPECT_THAT(
        Printed("Опис на фактури към НЗОК"),
        HasSubstr(QString("%1 01.03.2020 31.03.2020 -3,60").arg(Invoice.AccDoc.InvoiceNo()).toStdString()));

    ExpectRefused([&] { Invoice.RebuildInvoice(); }, "известие");
    ExpectRefused([&] { Invoice.Delete(); }, "Първо изтрийте него");
    TVeteranReportDocument Found;
    ASSERT_TRUE(Found.LoadNoteTo(Invoice));
    Found.Delete();
    Invoice.Delete();
    EXPECT_FALSE(QueryHasRows("SELECT 1 FROM ACC_DOCUMENT"));
    EXPECT_FALSE(QueryHasRows("SELECT 1 FROM VETERAN_REPORT"));
}

TEST_F(VeteranReport, WhatWasBilledAndRefusedGoesBackAlsoWhenSomeOfItIsReturnedLater)
{
    const QDate Before = First.addDays(-9);
    const QVariant SaleID = Sell(Sufferer, Before);
    TVeteranReportDocument().IssueInvoice(vtInvalidsAndSufferers, Before, Before, Before);
    Change("UPDATE SALE_ITEM SET IS_STORNED = 'T' WHERE SALE_ID = :ID", {{"ID", SaleID}});
    Change("INSERT INTO SALE_COR (ID, SALE_ID, DOCUMENT_DATE) VALUES (-7, :ID, :DAY)",
           {{"ID", SaleID}, {"DAY", First}});
    Change(R"(INSERT INTO SALE_COR_ITEM (ID, SALE_COR_ID, SALE_ITEM_ID, DELTA_QUANTITY)
              SELECT -7, -7, MIN(ID), -1 FROM SALE_ITEM WHERE SALE_ID = :ID)",
           {{"ID", SaleID}});
    Change(R"(UPDATE DELIVERY_ITEM L
              SET QUANTITY_LEFT = (SELECT SUM(QUANTITY) FROM STOCK_MOVE WHERE LOT_ID = L.ID)
              WHERE ID = (SELECT I.DELIVERY_ITEM_ID FROM SALE_COR_ITEM C JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID WHERE C.ID = -7))");
    TVeteranReportDocument().IssueInvoice(vtInvalidsAndSufferers, First, Last, Last);
    EXPECT_EQ(
        TVeteransClaim(DM->MainTransaction, vtInvalidsAndSufferers, Before, Before, TFundClaim::OnlyStorned)
            .Prescriptions()
            .size(),
        1u);
}

TEST_F(VeteranReport, MissingQuantitiesAreFilledInAndRealDiagnosesStay)
{
    Change("UPDATE VET_PRESCR_ITEM SET MKB = '' WHERE ID = (SELECT MIN(ID) FROM VET_PRESCR_ITEM)");
    CompleteVeteranPrescriptionLines(First, Last);
    EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM VET_PRESCR_ITEM WHERE MKB = 'Z00'").toInt(), 1);
    EXPECT_FALSE(QueryHasRows("SELECT 1 FROM VET_PRESCR_ITEM WHERE PRESCRIBED_QUANTITY = 0"));
}

TEST_F(VeteranReport, TheWorkbookHasWhatTheInvoiceSays)
{
    const QTemporaryDir Folder;
    GeneralOptions->SetRZOKVeteranContractNo("12-34/5 6");
    const auto Rows = [&](EVeterans Whose, QDate Day) {
        const QString Name = ExportVeteranReport(Folder.path(), Whose, Day, Day.addMonths(1).addDays(-1),
                                                 {.AddsSumLines = true});
        const TSheetRows Sheet = ReadXls(Name);
        return Sheet.first(Sheet.indexOf(QStringList())); // the sums follow after an empty row
    };
    const Currency Sum = TVeteransClaim(DM->MainTransaction, vtVeterans, First, Last).Sum().State;
    Currency Written, Summed;
    for (const QStringList& Row : Rows(vtVeterans, First).mid(4))
        if (Row[0].startsWith("Обща сума"))
            Summed += Currency(Row.last().toDouble());
        else {
            EXPECT_EQ(Row[2], "123456");
            Written += Currency(Row[12].toDouble());
        }
    EXPECT_EQ(Written, Sum);
    EXPECT_EQ(Summed, Sum);

    QMap<bool, int> Papers;
    for (const QStringList& Row : Rows(vtInvalidsAndSufferers, First).mid(4)) {
        EXPECT_EQ(Row.value(25).isEmpty(), Row[20] == "3") << "the board's papers are those of invalids";
        ++Papers[Row.value(25).isEmpty()];
    }
    EXPECT_EQ(Papers.size(), 2);
    Change(
        "UPDATE SALE SET SALE_DATE = DATEADD(-7 YEAR TO SALE_DATE) WHERE ID IN (SELECT ID FROM VETERAN_SALE)");

    // The plain sheet has only texts, below their titles.
    const QByteArray Bare =
        ReadFile(ExportVeteranReport(Folder.path(), vtInvalidsAndSufferers, QDate(2013, 3, 1),
                                     QDate(2013, 3, 31), {.IsFormatted = false}));
    const auto Cell = [](int Row, int Column, const QString& Text) {
        const QByteArray Bytes = ToWin1251(Text);
        return QByteArray::fromRawData("\x04\x02", 2) + char(Bytes.size() + 8) + '\0' + char(Row) + '\0' +
               char(Column) + '\0' + '\0' + '\0' + char(Bytes.size()) + '\0' + Bytes;
    };
    EXPECT_TRUE(Bare.contains(Cell(1, 4, "Период")));
    EXPECT_TRUE(Bare.contains(Cell(2, 0, "2013")));
}

TEST_F(VeteranReport, OneWindowLeadsFromTheInvoiceToTheWorkbook)
{
    InstallReports();
    RegisterReportCatalogue();
    const TReportController Controller(nullptr);
    const QTemporaryDir Folder;
    const auto ClosePreview = [&] { Answers.Do([](TForm& Pages) { Pages.close(); }); };
    TVeteranExportDlgForm Window(vtInvalidsAndSufferers);
    Window.show();
    Find<TAction>(Window, "acNextPeriod")->Execute();
    Answers.Click("No", "все още не е приключил"); // later sales would never be billed
    Find<TAction>(Window, "acInvoice")->Execute();
    Find<QDateTimeEdit>(Window, "dtpFromDate")->setDate(First.addMonths(1));
    Find<TAction>(Window, "acPreviousPeriod")->Execute();

    Answers.Click("acConfirm"); // confirms the date
    ClosePreview();
    Find<TAction>(Window, "acInvoice")->Execute();
    TVeteranReportDocument Invoice;
    ASSERT_TRUE(Invoice.LoadInvoice(vtInvalidsAndSufferers, First, Last));
    EXPECT_EQ(Find<QLabel>(Window, "lblInvoiceNo")->text().toLongLong(), Invoice.AccDoc.InvoiceNo());
    for (const char* Printed : {"acInvoice", "acSpecification", "acCorSpecification"}) {
        ClosePreview();
        Find<TAction>(Window, Printed)->Execute();
    }

    auto* Number = Find<QLabel>(Window, "lblInvoiceNo");
    Answers.Click("Yes", "изтриете");
    Answers.Click("OK");
    QTest::mouseDClick(Window.windowHandle(), Qt::LeftButton, // as a mouse does it
                       Qt::ControlModifier | Qt::AltModifier | Qt::ShiftModifier,
                       Number->mapTo(&Window, Number->rect().center()));
    EXPECT_FALSE(TVeteranReportDocument().LoadInvoice(vtInvalidsAndSufferers, First, Last));

    auto* Path = Find<QLineEdit>(Window, "edExportPath");
    Path->setText(Folder.filePath("missing"));
    Answers.Click("OK");
    Find<TAction>(Window, "acConfirm")->Execute();
    EXPECT_TRUE(Window.isVisible());
    Path->setText(Folder.path());
    Answers.Click("OK");
    Find<TAction>(Window, "acConfirm")->Execute();
    EXPECT_EQ(QDir(Folder.path()).entryList({"VIP_*.xls"}).size(), 1);
}
