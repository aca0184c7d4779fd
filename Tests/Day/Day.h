#pragma once

#include "Tests/Peers/desk/CashDesk.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Peers/orders/OrderServer.h"
#include "Tests/Shots/Album.h"
#include "Tests/Src/main-window/MainWindow.h"
#include "Tests/Support/OrdersFolder.h"
#include "Tests/Support/Windows.h"

#include <QTemporaryDir>

// The takings at the counter, as the windows showed them to the customers. Refunds are below 0.
struct TTakings {
    Currency Cash = {}, Card = {};
    Currency Fund = {};  // on the receipt as another way of paying
    Currency State = {}; // paid by the state for a veteran; not on the receipt
};

// Takes a picture of each window when it closes, with all that was entered.
struct TPhotographer : QObject {
    TPhotographer() { qApp->installEventFilter(this); }
    bool eventFilter(QObject* Target, QEvent* Event) override
    {
        if (auto* Window = qobject_cast<TForm*>(Target); Window && Event->type() == QEvent::Hide)
            Album.Keep(*Window);
        return false;
    }

    const TAlbum Album{"Day"};
};

// A pharmacist's day in the whole program, with the sample pharmacy, a cash register and a gateway. She works
// by the menu and the windows, and writes down the takings to check the evening's sums.
class Day : public TMainWindowTest, protected TAtTheKeyboard {
protected:
    using TWork = std::function<void(TForm& Window)>;

    static constexpr int Tervadol = 1, Ibrelan = 3;
    static inline const QString TervadolCode = "3809990000017", IbrelanCode = "3809990000031";

    static void SetUpTestSuite();
    void OpenThePharmacy();

    // These steps are in Goods.cpp.
    void OrderGoods();
    void OrderFromAService();
    void ReceiveGoodsByHand();
    void ReceiveGoodsFromAFile();
    void ChangeAPrice();
    void WriteOff();
    void TakeInventory();
    void PayTheSupplier();

    // These are in Counter.cpp. Those with an int answer the ID of their sale.
    void SellPacks(const QString& Code, int Packs);
    int SellForCash();
    int SellByCard();
    void SellAVerifiedPackForMixedPayment();
    void SellForPoints();
    void SellFromTheRobot();
    void SellWhileTheFundsListsChange();
    void FillAPaperPrescription();
    void FillAnElectronicPrescription();
    void ServeAVeteran();
    void DispenseAControlledDrug();
    void SellWholesale();
    void TakeAPackBack(int SaleID);
    void Storno(int SaleID);

    // These are in Evening.cpp.
    void NoteWhatThereIs();
    void TellTheAgency();
    void ReportToTheFund();
    void CheckTheDevice();
    void CheckTheCashBook();
    void CheckTheReports();

    void Menu(const QString& Action); // closes open lists first
    TForm& Open(const QString& Action);
    void InList(const QString& List, const QString& Action);
    void Reply(const QString& Says, int Answer = mrOk); // answers the next window, which must say so
    void Choose(int ID);                                // takes this row of the next lookup
    void Took(const TTakings& Takings);                 // notes them; a receipt must have come out
    TTakings TakingsOfTheDay() const;

    static void Confirm() { Press(Qt::Key_Return, Qt::ControlModifier); }
    static Currency Shown(QWidget& Window, const QString& Label);
    static int Stock(int ArticleID);
    static int LastSale() { return GetMaxValue("ID", "SALE"); }

    QTemporaryDir Folder;
    TCashDesk Desk;
    std::optional<TTestGateway> Gateway;
    const TOrdersFolder Orders;
    TOrderServer Distributor;
    QList<TTakings> Noted;
    QMap<QString, double> StockInTheMorning; // in packs, by the agency's codes
    Currency ClaimInTheMorning;              // what the fund owes for this half-month
    TPhotographer Photographer;
};
