#include "Tests/Src/sale/counter/Counter.h"

#include "Library/messages/BusyForm.h"
#include "Platform/files/Files.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"
#include "Src/sale/editor/VeteranChecks.h"
#include "Src/sale/list/SaleLaunchers.h"
#include "Src/sale/text-mode/DOSSaleEditDlgForm.h"

#include <QAbstractEventDispatcher>
#include <QElapsedTimer>
#include <QFile>

using SaleClosing = TCounterTest;

TEST_F(SaleClosing, ScanQuantityF3AndTheNextSale)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    TSalesForm List;
    List.show();
    for (const int Packs : {4, 1}) {
        Return(List);
        Answers.Do([&](TForm& Editor) {
            Scan(AspirinCode);
            Type(QString::number(Packs));
            Press(Qt::Key_F3);
            EXPECT_FALSE(Editor.isVisible());
        });
        QTest::keyClick(List.focusWidget(), Qt::Key_F5);
    }

    EXPECT_EQ(Left(FirstLot), 0);
    EXPECT_EQ(Left(SecondLot), 160);
    ASSERT_EQ(Desk.Receipts().size(), 2);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(17));
    EXPECT_NE(Desk.Receipts()[0].UNP, Desk.Receipts()[1].UNP);
    TDataSet& Rows = *Find<TGrid>(List, "dgrSales")->DataSet();
    EXPECT_EQ(Rows["SALE_ID"].AsInteger(), LastSale());
    EXPECT_EQ(Rows["SALE_TOTAL_DISCOUNTED"].AsCurrency(), Currency(5));
    EXPECT_TRUE(Rows["IS_TICKET_PRINTED"].AsBoolean());
}

TEST_F(SaleClosing, WhatIsScannedWhileTheWindowOpensOrWaitsIsNotLost)
{
    TSalesForm List;
    List.show();
    Return(List);
    Answers.Do([&](TForm& Window) {
        const TSale& Sale = static_cast<TSaleEditDlgForm&>(Window).Sale();
        Rest();
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(4));
        {
            TBusyForm Busy("Моля, изчакайте");
            Busy.Show();
            ScanAt(Busy, SyrupCode);
        }
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(4)) << "not in the middle of other work";
        Rest();
        Press(Qt::Key_F3);
    });
    QTimer::singleShot(0, &List, [&] {
        QTest::keyClick(List.windowHandle(), Qt::Key_Escape);
        ScanAt(List, AspirinCode);
    });
    List.acAdd->Execute();
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(11.5));
    EXPECT_TRUE(List.isVisible()) << "Esc came too late for it";
}

// Over a remote desktop a code takes longer than the program waits for another one.
TEST_F(SaleClosing, ASlowCodeIsNotCutInTwoByAMessageThatFollowsTheWait)
{
    TKeysAhead Keys;
    Sell([&](TSaleEditDlgForm& Editor) {
        const auto TypeNext = [Code = SyrupCode + '\r', SinceKey = QElapsedTimer()]() mutable {
            if (Code.isEmpty() || (SinceKey.isValid() && SinceKey.elapsed() < 15))
                return;
            SinceKey.start();
            const char Key = Code[0].toLatin1();
            Code.remove(0, 1);
            QTest::keyClick(QApplication::activeModalWidget()->windowHandle(), Key);
        };
        {
            TBusyForm Busy("Проверка на картата...");
            Busy.Show();
            QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::awake, &Editor,
                             TypeNext);
        }
        Answers.Do([](TForm&) { Rest(); });
        ShowWarning("Сървърът не отговаря.");
        Return(Editor);
        Rest();
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5));
    });
}

TEST_F(SaleClosing, WhatIsScannedSinceF3IsNamedAndJoinsNoSaleThatStaysOpen)
{
    TKeysAhead Keys;
    TImpatientCashier Cashier;
    Desk.Device->IsPaperOut = true;
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) {
        Rest();
        Scan(SyrupCode);
        Cashier.Types = [](QWidget& Busy) { ScanAt(Busy, AspirinCode); };
        Answers.Do([](TForm& Message) {
            ScanAt(Message, SyrupCode);
            Message.CloseWith(mrOk);
        });
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("хартия"));
        EXPECT_THAT(Answers.Seen().last(), Says("АСПИРИН ЗА ПРОБА\nСИРОП ЗА ПРОБА"));
        Rest();
        Desk.Device->IsPaperOut = false;
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(7.5));
}

TEST_F(SaleClosing, F5OrAScanDuringTheReceiptBeginsTheNextSale)
{
    TImpatientCashier Cashier;
    const auto SellSyrupAnd = [&](const std::function<void(QWidget&)>& Ahead) {
        Answers.Do([&, Ahead](TForm&) {
            Rest();
            Scan(SyrupCode);
            Cashier.Types = Ahead;
            Press(Qt::Key_F3);
            EXPECT_FALSE(Cashier.Types);
        });
    };
    SellSyrupAnd([](QWidget& Busy) { QTest::keyClick(Busy.windowHandle(), Qt::Key_F5); });
    SellSyrupAnd([](QWidget& Busy) { ScanAt(Busy, AspirinCode); });
    SellSyrupAnd([](QWidget& Busy) { ScanAt(Busy, "1"); }); // a single digit does nothing
    EnterDirectSales();

    ASSERT_EQ(Desk.Receipts().size(), 3);
    EXPECT_EQ(Desk.Receipts()[1].Total, Currency(7.5));
    EXPECT_EQ(Desk.Receipts()[2].Total, Currency(11.5));
}

TEST_F(SaleClosing, AScanInTheListBeginsASale)
{
    TSalesForm List;
    List.show();
    const auto SellScannedAt = [&](const char* Control) {
        Return(List);
        Find<QWidget>(List, Control)->setFocus();
        Answers.Do([&](TForm&) {
            Rest();
            Press(Qt::Key_F3);
        });
        ScanAt(List, SyrupCode);
    };
    SellScannedAt("dgrSales");
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(7.5));
    SellScannedAt("cbxSaleType");
    EXPECT_EQ(Desk.Receipts().size(), 2);
}

// One Enter too many behind F3 opens the last sale, and F3 closes that, too.
TEST_F(SaleClosing, APackThatIsScannedOverAClosedSaleIsTold)
{
    ASSERT_TRUE(Sell([](TSaleEditDlgForm&) {
        Scan(SyrupCode);
        Press(Qt::Key_F3);
    }));
    Sell(
        [&](TSaleEditDlgForm& Editor) {
            EXPECT_THAT(Told([&] { ScanAt(Editor, AspirinCode); }), Says(AspirinCode));
            Press(Qt::Key_F3);
        },
        LastSale());

    TDOSSaleEditDlgForm InTextMode;
    InTextMode.LoadSale(LastSale(), false);
    Answers.Do([&](TForm& Editor) {
        EXPECT_THAT(Told([&] { ScanAt(Editor, AspirinCode); }), Says(AspirinCode));
        Answers.Do([](TForm&) { Press(Qt::Key_Escape); }); // no printout
        Press(Qt::Key_Escape);
    });
    InTextMode.Execute();
}

TEST_F(SaleClosing, F10ShowsTheChangeWithTheLineThatIsBeingEntered)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Sell([&](TSaleEditDlgForm&) {
        Scan(SyrupCode);
        Answers.Do([&](TForm& Change) {
            Scan("20");
            EXPECT_EQ(Find<QLabel>(Change, "lblResto")->text(), MoneyText(Currency(12.5)));
            Type("250000");
            EXPECT_EQ(Find<QLabel>(Change, "lblResto")->text(), "");
            EXPECT_THAT(Find<QLabel>(Change, "lblAdvice")->text(), Says("не е сума"));
            Press(Qt::Key_F10);
            EXPECT_FALSE(Change.isVisible());
        });
        Press(Qt::Key_F10);
    });
}

TEST_F(SaleClosing, WhatIsScannedWhileTheChangeIsShownJoinsTheSale)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Answers.Do([](TForm& Change) {
            Type("20");
            Rest();
            ScanAt(Change, AspirinCode);
            EXPECT_FALSE(Change.isVisible());
        });
        Press(Qt::Key_F10);
        Return(Editor);
        Rest();
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(11.5));
}

TEST_F(SaleClosing, F3GoesFromTheChangeStraightToTheReceipt)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) {
        Scan(SyrupCode);
        Answers.Do([](TForm&) {
            Scan("20");
            Press(Qt::Key_F3);
        });
        Press(Qt::Key_F10);
    }));
    EXPECT_EQ(Desk.Receipts().size(), 1);
}

TEST_F(SaleClosing, WindowListAndReceiptAgreeToTheCent)
{
    const int Reduced = AddArticle("ПЕЛЕНИ ЗА ПРОБА", {}, 3);
    Change("UPDATE ARTICLE SET VAT = 9, DEFAULT_DISCOUNT = 7.5 WHERE ID = :ID", {{"ID", Reduced}});
    AddLot(Reduced, "P1", 300, Currency(9.97));
    LeaveInLots(30, "ID = :ID", {{"ID", FirstLot}});
    const struct {
        int Method;
        const char* Discount;
        QList<TImportedLine> Lines;
        double Total;
    } Cases[] = {
        {1, "0", {{Aspirin, 37}, {Reduced, 1}}, 10.82},  // 6.00 + 1.75, and a third of 9.22
        {1, "10", {{Reduced, 4}, {Syrup, 1}}, 17.81},    // (12.29 + 7.50) * 0.9
        {0, "10", {{Reduced, 4}, {Syrup, 1}}, 18.05},    // (12.36 + 7.50) / 1.1
        {0, "3,33", {{Aspirin, 7}, {Reduced, 2}}, 7.67}, // (1.75 + 6.18) / 1.0333
    };
    for (const auto& Case : Cases) {
        SCOPED_TRACE(Case.Total);
        General.SetSALE_DISCOUNT_METHOD(Case.Method);
        ASSERT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
            Editor.ImportLines(Case.Lines);
            Find<QLineEdit>(Editor, "edTotalDiscount")->setFocus(Qt::TabFocusReason);
            Scan(Case.Discount);
            EXPECT_THAT(Find<QLabel>(Editor, "lblRedText")->text(), Says(MoneyText(Currency(Case.Total))));
            Press(Qt::Key_F3);
        }));
        EXPECT_EQ(Desk.Receipts().back().Total, Currency(Case.Total));
        EXPECT_EQ(There(QString("SELECT TOTAL FROM SP_SALE_TOTAL(%1)").arg(LastSale())).value<Currency>(),
                  Currency(Case.Total));
    }
}

TEST_F(SaleClosing, AMixedPaymentIsAskedForAndPrinted)
{
    ASSERT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Find<QWidget>(Editor, "cbxPaymentType")->setFocus();
        Press(Qt::Key_End);
        Answers.Do([](TForm&) { Press(Qt::Key_Escape); });
        Press(Qt::Key_F3);
        ASSERT_EQ(Desk.Receipts().size(), 0) << "a split that was given up sells nothing";
        Return(Editor);
        Answers.Do([](TForm& Split) {
            Find<QWidget>(Split, "edCash")->setFocus(Qt::TabFocusReason);
            Find<QLineEdit>(Split, "edCash")->selectAll();
            Type("5");
            Press(Qt::Key_Return, Qt::ControlModifier);
        });
        Press(Qt::Key_F3);
    }));
    EXPECT_THAT(Desk.Receipts().back().Paid.values(),
                testing::UnorderedElementsAre(Currency(5), Currency(2.5)));
}

TEST_F(SaleClosing, ThePaymentWindowChangesTheSaleOnlyWhenItIsConfirmed)
{
    Advanced().SetShowPaymentTypeDialogAtDirectSaleConfirm(true);
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        const auto ChooseCard = [&](Qt::Key Last, Qt::KeyboardModifiers Held) {
            Answers.Do([=](TForm& Payment) {
                Press(Qt::Key_Down);
                EXPECT_EQ(Find<QLabel>(Payment, "lblTotalCashPrice")->text(), MoneyText(0));
                Press(Last, Held);
            });
            Press(Qt::Key_F3);
        };
        Scan(SyrupCode);
        ChooseCard(Qt::Key_Escape, {});
        EXPECT_EQ(Editor.Sale().PaymentType(), ptCash);
        EXPECT_EQ(NewSales(), 0);
        Return(Editor);
        ChooseCard(Qt::Key_Return, Qt::ControlModifier);
    }));
    EXPECT_EQ(There(QString("SELECT PAYMENT_TYPE_ID FROM SALE WHERE ID = %1").arg(LastSale())), int(ptCard));
}

TEST_F(SaleClosing, GoodsSoldElsewhereMeanwhileAreToldAndNothingIsStoredByHalf)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        Scan(SyrupCode);
        LeaveInLots(0, "ID = :ID", {{"ID", SyrupLot}});
        Answers.CloseWith(mrOk);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("на друго гише"));
        EXPECT_THAT(Answers.Seen().last(), Says("вместо 11,50"));
        ASSERT_TRUE(Editor.isVisible());
        EXPECT_EQ(NewSales(), 0);
        EXPECT_THAT(Find<QLabel>(Editor, "lblRedText")->text(), Says(MoneyText(4)));
        Press(Qt::Key_F3);
    });
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(4));
}

TEST_F(SaleClosing, AnInvoiceThatIsRefusedIsRefusedBeforeTheReceipt)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Find<QCheckBox>(Editor, "cbInvoice")->setChecked(true);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("Въведете ЕИК"));
        EXPECT_TRUE(Desk.Receipts().empty());
        Find<QCheckBox>(Editor, "cbInvoice")->setFocus();
        Press(Qt::Key_Space);
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(NewSales(), 1);
}

TEST_F(SaleClosing, WhoHasNoNumberForHisInvoiceIsAskedForItAndCanDoWithoutOne)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Editor.Document().Customer.SetName("Анна Илиева");
        Editor.Document().Customer.SetAddress("София");
        auto* Wanted = Find<QCheckBox>(Editor, "cbInvoice");
        Wanted->setChecked(true);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("Въведете ЕИК"));
        EXPECT_EQ(QApplication::focusWidget()->objectName(), "edBulstat") << "her name isn't typed over";
        Wanted->setFocus();
        Press(Qt::Key_Space);
        Press(Qt::Key_F3); // doesn't ask for a firm
    }));
    EXPECT_EQ(NewSales(), 1);
}

TEST_F(SaleClosing, AFirmIsOneCustomerHoweverOftenItsInvoiceIsTyped)
{
    InstallReports();
    const TReportController Reports(nullptr);
    const auto Invoice = [&](
                             const QString& Name, const QString& Address,
                             const std::function<void()>& Answer = [] {}) {
        Sell([&](TSaleEditDlgForm& Editor) {
            Scan(SyrupCode);
            Find<QCheckBox>(Editor, "cbInvoice")->setChecked(true);
            TCustomer& Customer = Editor.Document().Customer;
            Customer.SetCompanyName(Name);
            Customer.SetCompanyAddress(Address);
            Customer.SetBulstat("831641791");
            Answer();
            Answers.DoOtherwise([](TForm& Paper) { Paper.CloseWith(mrOk); });
            Press(Qt::Key_F3);
        });
        Answers.DoOtherwise({});
        return There("SELECT C.NAME FROM SALE S JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID ORDER BY S.ID DESC")
            .toString();
    };
    EXPECT_EQ(Invoice("Здраве ООД", "София"), "Здраве ООД");
    const int Customers = RowsOf("CUSTOMER");
    EXPECT_EQ(Invoice("ЗДРАВЕ  ООД", ""), "Здраве ООД");
    EXPECT_EQ(Invoice("Здраве ЕООД", "Варна", [&] { Answers.Click("Yes", "Здраве ООД, София"); }),
              "Здраве ООД");
    EXPECT_EQ(RowsOf("CUSTOMER"), Customers);
    EXPECT_EQ(Invoice("Здраве ЕООД", "Варна", [&] { Answers.Click("No", "Здраве ООД, София"); }),
              "Здраве ЕООД");
}

// A person without an ЕИК gets one of nines.
TEST_F(SaleClosing, TheInvoiceOfAPrivatePersonIsHisWithAllThatWasTyped)
{
    InstallReports();
    const TReportController Reports(nullptr);
    const auto Invoice = [&](const QString& Name, const QString& Address, const QString& MOL) {
        Sell([&](TSaleEditDlgForm& Editor) {
            Scan(SyrupCode);
            Find<QCheckBox>(Editor, "cbInvoice")->setChecked(true);
            TCustomer& Customer = Editor.Document().Customer;
            Customer.SetCompanyName(Name);
            Customer.SetCompanyAddress(Address);
            Customer.SetBulstat("999999999");
            Customer.SetMOL(MOL);
            Answers.DoOtherwise([](TForm& Paper) { Paper.CloseWith(mrOk); });
            Press(Qt::Key_F3);
        });
        Answers.DoOtherwise({});
        return There(R"(SELECT I.COMPANY_NAME || ', ' || I.MOL
                        FROM SALE S
                        JOIN INVOICE I ON I.ID = S.CUSTOMER_ID
                        ORDER BY S.ID DESC)")
            .toString();
    };
    EXPECT_EQ(Invoice("Иван Петров", "София", "Иван Петров"), "Иван Петров, Иван Петров");
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Find<QCheckBox>(Editor, "cbInvoice")->setChecked(true);
        Editor.Document().Customer.SetBulstat("999999999");
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("Въведете и името")) << "he isn't the only one";
    });
    EXPECT_EQ(Invoice("Мария Колева", "Варна", "Мария Колева"), "Мария Колева, Мария Колева");
    EXPECT_EQ(Invoice("Петър Илиев", "Русе", "Петър Илиев"), "Петър Илиев, Петър Илиев");
    const int Customers = RowsOf("CUSTOMER");
    EXPECT_EQ(Invoice("Мария Колева", "Варна", "Ана Колева"), "Мария Колева, Ана Колева");
    EXPECT_EQ(RowsOf("CUSTOMER"), Customers);
}

TEST_F(SaleClosing, BehindTheReceiptAKnownFirmIsChosenForTheInvoice)
{
    InstallReports();
    const TReportController Reports(nullptr);
    TCustomer Firm;
    Firm.SetName("Здраве ООД");
    Firm.SetCompanyName("Здраве ООД");
    Firm.SetCompanyAddress("София");
    Firm.SetBulstat("831641791");
    Firm.SetDiscount(50);
    Firm.Save();
    Sell([](TSaleEditDlgForm&) {
        Scan(SyrupCode);
        Press(Qt::Key_F3);
    });
    Sell(
        [&](TSaleEditDlgForm& Editor) {
            Press(Qt::Key_F2);
            Find<QWidget>(Editor, "edCustomerName")->setFocus(Qt::TabFocusReason);
            Type("Здраве ООД");
            Press(Qt::Key_Tab);
            EXPECT_FALSE(Find<QWidget>(Editor, "edCustomerDiscount")->isEnabled());
            EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5)) << "it is paid";
            Find<QCheckBox>(Editor, "cbInvoice")->setChecked(true);
            Answers.DoOtherwise([](TForm& Paper) { Paper.CloseWith(mrOk); });
            Press(Qt::Key_Return, Qt::ControlModifier);
        },
        LastSale());
    Answers.DoOtherwise({});
    EXPECT_EQ(There("SELECT CUSTOMER_ID FROM SALE WHERE INVOICE_NO > 0 ORDER BY ID DESC"), Firm.ID());
    EXPECT_EQ(Desk.Receipts().size(), 1);
}

TEST_F(SaleClosing, ASaleByBankIsLeftWithoutTheInvoiceThatNobodyCanBeNamedIn)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Editor.Document().SetPaymentType(ptBank);
        Answers.Click("Yes");
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("задължително отпечатването на фактура"));
        EXPECT_THAT(Answers.Seen().last(), Says("Въведете ЕИК"));
        ASSERT_TRUE(Editor.isVisible());
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrNo), Says("задължително отпечатването на фактура"));
    }));
}

TEST_F(SaleClosing, GoodsThatCameInWithoutAPriceAreSoldOnlyAfterAYes)
{
    AddLot(AddArticle("ДАР ЗА ПРОБА", "3800000000035", 1), "G1", 5, 0);
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) {
        Scan("3800000000035");
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrNo), Says("ДАР ЗА ПРОБА"));
        EXPECT_EQ(NewSales(), 0);
        Scan("3800000000035"); // two of them cost 0.02
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrYes), Says("ДАР ЗА ПРОБА"));
    }));
}

namespace {

class TScriptedAddOn : public TSaleAddOn {
public:
    TScriptedAddOn(QStringList& Calls, QString& Refuses) : FCalls(Calls), FRefuses(Refuses) {}

    bool Check() override { return Step("check"); }
    bool BeforeSave() override { return Step("before"); }
    void Store() override { Step("store"); }
    bool AfterSave() override { return Step("after"); }
    bool AfterReceipt() override { return Step("report"); }
    void Discarded() override { Step("discarded"); }

private:
    bool Step(const QString& Name) { return (FCalls << Name).last() != FRefuses; }

    QStringList& FCalls;
    QString& FRefuses;
};

} // namespace

TEST_F(SaleClosing, AddOnsStopItAtTheirStepAndWhatIsDoneIsNotRepeated)
{
    QStringList Calls;
    QString Refuses;
    const QScopedValueRollback Joined(
        SaleAddOns, {[&](TSaleHost&) { return std::make_unique<TScriptedAddOn>(Calls, Refuses); }});
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) {
        const auto Try = [&](const char* Refusal, Qt::Key Key) {
            Refuses = Refusal;
            Calls.clear();
            Press(Key);
            return Calls.join(' ');
        };
        Scan(SyrupCode);
        EXPECT_EQ(Try("check", Qt::Key_F3), "check");
        EXPECT_EQ(Try("after", Qt::Key_F3), "check before store after");
        EXPECT_TRUE(Desk.Receipts().empty());
        EXPECT_THAT(
            Told([&] { EXPECT_EQ(Try("report", Qt::Key_Escape), "check before store after report"); }),
            Says("ще бъдат запазени автоматично"));
        EXPECT_EQ(Try("", Qt::Key_F3), "report");
    }));
    EXPECT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Left(SyrupLot), 4);
}

namespace {

enum class ECut { BeforeReceipt, ReceiptOpen, ReceiptPaid, ReceiptClosed };
enum class EThen { ConfirmsAgain, GivesUp, PowerGoes };

class SaleCuts : public TCounterTest, public testing::WithParamInterface<std::tuple<ECut, EThen>> {};

} // namespace

// The connection to the cash register is cut at each step. The cashier then goes on in each possible way.
TEST_P(SaleCuts, LeaveOneSaleWithItsReceiptOrNeither)
{
    const auto [Cut, Then] = GetParam();
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    struct TCutAfterSave : TSaleAddOn {
        std::function<void()> Cut;
        bool AfterSave() override { return Cut(), true; }
    };
    const QScopedValueRollback Joined(SaleAddOns, {[&, Cut = Cut](TSaleHost&) {
                                          auto AddOn = std::make_unique<TCutAfterSave>();
                                          AddOn->Cut = [&, Cut] {
                                              if (Cut == ECut::BeforeReceipt)
                                                  return Desk.PullOut();
                                              Desk.PullOutWhen([Cut](const TTill& Till) {
                                                  return Cut == ECut::ReceiptOpen
                                                             ? Till.IsFiscal() && Till.Items() > 0
                                                         : Cut == ECut::ReceiptPaid
                                                             ? Till.IsFiscal() && Till.Paid() > 0
                                                             : !Till.Receipts().empty();
                                              });
                                          };
                                          return AddOn;
                                      }});
    // The cashier reads every message, doesn't save, and answers truthfully whether there is a receipt.
    const auto Answer = [&](TForm& Message) {
        QString Text;
        for (const QLabel* Label : Message.findChildren<QLabel*>())
            Text += Label->text();
        EXPECT_FALSE(Text.contains("друго работно място")) << "there is none";
        if (Text.contains("Излезе ли"))
            Message.CloseWith(Desk.Receipts().empty() ? mrNo : mrYes);
        else
            Message.CloseWith(Text.contains("запазите") ? mrNo : mrOk);
        return true;
    };
    Sell([&, Then = Then](TSaleEditDlgForm& Editor) {
        TForm::BeforeModal = Answer;
        Scan(SyrupCode);
        Press(Qt::Key_F3);
        Desk.PlugIn();
        for (const Qt::Key Key : {Then == EThen::GivesUp ? Qt::Key_Escape : Qt::Key_F3, Qt::Key_F3})
            if (Editor.isVisible() && Then != EThen::PowerGoes) {
                Return(Editor);
                Press(Key);
            }
        EXPECT_TRUE(!Editor.isVisible() || Then == EThen::PowerGoes);
    });
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    if (Then == EThen::PowerGoes)
        TSale::PrintTicket(LastSale()); // F3 in the list of sales

    const int Sales = NewSales();
    EXPECT_EQ(Sales, Then == EThen::GivesUp && Cut < ECut::ReceiptPaid ? 0 : 1)
        << "what is paid can't be given up";
    EXPECT_EQ(Desk.Receipts().size(), Sales);
    EXPECT_EQ(Left(SyrupLot), 5 - Sales);
    EXPECT_EQ(There("SELECT COUNT(*) FROM N18_VOID_SALE"), 1 - Sales);
    EXPECT_EQ(
        There(
            QString("SELECT COUNT(*) FROM SALE WHERE IS_TICKET_PRINTED = 'T' AND ID > %1").arg(LastOldSale)),
        Sales);
}

INSTANTIATE_TEST_SUITE_P(Everywhere, SaleCuts,
                         testing::Combine(testing::Values(ECut::BeforeReceipt, ECut::ReceiptOpen,
                                                          ECut::ReceiptPaid, ECut::ReceiptClosed),
                                          testing::Values(EThen::ConfirmsAgain, EThen::GivesUp,
                                                          EThen::PowerGoes)));

TEST_F(SaleClosing, AnInterruptedSaleIsResumedOnceAndADamagedOneIsTold)
{
    N18Mode = false;
    const QString File = RecoveryFile(RetailRecoveryFileName);
    QByteArray Left;
    const auto Crashed = [&](const QByteArray& Content) {
        WriteFile(File, [&](QIODevice& To) { To.write(Content); });
    };
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Type(AspirinCode);
        Press(Qt::Key_Tab); // the focus stays in the entry row
        TAutoRecover::SaveNow(Editor.Document());
        Left = ReadFile(File);
    });

    Crashed(Left.left(90));
    Answers.Click("Yes");
    EXPECT_REFUSAL(OfferInterruptedSale(), "Файлът с прекъснатата продажба е повреден");
    EXPECT_FALSE(QFile::exists(File));

    Crashed(Left);
    Answers.Click("Yes");
    Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); });
    EXPECT_TRUE(OfferInterruptedSale());
    EXPECT_EQ(There(QString("SELECT TOTAL FROM SP_SALE_TOTAL(%1)").arg(LastSale())).value<Currency>(),
              Currency(11.5));

    Crashed(Left); // as if it had ended right after the commit
    EXPECT_FALSE(OfferInterruptedSale());
    EXPECT_EQ(NewSales(), 1);
}

TEST_F(SaleClosing, AStoredSaleIsChangedOnlyWhileNothingDependsOnIt)
{
    N18Mode = false;
    Sell([&](TSaleEditDlgForm&) {
        Scan(SyrupCode);
        Press(Qt::Key_Return, Qt::ControlModifier);
    });
    const int ID = LastSale();
    const auto IsEditable = [&] {
        bool Is = false;
        Sell(
            [&](TSaleEditDlgForm& Editor) {
                Is = Find<QWidget>(Editor, "edArticle")->isEnabled();
                Press(Qt::Key_Escape);
                EXPECT_FALSE(Editor.isVisible()) << "an unchanged sale asks nothing";
            },
            ID);
        return Is;
    };
    for (const QString Obstacle : {"IS_TICKET_PRINTED = 'T'", "INVOICE_NO = 77", "PAYMENT_TYPE_ID = 2"}) {
        Change("UPDATE SALE SET " + Obstacle + " WHERE ID = :ID", {{"ID", ID}});
        EXPECT_FALSE(IsEditable()) << qPrintable(Obstacle);
        Change(
            "UPDATE SALE SET IS_TICKET_PRINTED = 'F', INVOICE_NO = NULL, PAYMENT_TYPE_ID = 1 WHERE ID = :ID",
            {{"ID", ID}});
    }
    LogIn("Стефан Колев");
    EXPECT_FALSE(IsEditable());
    LogIn("Мария Петрова");
    EXPECT_TRUE(IsEditable());

    Sell(
        [&](TSaleEditDlgForm&) {
            Told([] { Press(Qt::Key_F8); }, mrYes);
            Told([] { Press(Qt::Key_Escape); }, mrYes);
        },
        ID);
    EXPECT_EQ(LastSale(), LastOldSale) << "without lines it is gone";
    EXPECT_EQ(this->Left(SyrupLot), 5);
}

TEST_F(SaleClosing, AVeteransPrescriptionIsQuestionedUntilTheUserStays)
{
    TSale Sale;
    Sale.SetIsVeteranSale(true);
    Sale.Customer.SetVeteranBookletNo("12");
    Sale.Customer.SetVeteranBookletDate(QDate(2020, 1, 1));
    Sale.SetPrescriptionDate(QDate::currentDate().addDays(-14));
    EXPECT_TRUE(CheckVeteranSale(Sale));

    Sale.SetPrescriptionDate(QDate::currentDate().addDays(-30));
    Sale.EditItem().SetArticle(Syrup);
    Sale.EditItem().SetQuantityVisual("1");
    Sale.AddEditItemToItems();
    for (const char* Answer : {"No", "No", "Yes"})
        Answers.Click(Answer);
    EXPECT_FALSE(CheckVeteranSale(Sale));
    EXPECT_THAT(Answers.Seen(), testing::ElementsAre(Says("повече от 30 дни"), Says("Изминали са 31 дни"),
                                                     Says("СИРОП ЗА ПРОБА")));
}
