#include "Platform/files/Files.h"
#include "Src/deliveries/supplier-files/ADelivery.h"
#include "Src/sale/editor/BuyerDeliveryFile.h"
#include "Src/sale/list/SaleLaunchers.h"
#include "Src/special-sales/wholesale/DetailedSale.h"
#include "Src/special-sales/wholesale/WholeSaleEditDlgForm.h"
#include "Src/special-sales/wholesale/WholeSaleFinishDialog.h"
#include "Src/special-sales/wholesale/WholesaleLaunchers.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Src/sale/counter/Counter.h"
#include "Tests/Support/ImpatientUser.h"

#include <QScopedValueRollback>

using testing::AllOf;
using testing::ContainsRegex;
using testing::ElementsAre;

namespace {

// The buyer is the pharmacy in the sample, which gets 10 per cent off every line.
class Wholesale : public TCounterTest {
protected:
    Wholesale()
    {
        General.SetWholeSalerMode(true);
        General.SetSALE_DISCOUNT_METHOD(1);
        AppOptions->SetDirectSaleType(dstAutomaticLots);
        ConnectWholesale();
        InstallReports();
        RegisterReportCatalogue();
    }

    void ChooseBuyer()
    {
        Answers.Do([this](TForm& Lookup) {
            ASSERT_TRUE(Lookup.findChild<TGrid*>()->DataSet()->Locate("ID", Buyer));
            Lookup.CloseWith(mrOk);
        });
    }
    static void SellFivePacksOfTwoLots()
    {
        Scan(AspirinCode);
        Scan("5");
    }
    void Dismiss()
    {
        Answers.Do([](TForm& Form) { Form.close(); });
    }
    static QString Shown(QWidget& Window, const char* Label) { return Find<QLabel>(Window, Label)->text(); }
    static QStringList Rows(QWidget& Editor)
    {
        const TDataSet& Lots = Find<TSaleLinesGrid>(Editor, "dgrSaleItems")->ovSaleItems;
        QStringList Texts;
        for (int Row = 0; Row < Lots.KnownRows(); ++Row)
            Texts << Lots.Value(Row, "PARCEL_NO").toString() + ' ' +
                         Lots.Value(Row, "QUANTITY_VISUAL").toString() + ' ' +
                         QString::number(Lots.Value(Row, "TOTAL_PRICE").value<Currency>().ToDouble());
        return Texts;
    }

    // Stores a sale without an invoice.
    std::unique_ptr<TSale> SaleOf(int ArticleID, const QString& Quantity, int CustomerID)
    {
        auto Sale = std::make_unique<TSale>();
        Sale->Customer.Load(CustomerID);
        Sale->SetDiscountMethod(dmMathematical);
        Add(*Sale, ArticleID, Quantity);
        Sale->Save();
        return Sale;
    }
    static void Add(TSale& Sale, int ArticleID, const QString& Quantity)
    {
        Sale.EditItem().SetArticle(ArticleID);
        Sale.EditItem().SetQuantityVisual(Quantity);
        Sale.EditItem().DistributeQuantity();
        Sale.AddEditItemToItems();
    }

    const int Buyer = There("SELECT ID FROM INVOICE WHERE BULSTAT = '999900187'").toInt();
    const QScopedValueRollback<TSalesListHooks> Hooks{SalesListHooks};
};

} // namespace

TEST_F(Wholesale, WindowRowsInvoiceAndTheBuyersFileAgree)
{
    const QString InvoiceNo = There("SELECT NEXT_INVOICE_NO FROM COMPANY_DATA").toString();
    const QString File = Folder.filePath(InvoiceNo + ".S$$");
    ChooseBuyer();
    Answers.Do([&](TForm& Editor) {
        SellFivePacksOfTwoLots();
        EXPECT_THAT(Rows(Editor), ElementsAre("A1 3 10.8", "A2 2 9"));
        EXPECT_EQ(Shown(Editor, "lblItemsCount"), "Брой позиции: 2");
        EXPECT_EQ(Shown(Editor, "lblRedText"), "СУМА: " + MoneyText(Currency(19.8)));
        Press(Qt::Key_Return, Qt::ControlModifier);
    });
    Answers.Do([&](TForm& Finish) {
        EXPECT_EQ(Shown(Finish, "lblTaxBase"), MoneyText(Currency(16.5)));
        EXPECT_EQ(Shown(Finish, "lblVAT"), MoneyText(Currency(3.3)));
        Dismiss(); // closes the invoice's preview
        Press(Qt::Key_Tab);
        Press(Qt::Key_Tab);
        Press(Qt::Key_Space);
        EXPECT_EQ(Find<TAction>(Finish, "acInvoice")->text(), InvoiceNo);
        Answers.Choose({File});
        Dismiss();
        Find<TAction>(Finish, "acExportToFile")->Execute();
        Finish.CloseWith(mrOk);
    });
    {
        const TReportController Reports(nullptr);
        EnterDirectSales();
    }

    EXPECT_EQ(
        There(QString("SELECT INVOICE_NO || ' ' || CUSTOMER_ID FROM SALE WHERE ID = %1").arg(LastSale())),
        QString("%1 %2").arg(InvoiceNo).arg(Buyer));
    EXPECT_EQ(Left(FirstLot), 0);
    EXPECT_EQ(Left(SecondLot), 160);
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(19.8));

    TADelivery Delivery(*DescribeDeliveryFile(File), 3);
    Delivery.Read();
    EXPECT_EQ(Delivery.File.InvoiceNo, InvoiceNo);
    QStringList Lots;
    Currency Net;
    for (const TADeliveryItem& Lot : Delivery.Lines) {
        EXPECT_EQ(Lot.ARTICLE_ID, Aspirin);
        EXPECT_EQ(Lot.EXPIRY_DATE, QDate::currentDate().addDays(400));
        Lots << QString("%1 %2").arg(Lot.PARCEL_NO).arg(Lot.FileQuantity);
        Net += Lot.BUY_PRICE * Lot.FileQuantity;
    }
    EXPECT_THAT(Lots, ElementsAre("A1 3", "A2 2"));
    EXPECT_EQ(Net, Currency(16.5));

    TSale Stored;
    Stored.Load(LastSale());
    EXPECT_THAT(Printed("Директна продажба - фактура 07", &Stored),
                AllOf(ContainsRegex("Липовец"), ContainsRegex("16.50"), ContainsRegex("плащане: 19.80")));
}

TEST_F(Wholesale, TheBuyersFileHasWhatHePays)
{
    const auto Sale = SaleOf(Aspirin, "5", Buyer);
    Sale->SetDiscount(10);
    const QString File = Folder.filePath("buyer.S$$");
    WriteBuyerDeliveryFile(*Sale, File);
    TADelivery Delivery(*DescribeDeliveryFile(File), 3);
    Delivery.Read();
    Currency Net;
    for (const TADeliveryItem& Lot : Delivery.Lines)
        Net += Lot.BUY_PRICE * Lot.FileQuantity;
    EXPECT_EQ(Net, Sale->GetTotalPriceNoVAT());
}

TEST_F(Wholesale, F8TakesOneLotAndTheLastLotTakesItsLine)
{
    Advanced().SetShowPaymentTypeDialogAtDirectSaleConfirm(true); // must matter only for retail sales
    ChooseBuyer();
    Answers.Do([&](TForm& Editor) {
        SellFivePacksOfTwoLots();
        Scan(SyrupCode);
        Scan("1");
        Told([] { Press(Qt::Key_F8); }, mrYes);
        EXPECT_THAT(Rows(Editor), ElementsAre("A1 3 10.8", "A2 2 9"));
        Press(Qt::Key_Down);
        Told([] { Press(Qt::Key_F8); }, mrYes);
        EXPECT_THAT(Rows(Editor), ElementsAre("A1 3 10.8"));
        Press(Qt::Key_F6);
        EXPECT_EQ(Find<QLineEdit>(Editor, "edQuantity")->text(), "3");
        Dismiss();
        Press(Qt::Key_Return, Qt::ControlModifier);
    });
    EnterDirectSales();
    EXPECT_THAT((QList{Left(FirstLot), Left(SecondLot), Left(SyrupLot)}), ElementsAre(0, 200, 5));
    EXPECT_EQ(There("SELECT SUM(QUANTITY) FROM N18_VOID_SALE_ITEM"), 1 + 40);
}

TEST_F(Wholesale, APriceIsThatOfTheMeasureBesideIt)
{
    TSale Sale;
    Sale.EditItem().SetArticle(Aspirin);
    Sale.EditItem().ChangeMeasure(FindAtomicMeasure(Sale.EditItem().Article.Measures())->ID);
    Sale.EditItem().SetQuantityVisual("5");
    Sale.EditItem().DistributeQuantity();
    Sale.AddEditItemToItems();
    const TDetailedSale Rows(Sale);
    for (const char* Price : {"UNIT_SALE_PRICE", "SALE_PRICE_WITH_POS_TO"})
        EXPECT_EQ(Rows.GetValue(0, Price).value<Currency>() * 5, Currency(1)) << Price;
}

TEST_F(Wholesale, WithoutABuyerTheSaleIsVoidedAndNoWindowOpens)
{
    Answers.CloseWith(mrCancel);
    Dismiss();
    EnterDirectSales();
    EXPECT_THAT(Answers.Seen().last(), Says("Продажбата е анулирана!"));
    EXPECT_EQ(There("SELECT COUNT(*) FROM N18_VOID_SALE"), 1);
}

TEST_F(Wholesale, AStoredSaleGivesALotBackAndKeepsItsExport)
{
    N18Mode = false;
    const int ID = SaleOf(Aspirin, "5", Buyer)->ID();
    Answers.Do([&](TForm&) {
        Told([] { Press(Qt::Key_F8); }, mrYes);
        Answers.Do([](TForm&) {
            Type("RO");
            Press(Qt::Key_Return, Qt::ControlModifier);
        });
        QWidget& Editor = *QApplication::activeModalWidget();
        Press(Qt::Key_S, Qt::ControlModifier | Qt::ShiftModifier);
        Return(Editor);
        Find<QCheckBox>(Editor, "cbPrintTicket")->setChecked(false);
        Dismiss();
        Press(Qt::Key_Return, Qt::ControlModifier);
    });
    SalesListHooks.EditWholesale(ID);
    EXPECT_THAT((QList{Left(FirstLot), Left(SecondLot)}), ElementsAre(60, 160));
    EXPECT_EQ(There(QString("SELECT COUNTRY_CODE FROM SESPA_SALE WHERE ID = %1").arg(ID)), "RO");
}

TEST_F(Wholesale, TheFinishingWindowShowsTheSumsOfTheInvoice)
{
    const int Untaxed = AddArticle("БЕЗ ДДС ЗА ПРОБА", {}, 1);
    Change("UPDATE ARTICLE SET VAT = 0 WHERE ID = :ID", {{"ID", Untaxed}});
    AddLot(Untaxed, "N1", 9, Currency(10));
    const auto Sale = SaleOf(Aspirin, "3", DefaultCustomerID);
    const auto Sums = [&] {
        TWholeSaleFinishDialog Finish(*Sale);
        QStringList Texts;
        for (const char* Label : {"lblNet", "lblDiscount", "lblTaxBase", "lblVAT", "lblTotal"})
            Texts << Shown(Finish, Label);
        return Texts;
    };
    const auto Money = [](double Amount) { return MoneyText(Currency(Amount)); };
    Sale->SetDiscount(10);
    EXPECT_THAT(Sums(), ElementsAre(Money(10), Money(1), Money(9), Money(1.8), Money(10.8)));
    Add(*Sale, Untaxed, "1"); // the other line keeps its VAT
    EXPECT_THAT(Sums(), ElementsAre(Money(20), "10%", Money(18), Money(1.8), Money(19.8)));

    TWholeSaleFinishDialog Finish(*Sale);
    Dismiss();
    Find<TAction>(Finish, "acInvoice")->Execute();
    EXPECT_THAT(Answers.Seen().last(), Says("Не са въведени данни за издаване на фактура"));
    EXPECT_EQ(Find<TAction>(Finish, "acInvoice")->text(), "Издаване");

    Answers.Do([&](TForm& Window) {
        Dismiss();
        Scan(AspirinCode);
        EXPECT_THAT(Answers.Seen().last(), Says("не е добавена"));
        EXPECT_TRUE(Window.isVisible());
        Window.CloseWith(mrOk);
    });
    Finish.ShowModal();
}

TEST_F(Wholesale, TheMailIsSaidToBeSentOnlyWhenItsProgramSaysSo)
{
    QDir Tool(TAppOptions::ProgramFolder() + "/LumethTools/apps/mailsend");
    Tool.removeRecursively();
    const QString Seen = Folder.filePath("seen");
    const auto Install = [&](const char* End) {
        Tool.mkpath(".");
        const QString Script =
            QString("#!/bin/sh\nprintf '%s\\n' \"$@\" | cat - \"$8\" > '%1'\n%2\n").arg(Seen, End);
        WriteFile(Tool.filePath("mailsend"), [&](QIODevice& File) { WriteAll(File, Script.toUtf8()); });
        QFile::setPermissions(Tool.filePath("mailsend"),
                              QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    };
    const auto Sale = SaleOf(Syrup, "2", Buyer);
    TWholeSaleFinishDialog Finish(*Sale);
    const auto Send = [&] {
        Dismiss();
        Find<TAction>(Finish, "acSend")->Execute();
        return Answers.Seen().last();
    };
    EXPECT_THAT(Send(), Says("не е инсталиран"));
    Install("exit 3");
    EXPECT_THAT(Send(), Says("Файлът не е изпратен"));
    {
        const TImpatientUser User;
        Install("exec sleep 600");
        EXPECT_THAT(Send(), Says("Не е известно"));
    }

    Install("exit 0");
    Sale->Customer.SetEmailAccount("a\"b; $(c)@x.example");
    EXPECT_THAT(Send(), Says("изпратен успешно"));
    const QStringList Got = QString::fromUtf8(ReadFile(Seen)).split('\n');
    const QString Title = QString("Стокова разписка %1 / ").arg(Sale->DocumentNo()) +
                          QDate::currentDate().toString(Qt::ISODate);
    EXPECT_THAT(Got.mid(0, 9),
                ElementsAre("-subject", Title, "-bodytext",
                            Says("<br>ДДС: " + MoneyText(Currency(2.5)) + "<br>"), "-to",
                            "a\"b; $(c)@x.example", "-attachments",
                            Says(QString("/%1.S$$").arg(Sale->DocumentNo())), Says("\tS1\tC-7\t")));

    Sale->Customer.SetEmailAccount({});
    EXPECT_THAT(Send(), Says("Няма данни за e-mail"));
    Tool.removeRecursively();
}
