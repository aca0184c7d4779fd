#include "Bench/under-fire/Fuse.h"
#include "Bench/under-fire/Goods.h"
#include "Bench/under-fire/Register.h"
#include "Bench/under-fire/Workstation.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/closing/KeysAhead.h"
#include "Src/sale/editor/SaleEditDlgForm.h"
#include "Src/sale/list/SaleLaunchers.h"
#include "Src/sale/list/SalesForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/AppOptions.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/Keys.h"

#include <QTest>

namespace {

enum EStage { Scanning, Saving, Printing, StageCount };

void TakeKeyboard(QWidget& Window)
{
    Window.activateWindow();
    Check(QTest::qWaitFor([&] { return QGuiApplication::focusWindow() == Window.windowHandle(); }, 30000),
          "The window doesn't get the keyboard");
}

void TypeIn(QWidget& Window, const QString& Text)
{
    TypeText(Window.focusWidget(), Text);
    QTest::keyClick(Window.focusWidget(), Qt::Key_Return);
}

// Serves one customer after the other in the real window, by its keys. After a crash he does what the program
// offers, looks at the paper when he is asked to, and sees to the customer who was left standing.
class TCashier {
public:
    explicit TCashier(const TOrders& Orders) : FOrders(Orders), FFuse(StageCount, Orders.IsDoomed)
    {
        SaleAddOns = {[this](TSaleHost&) { return std::make_unique<TWitness>(*this); }};
        AnswerWindows([this](TForm& Window, const QString& Text) { return Answer(Window, Text); });
    }

    void Work()
    {
        FinishLastCustomer();
        UntilClosingTime(FOrders, [this](int Customer) {
            FCustomer = Customer;
            FIsServed = false;
            OpenDirectSaleEditor();
            Check(FIsServed, "The sale can't be made");
        });
    }

private:
    // Joins the sale as any add-on does, to see how far it has come.
    struct TWitness : TSaleAddOn {
        explicit TWitness(TCashier& Cashier) : Cashier(Cashier) {}

        bool BeforeSave() override
        {
            Tell("saves", Cashier.FCustomer);
            Cashier.FFuse.Enter(Saving);
            Cashier.FSaveClock.start();
            return true;
        }
        void Store() override
        {
            AfterCommit([this] {
                Cashier.TellSaveTime();
                Tell("stored", Cashier.FCustomer);
                Cashier.FFuse.Enter(Printing);
            });
        }
        bool AfterReceipt() override
        {
            Cashier.FFuse.Leave();
            Cashier.FIsServed = true;
            return true;
        }

        TCashier& Cashier;
    };

    void TellSaveTime(int EndedMsAgo = 0)
    {
        Tell("took", FSaveClock.nsecsElapsed() / 1e6 - EndedMsAgo);
        FSaveClock.start();
    }

    bool Answer(TForm& Window, const QString& Text)
    {
        if (auto* Editor = qobject_cast<TSaleEditDlgForm*>(&Window)) {
            FIsServed ? Editor->CloseWith(mrCancel) : Serve(*Editor);
        } else if (Text.contains("продадена на друго гише")) {
            // Of the try that came too late. It was over before the pause that precedes every message.
            TellSaveTime(ScannerPauseMs);
            Tell("notes", "a lot ran short while its sale was entered");
            Window.CloseWith(mrOk);
        } else if (Text.contains("се промени: вместо") ||
                   Text.contains("Количествата в продажбата се промениха")) {
            Tell("notes", "a sale changed while it was saved, and was confirmed once more");
            Window.CloseWith(mrOk);
        } else if (Text.contains("незавършена продажба")) {
            Tell("notes", "a sale was resumed from its file");
            Window.CloseWith(mrYes);
        } else if (Text.contains("Излезе ли този бон")) {
            Tell("notes", "the cashier was asked about a receipt");
            Window.CloseWith(IsOnPaper(Text.section("№ ", 1).section(' ', 0, 0).toInt()) ? mrYes : mrNo);
        } else if (Text.contains("беше останал отворен бон")) {
            Tell("notes", "a receipt was found open and paid, and was closed");
            Window.CloseWith(mrOk);
        } else if (Text.contains("Продажбата е анулирана!")) {
            Tell("notes", "a sale without a receipt was voided");
            Window.CloseWith(mrOk);
        } else if (Text.contains("Вместо да я анулирате")) {
            Tell("notes", "voiding was refused, since the receipt had come out");
            Window.CloseWith(mrOk);
        } else if (Text.contains("да отпечатате фискален бон към продажбата")) {
            Window.CloseWith(mrYes);
        } else {
            return false;
        }
        return true;
    }

    // A resumed sale has some of the basket already.
    void Serve(TSaleEditDlgForm& Editor)
    {
        TakeKeyboard(Editor);
        if (FCustomer != FOrders.Last)
            FFuse.Enter(Scanning);
        const TBasket Basket = BasketOf(FCustomer);
        for (const auto& [Goods, Packs] : Basket.asKeyValueRange()) {
            if (Editor.Sale().FindItemByArticleID(ArticleOf(Goods)))
                continue;
            TypeIn(Editor, BarcodeOf(Goods));
            TypeIn(Editor, QString::number(Packs));
            if (AtRandom(0, 1))
                Editor.SaveAutoRecover(); // as its timer does
        }
        if (const QString Name = NameOf(FCustomer); !Name.isEmpty()) {
            Editor.FocusField("Name");
            EnterText(Find<QWidget>(Editor, "edCustomerName"), Name);
            QTest::keyClick(Editor.focusWidget(), Qt::Key_Return);
        }
        // After a message he tries once more, as anybody would. A lot can run short, and then the sum can
        // change.
        for (int Try = 0; Try < 5 && Editor.isVisible(); ++Try) {
            TakeKeyboard(Editor);
            QTest::keyClick(Editor.focusWidget(), Qt::Key_F3);
        }
        if (!FIsServed)
            std::_Exit(1); // and then he switches the computer off and on
    }

    bool IsOnPaper(int SaleNo) const
    {
        const int Customer = GetQueryValue(R"(SELECT I.GIVEN_QUANTITY
                                              FROM SALE S
                                              JOIN SALE_ITEM I ON I.SALE_ID = S.ID
                                              WHERE S.SALE_TYPE_ID = 1 AND S.DOCUMENT_NO = :NO AND I.ARTICLE_ID = :TOKEN)",
                                           {{"NO", SaleNo}, {"TOKEN", ArticleOf(Token)}})
                                 .toInt();
        return std::ranges::count(ReadJournal(FOrders.Folder), Customer, &TJournalEntry::Customer) > 0;
    }

    int SaleWithoutReceipt() const
    {
        return GetQueryValue(R"(SELECT S.ID
                                FROM SALE_ITEM I
                                JOIN SALE S ON S.ID = I.SALE_ID
                                WHERE I.ARTICLE_ID = :TOKEN AND I.GIVEN_QUANTITY = :CUSTOMER
                                  AND S.IS_TICKET_PRINTED IS DISTINCT FROM 'T')",
                             {{"TOKEN", ArticleOf(Token)}, {"CUSTOMER", FCustomer}})
            .toInt();
    }

    void FinishLastCustomer()
    {
        FCustomer = FOrders.Last;
        ChangeDatabase({lkSales},
                       [] {}); // no computer starts so fast that its last commit is still under way
        OfferInterruptedSale();
        const int SaleID = SaleWithoutReceipt();
        if (SaleID == 0)
            return;
        TSalesForm List;
        List.show();
        QCoreApplication::processEvents();
        Check(Find<TGrid>(List, "dgrSales")->DataSet()->Locate("SALE_ID", SaleID), "The list lacks the sale");
        ActIn(List, N18Mode && AtRandom(0, 2) == 0 ? "acRegisterVoidSale" : "acPrintSaleTicket");
        Check(SaleWithoutReceipt() == 0, "The sale gets no receipt");
    }

    const TOrders FOrders;
    TFuse FFuse;
    int FCustomer = 0;
    bool FIsServed = false;
    QElapsedTimer FSaveClock;
};

// Every fourth till works outside Ordinance N-18: only there an interrupted sale is resumed.
void SetUpTill(int Till)
{
    N18Mode = Till % 4 != 1;
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    AppOptions->AdvancedOptions()->SetShowSaleItemsDiscountChangeWarning(false);
    AppOptions->SetIsCashRegisterConnected(true);
    AppOptions->SetUseN18FDCommForNonSupto(!N18Mode);
    AppOptions->SetN18FiscalDeviceConnected(true);
    AppOptions->SetN18FDDeviceType(DeviceTypeOf(Till));
    AppOptions->SetN18FDComPort(1);
    AppOptions->SetN18WorkStationID(100 + Till);
    GeneralOptions->SetPRINT_TICKET_REQUIRED(true);
}

// With the operators of the sample pharmacy's device.
void EnrolTill(int Till)
{
    ChangeDatabase({lkFiscalDevices}, [&] {
        ExecSQL(R"(UPDATE OR INSERT INTO N18_WORKSTATION (ID, NAME, WORKSTATION_NUMBER, IS_ACTIVE)
                   VALUES (:ID, 'Каса', :NUMBER, 'T'))",
                {{"ID", AppOptions->N18WorkStationID()}, {"NUMBER", Till + 1}});
        ExecSQL(R"(INSERT INTO N18_FISCAL_DEVICE (ID, SERIAL_NUMBER, FM_NUMBER, SALE_NO, SALE_OPERATOR_ID,
                       SALE_OPERATOR_PASSWORD, SALE_COR_OPERATOR_ID, SALE_COR_OPERATOR_PASSWORD)
                   SELECT NEXT VALUE FOR N18_FISCAL_DEVICE_ID, :SERIAL, FM_NUMBER, 1, SALE_OPERATOR_ID,
                       SALE_OPERATOR_PASSWORD, SALE_COR_OPERATOR_ID, SALE_COR_OPERATOR_PASSWORD
                   FROM N18_FISCAL_DEVICE
                   WHERE ID = 1 AND NOT EXISTS (SELECT 1 FROM N18_FISCAL_DEVICE WHERE SERIAL_NUMBER = :SERIAL))",
                {{"SERIAL", SerialNumberOf(Till)}});
    });
}

} // namespace

void WorkAtTill(const TOrders& Orders)
{
    SetUpTill(Orders.Till);
    if (Orders.Last == 0)
        EnrolTill(Orders.Till);
    TCashier(Orders).Work();
}
