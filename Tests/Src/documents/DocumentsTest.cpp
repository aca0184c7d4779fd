#include "Library/values/Rounding.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/documents/RecoveryCheck.h"
#include "Src/documents/VATGroups.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/SettingsFolder.h"

#include <QTest>

using Documents = TOpenPharmacyTest;

TEST_F(Documents, TheFirstInvoiceNumberIsAskedUntilItIsFree)
{
    const auto Type = [this](const QString& Text) {
        Answers.Do([Text](TForm& Form) {
            Find<QLineEdit>(Form, "edValue")->setText(Text);
            Find<TAction>(Form, "acConfirm")->Execute();
        });
    };
    Change("INSERT INTO ACC_DOCUMENT (ID, INVOICE_NO) VALUES (1, 9000000120)");
    for (const char* Refused : {"0000000000", "12345678901", "12A", "9000000120"}) {
        Type(Refused);
        Answers.Click("OK");
    }
    Type("9000000119");
    Answers.Click("No");
    Type("9000000121");
    qint64 Number = 0;
    EXPECT_TRUE(AskFirstInvoiceNo(Number));
    EXPECT_EQ(Number, 9000000121);
    EXPECT_EQ(Answers.Seen().filter("невалиден").size(), 3);
    EXPECT_EQ(CheckInvoiceNo(There("SELECT MIN(INVOICE_NO) FROM SALE").toLongLong()),
              InvoiceNoExists | HigherInvoiceNoExists);
}

TEST_F(Documents, TheFundsNumbersGoOnFromTheGreatest)
{
    Change("INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, IS_INVOICE) VALUES (901, 7000, 'F')");
    Change("INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, IS_INVOICE) VALUES (902, 9000, 'T')");
    EXPECT_EQ(GetMaxRZOKInvoiceNo(), 7000);
    Change("INSERT INTO RZOK_COR_INVOICE (ID, INVOICE_NO, RZOK_INVOICE_ID) VALUES (901, 7001, 901)");
    EXPECT_EQ(GetMaxRZOKInvoiceNo(), 7001);
    Change("INSERT INTO NHIF_REPORT_MN_DATA (ID, E_INV_NUMBER) VALUES (901, 7002)");
    EXPECT_EQ(GetMaxRZOKInvoiceNo(), 7002);
    Change(
        "INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, INVOICE_DATE, IS_INVOICE) VALUES (903, 8000, '01.12.2006', 'F')");
    EXPECT_EQ(GetMaxRZOKInvoiceNo(), 7002) << "that was another series";

    EXPECT_EQ(DrawFundDocumentNo(7003), 7003);
    EXPECT_EQ(DrawFundDocumentNo(8000), 8000);
    EXPECT_EQ(DrawFundDocumentNo(7002, 7002), 7002) << "issued anew";
    for (const auto& [Wanted, SameDocument] : {std::pair(7001, 0), {7001, 7002}, {0, 0}})
        EXPECT_THROW(DrawFundDocumentNo(Wanted, SameDocument), EError);
}

TEST_F(Documents, AnOldCopyOfTheDatabaseIsNoticed)
{
    const TSettingsFolder Folder;
    EXPECT_TRUE(IsRecoveryCheckPassed());
    SaveDocumentCountsSnapshot();
    QFile File(DocumentCountsFile());
    ASSERT_TRUE(QTest::qWaitFor([&] { return File.exists(); }));
    const int Sales = There("SELECT COUNT(*) FROM SALE").toInt();
    File.open(QFile::ReadOnly);
    EXPECT_TRUE(QString(File.readAll())
                    .contains(QRegularExpression(QString("\nSALE;\\d+;[0-9.: ]+;%1\r").arg(Sales))));
    File.close();
    EXPECT_TRUE(IsRecoveryCheckPassed());

    const std::tuple<int, QString, int, bool> Notes[] = {{1, "01.01.2090 10:00:00", 10, false},
                                                         {1, "01.01.2090", 10, false},
                                                         {1, "01.01.2090", 9, true},
                                                         {9999999, "01.01.2001", 10, false},
                                                         {1, "01.01.2001", 500, true}};
    for (const auto& [ID, Newest, Lost, Passes] : Notes) {
        File.open(QFile::WriteOnly);
        File.write(QString("rubbish\r\nSALE;%1;%2;%3\r\n").arg(ID).arg(Newest).arg(Sales + Lost).toLatin1());
        File.close();
        EXPECT_EQ(IsRecoveryCheckPassed(), Passes) << qPrintable(Newest) << Lost;
    }

    const auto Replaced = [](const char* Moment) {
        WriteEnvVar(DatabaseReplacedAt, QString(Moment));
        return WasReplacedOnPurpose();
    };
    EXPECT_FALSE(WasReplacedOnPurpose());
    EXPECT_TRUE(Replaced("2001-01-01T10:00:00")) << "whatever this workstation's clock says";
    File.remove();
    ProgramClock = [Later = N18Now().addDays(1)] { return Later; };
    SaveDocumentCountsSnapshot();
    ASSERT_TRUE(QTest::qWaitFor([&] { return File.exists(); }));
    EXPECT_FALSE(WasReplacedOnPurpose()) << "it is a copy of the one that was restored then";
    EXPECT_FALSE(Replaced("2000-12-31T10:00:00"));
    EXPECT_TRUE(Replaced("2001-01-02T10:00:00"));
}

TEST_F(Documents, VATGroupsAddUpToTheDocument)
{
    TInvoiceTotalsVATGroupsInfo Groups;
    Groups.InitFromVATLevels();
    Groups.AddAmountWithVAT(Currency(10.95), 9.5);
    Groups.AddAmountWithVAT(Currency(0.02), 20);
    Groups.ApplyDiscount([](Currency Amount) { return RoundCurrencyTo2(rmHalfUp, Amount * 9 / 10); });
    Groups.RemoveEmptyGroups();
    Groups.ReconcileAll(Currency(0.85), Currency(9.85)); // together 0.03 less than the groups have
    ASSERT_EQ(Groups.Groups().size(), 2u);
    EXPECT_EQ(Groups.Groups()[0].Total, Currency(0.01));
    EXPECT_EQ(Groups.Groups()[1].Total, Currency(9.84));
    EXPECT_EQ(Groups.GetTotal(&TInvoiceTotalsVATGroupInfo::TaxBase), Currency(9));
    EXPECT_EQ(Groups.GetTotal(&TInvoiceTotalsVATGroupInfo::VATAmount), Currency(0.85));

    TTwoColumnsDataContainer Block;
    Groups.FillTwoColumns(Block);
    EXPECT_EQ(Block.Left.join('|'),
              "Данъчна основа за 20%:|Данъчна основа за 9,5%:|Стойност ДДС за 20%:|Стойност ДДС за 9,5%:");
    EXPECT_TRUE(Block.Right[1].startsWith("8,99"));

    TInvoiceTotalsVATGroupsInfo Small; // the two groups have a stotinka of VAT together
    Small.AddAmountWithVAT(Currency(0.05), 20);
    Small.AddAmountWithVAT(Currency(0.07), 9);
    Small.ReconcileAll(Currency(0.01), Currency(0.12));
    EXPECT_EQ(Small.GetTotal(&TInvoiceTotalsVATGroupInfo::VATAmount), Currency(0.01));
}
