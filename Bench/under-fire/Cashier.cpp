#include "Bench/under-fire/Fuse.h"
#include "Bench/under-fire/Goods.h"
#include "Bench/under-fire/Register.h"
#include "Bench/under-fire/Workstation.h"
#include "Src/add-ons/LoyaltyAddOn.h"
#include "Src/add-ons/PacksAddOn.h"
#include "Src/chain/loyalty/LoyaltyProgramme.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/KeysAhead.h"
#include "Src/nzok-dialogs/editor/SaleNZOKEditDlgForm.h"
#include "Src/nzok-dialogs/editor/SaleNZOKQntDistributeDlgForm.h"
#include "Src/nzok-dialogs/list/SalesNZOKForm.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/sale/editor/SaleEditDlgForm.h"
#include "Src/sale/list/SaleLaunchers.h"
#include "Src/sale/list/SalesForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/verification/Verification.h"
#include "Src/verification/windows/BulkInfoForm.h"
#include "Src/verification/windows/PackInfoForm.h"
#include "Src/WS/gateway/GatewayOptions.h"
#include "Tests/Support/Answers.h"
#include "Tests/Support/Keys.h"

#include <QSpinBox>
#include <QTest>

namespace {

// The stages of a sale. Packs are sent after the commit, and points after the receipt.
enum EStage { Scanning, Saving, Sending, Printing, Crediting, StageCount };

void TakeKeyboard(QWidget& Window)
{
    Window.activateWindow();
    Check(QTest::qWaitFor([&] { return QGuiApplication::focusWindow() == Window.windowHandle(); }, 30000),
          "The window doesn't get the keyboard");
}

// Types into the window. After a message the cashier waits until the window has the keyboard again, so that
// nothing else gets his keys.
void TypeIn(QWidget& Window, const QString& Text)
{
    TakeKeyboard(Window);
    Note(QString("types %1 into %2").arg(Text, Window.focusWidget()->objectName()));
    TypeText(Window.focusWidget(), Text);
    QTest::keyClick(Window.focusWidget(), Qt::Key_Return);
}

void GoTo(QWidget& Window, const QString& Field)
{
    for (int Stop = 0; Stop < 30 && Window.focusWidget()->objectName() != Field; ++Stop)
        QTest::keyClick(Window.focusWidget(), Qt::Key_Return);
}

// A cashier who serves one customer after the other in the real window, by its
// keys. After a crash he does what the program offers, looks at the printed
// receipts when he is asked, and serves the customer who was left waiting.
class TCashier {
public:
    explicit TCashier(const TOrders& Orders) : FOrders(Orders), FFuse(StageCount, Orders.IsDoomed)
    {
        SaleAddOns = {[this](TSaleHost&) { return std::make_unique<TReceiptWitness>(*this); }, MakePacksAddOn,
                      MakeLoyaltyAddOn, [this](TSaleHost&) { return std::make_unique<TWitness>(*this); }};
        AnswerWindows([this](TForm& Window, const QString& Text) { return Answer(Window, Text); });
    }

    void Work()
    {
        FinishLastCustomer();
        if (IsStillStanding())
            Sell(FOrders.Last);
        UntilClosingTime(FOrders, [this](int Customer) { Sell(Customer); });
    }

private:
    void Sell(int Customer)
    {
        FCustomer = Customer;
        FIsServed = false;
        if (Visit() == EVisit::Prescription) {
            RegisterPatient(Customer);
            OpenNZOKSaleEditor();
        } else {
            OpenDirectSaleEditor();
        }
        Check(FIsServed, "The sale can't be made");
    }

    // An add-on that watches how far the sale has come.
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
                Cashier.FFuse.Enter(Sending);
            });
        }
        bool AfterSave() override
        {
            Cashier.FFuse.Enter(Printing);
            return true;
        }
        bool AfterReceipt() override
        {
            Cashier.FFuse.Leave();
            Cashier.FIsServed = true;
            return true;
        }

        TCashier& Cashier;
    };

    // An add-on that is told of the receipt before all others.
    struct TReceiptWitness : TSaleAddOn {
        explicit TReceiptWitness(TCashier& Cashier) : Cashier(Cashier) {}

        bool AfterReceipt() override
        {
            Cashier.FFuse.Enter(Crediting);
            return true;
        }

        TCashier& Cashier;
    };

    EVisit Visit() const { return VisitOf(FCustomer, N18Mode); }

    void TellSaveTime(int EndedMsAgo = 0)
    {
        Tell("took", FSaveClock.nsecsElapsed() / 1e6 - EndedMsAgo);
        FSaveClock.start();
    }

    bool Answer(TForm& Window, const QString& Text)
    {
        if (auto* Editor = qobject_cast<TSaleEditDlgForm*>(&Window)) {
            FIsServed ? Editor->CloseWith(mrCancel) : Serve(*Editor);
        } else if (auto* Blank = qobject_cast<TSaleNZOKEditDlgForm*>(&Window)) {
            FIsServed ? Blank->CloseWith(mrCancel) : Prescribe(*Blank);
        } else if (qobject_cast<TSaleNZOKQntDistributeDlgForm*>(&Window)) {
            TakeKeyboard(Window);
            QTest::keyClick(Window.focusWidget(), Qt::Key_Return, Qt::ControlModifier); // as proposed
        } else if (qobject_cast<TBgMVOBulkInfoForm*>(&Window)) {
            auto* Close = Find<TAction>(Window, "acClose");
            Check(QTest::qWaitFor([=] { return Close->Renew(), Close->isEnabled(); }, 30000),
                  "The packs are not sent");
            Close->Execute();
        } else if (qobject_cast<TBgMVOPackInfoForm*>(&Window) && !Text.contains("Не отпускайте")) {
            Window.CloseWith(mrOk);
        } else if (AnswerAboutPoints(Window, Text)) {
            return true;
        } else if (Text.contains("Недостатъчно количество на")) {
            // This save failed since another till was faster. It
            // ended before the pause that precedes every message.
            TellSaveTime(ScannerPauseMs);
            Tell("notes", "a lot ran short while its sale was entered");
            Window.CloseWith(mrOk);
        } else if (Text.contains("Излезе ли този бон")) {
            Tell("notes", "the cashier was asked about a receipt");
            Window.CloseWith(IsOnPaper(Text) ? mrYes : mrNo);
        } else {
            return AnswerKnown(Window, Text);
        }
        return true;
    }

    // Answers messages that always get the same answer.
    bool AnswerKnown(TForm& Window, const QString& Text)
    {
        static const struct {
            const char *Says, *Note;
            int Answer;
        } Known[] = {
            {"се промени: вместо", "a sale changed while it was saved, and was confirmed once more", mrOk},
            {"Количествата в продажбата се промениха",
             "a sale changed while it was saved, and was confirmed once more", mrOk},
            {"приложени нови цени на НЗОК",
             "a prescription got the prices of a new list, and was confirmed once more", mrOk},
            {"единичната цена до",
             "a new list of the fund came between the price and its limit, to which it was brought", mrYes},
            {"междувременно е зает", "a prescription got another number than the window had shown", mrOk},
            {"незавършена продажба", "a sale was resumed from its file", mrYes},
            {"беше останал отворен бон", "a receipt was found open and paid, and was closed", mrOk},
            {"Продажбата е анулирана!", "a sale without a receipt was voided", mrOk},
            {"Вместо да я анулирате", "voiding was refused, since the receipt had come out", mrOk},
            {"да отпечатате фискален бон към продажбата", nullptr, mrYes},
        };
        for (const auto& [Says, Note, Answer] : Known)
            if (Text.contains(Says)) {
                if (Note)
                    Tell("notes", Note);
                Window.CloseWith(Answer);
                return true;
            }
        return false;
    }

    bool AnswerAboutPoints(TForm& Window, const QString& Text)
    {
        if (auto* Points = Window.findChild<QSpinBox*>("edUsedPoints")) {
            Points->setValue(PointsGiven);
            ActIn(Window, "acOk");
        } else if (Text.contains("НЕ ВЪЗСТАНОВЯВА точките")) {
            Window.CloseWith(mrYes);
        } else if (Text.contains("още не е приспадната")) {
            Tell("notes", "a discount was found that the points of a lost sale had paid for");
            Window.CloseWith(mrYes);
        } else if (Text.contains("Взети ли са точките")) { // only this till uses the card, so the points tell
            const auto Told = [&](const char* When) { return Text.section(When, 1).section(' ', 1, 1); };
            Tell("notes", "the cashier was asked whether points were taken");
            Window.CloseWith(Told("преди това:") == Told("сега:") ? mrNo : mrYes);
        } else if (Text.contains("Точки от текущата продажба")) {
            Tell("notes", "a sale got its points from the list");
            Window.CloseWith(mrOk);
        } else {
            return false;
        }
        return true;
    }

    // Sells the customer's basket. A resumed sale has some of it already.
    void Serve(TSaleEditDlgForm& Editor)
    {
        TakeKeyboard(Editor);
        if (FCustomer != FOrders.Last)
            FFuse.Enter(Scanning);
        const EVisit Visit = this->Visit();
        if (HasCard(Visit))
            Editor.SetCustomer(GetQueryValue("SELECT ID FROM CUSTOMER WHERE BARCODE = :CARD",
                                             {{"CARD", CardOf(FOrders.Till)}})
                                   .toInt());
        const TBasket Basket = BasketOf(FCustomer);
        for (const auto& [Goods, Packs] : Basket.asKeyValueRange()) {
            if (Editor.Sale().FindItemByArticleID(ArticleOf(Goods)))
                continue;
            TypeIn(Editor, Goods == Verified ? PackCodeOf(FCustomer) : BarcodeOf(Goods));
            TypeIn(Editor, QString::number(Packs));
            if (AtRandom(0, 1))
                TAutoRecover::SaveNow(Editor.Document()); // as its timer would do
        }
        if (Visit == EVisit::CardWithDiscount && Editor.Sale().LoyaltyDiscountSum().IsZero())
            ActIn(Editor, "acPointsToDiscountConversion");
        if (const QString Name = NameOf(FCustomer, Visit); Visit == EVisit::Plain && !Name.isEmpty()) {
            Editor.FocusField("Name");
            TypeIn(Editor, Name);
        }
        // After a message he tries once more, as anybody would.
        // A lot can run short, and that can change the sum.
        Confirm(Editor, Qt::Key_F3);
    }

    void Confirm(TForm& Editor, Qt::Key Key, Qt::KeyboardModifiers Held = {})
    {
        for (int Try = 0; Try < 60 && Editor.isVisible(); ++Try) {
            TakeKeyboard(Editor);
            QTest::keyClick(Editor.focusWidget(), Key, Held);
        }
        if (!FIsServed)
            std::_Exit(1); // then he restarts the computer
    }

    void Prescribe(TSaleNZOKEditDlgForm& Editor)
    {
        const QString DoctorUIN = "0100010001", Days = "30";
        TakeKeyboard(Editor);
        if (FCustomer != FOrders.Last)
            FFuse.Enter(Scanning);
        GoTo(Editor, "edAmbSheetNo");
        for (const QString& Text :
             {QString::number(FirstSheetNo + FCustomer), QString("1"), DoctorUIN, EGNOf(FCustomer)})
            TypeIn(Editor, Text);
        GoTo(Editor, "edMKB");
        for (const QString& Text : {MedicineMKB, MedicineCode, QString::number(MedicineUnits)})
            TypeIn(Editor, Text);
        TypeIn(Editor, Days);
        Confirm(Editor, Qt::Key_Return, Qt::ControlModifier);
    }

    bool IsOnPaper(const QString& Question) const
    {
        if (const QString UNP = Question.section("УНП ", 1).section(')', 0, 0); !UNP.isEmpty())
            return HasReceipt(FOrders.Folder, UNP, 0);
        const int SaleNo = Question.section("№ ", 1).section(' ', 0, 0).toInt();
        const int Customer = GetQueryValue(R"(SELECT I.GIVEN_QUANTITY
                                              FROM SALE S
                                              JOIN SALE_ITEM I ON I.SALE_ID = S.ID
                                              WHERE S.SALE_TYPE_ID = 1 AND S.DOCUMENT_NO = :NO AND I.ARTICLE_ID = :TOKEN)",
                                           {{"NO", SaleNo}, {"TOKEN", ArticleOf(Token)}})
                                 .toInt();
        return HasReceipt(FOrders.Folder, {}, Customer);
    }

    int FindSale(const QString& Condition) const
    {
        return GetQueryValue(
                   "SELECT S.ID FROM " + SalesOfCustomer +
                       " OWN JOIN SALE S ON S.ID = OWN.ID LEFT JOIN LOYALTY_SALE L ON L.ID = S.ID WHERE " +
                       Condition,
                   Identify(FCustomer))
            .toInt();
    }
    int SaleWithoutReceipt() const { return FindSale("S.IS_TICKET_PRINTED IS DISTINCT FROM 'T'"); }
    int SaleWithoutPoints() const { return HasCard(Visit()) ? FindSale("L.LOYALTY_EVENT_ID IS NULL") : 0; }

    // Whether the customer still waits: nothing was sold to him, and no sale of his was cancelled.
    bool IsStillStanding() const
    {
        return FCustomer > 0 && FindSale("TRUE") == 0 &&
               !QueryHasRows(R"(SELECT 1 FROM N18_VOID_SALE_ITEM
                                WHERE ARTICLE_ID = :TOKEN AND QUANTITY = :CUSTOMER
                                UNION ALL
                                SELECT 1 FROM PRESCRIPTION WHERE AMB_SHEET_NO = :SHEET_NO)",
                             {{"TOKEN", ArticleOf(Token)},
                              {"CUSTOMER", FCustomer},
                              {"SHEET_NO", QString::number(FirstSheetNo + FCustomer)}});
    }

    void FinishLastCustomer()
    {
        FCustomer = FOrders.Last;
        OfferInterruptedSale();
        if (const int SaleID = SaleWithoutReceipt(); SaleID > 0) {
            InList(SaleID, N18Mode && AtRandom(0, 2) == 0 ? "acRegisterVoidSale" : "acPrintSaleTicket");
            Check(SaleWithoutReceipt() == 0, "The sale gets no receipt");
        }
        if (const int SaleID = SaleWithoutPoints(); SaleID > 0) {
            InList(SaleID, "acRegisterLoyaltySale");
            Check(SaleWithoutPoints() == 0, "The sale gets no points");
        }
    }

    void InList(int SaleID, const QString& Action) const
    {
        std::unique_ptr<TSaleListForm> List;
        if (Visit() == EVisit::Prescription)
            List = std::make_unique<TSalesNZOKForm>();
        else
            List = std::make_unique<TSalesForm>();
        List->show();
        QCoreApplication::processEvents();
        Check(Find<TGrid>(*List, "dgrSales")->DataSet()->Locate("SALE_ID", SaleID),
              "The list lacks the sale");
        ActIn(*List, Action);
    }

    const TOrders FOrders;
    TFuse FFuse;
    int FCustomer = 0;
    bool FIsServed = false;
    QElapsedTimer FSaveClock;
};

// Every fourth till works outside Ordinance N-18, since only there an interrupted sale can be resumed.
void SetUpTill(const TOrders& Orders)
{
    const int Till = Orders.Till;
    N18Mode = Till % 4 != 1;
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    AppOptions->AdvancedOptions()->SetShowSaleItemsDiscountChangeWarning(false);
    AppOptions->SetIsCashRegisterConnected(true);
    AppOptions->SetUseN18FDCommForNonSupto(!N18Mode);
    AppOptions->SetN18FiscalDeviceConnected(true);
    AppOptions->SetN18FDDeviceType(DeviceTypeOf(Till));
    AppOptions->SetN18FDComPort(1);
    AppOptions->SetN18WorkStationID(100 + Till);
    AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(true);
    AppOptions->SetN18FDCashRegisterNZOKPaymentType(5);
    GeneralOptions->SetPRINT_TICKET_REQUIRED(true);
    GeneralOptions->SetPRESCR_DEF_PRICE_FROM_DELS(false);
}

// Half of the tills supply each pack when it is scanned, the others supply all when the sale is stored.
void ConnectTill(const TOrders& Orders)
{
    ConnectVerification();
    ConnectNZOKDialogs();
    ConnectLoyalty();
    GatewayTimes.BulkPoll = 20;
    GeneralOptions->SetTVNConnectServicePort(Orders.Gateway);
    AppOptions->SetEMVSClientID(QString("till-%1").arg(Orders.Till));
    AppOptions->SetEMVSUseRealtimeCheck(Orders.Till / 2 % 2 == 0);
    InitTVNConnectEMVSOptions();

    GeneralOptions->SetQuantityCheckServicePort(QString::number(Orders.Chain));
    GeneralOptions->SetLoyaltyProgramIsActive(true);
    GeneralOptions->SetLoyaltyProgramUserName("loyalty");
    GeneralOptions->SetLoyaltyProgramPassword(TSecret("l0yal"));
    GeneralOptions->WorkingMode.SetUseVirelan(true);
    GeneralOptions->WorkingMode.SetWSServerAddress("127.0.0.1");
}

// Adds the till's cash register, with the operators of the
// sample's device, and a customer who always comes here.
void EnrolTill(int Till)
{
    ChangeDatabase({}, [&] {
        ExecSQL(R"(INSERT INTO CUSTOMER (ID, NAME, BARCODE, DISCOUNT)
                   SELECT NEXT VALUE FOR CUSTOMER_ID, CAST(:NAME AS VARCHAR(200)), CAST(:CARD AS VARCHAR(50)), 0
                   FROM RDB$DATABASE
                   WHERE NOT EXISTS (SELECT 1 FROM CUSTOMER WHERE BARCODE = :CARD))",
                {{"NAME", NameOf(0, EVisit::Card)}, {"CARD", CardOf(Till)}});
        ExecSQL(R"(UPDATE OR INSERT INTO CUSTOMER_ADD (ID, GDPR_AGREEMENT)
                   VALUES ((SELECT ID FROM CUSTOMER WHERE BARCODE = :CARD), 'T'))",
                {{"CARD", CardOf(Till)}});
    });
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
    ChangeDatabase({lkSales}, [] {}); // waits for the last commit, as a restarted computer would
    SetUpTill(Orders);
    ConnectTill(Orders);
    if (Orders.Last == 0)
        EnrolTill(Orders.Till);
    TCashier(Orders).Work();
}
