#pragma once

#include "Tests/Peers/desk/CashDesk.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Peers/orders/OrderServer.h"
#include "Tests/Shots/Album.h"
#include "Tests/Src/main-window/MainWindow.h"
#include "Tests/Support/OrdersFolder.h"
#include "Tests/Support/Windows.h"

#include <QTemporaryDir>

// What changed hands at the counter, as the window showed it to the customer. Below 0 it was given back.
struct TTakings {
    Currency Cash = {}, Card = {};
    Currency Fund = {};  // a payment of its own on the receipt
    Currency State = {}; // for a veteran; on no receipt
};

// Takes a picture of every window as it goes, with all that was entered.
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

// The whole program on the sample pharmacy, with its cash register and gateway, and a pharmacist who works
// through the menu and the windows. She keeps her own note of the takings, to check the evening's sums by.
class Day : public TMainWindowTest, protected TAtTheKeyboard {
protected:
    using TWork = std::function<void(TForm& Window)>;

    static constexpr int Tervadol = 1, Ibrelan = 3;
    static inline const QString TervadolCode = "3809990000017", IbrelanCode = "3809990000031";

    static void SetUpTestSuite();
    void OpenThePharmacy();

    // Goods.cpp
    void OrderGoods();
    void OrderFromAService();
    void ReceiveGoodsByHand();
    void ReceiveGoodsFromAFile();
    void ChangeAPrice();
    void WriteOff();
    void TakeInventory();
    void PayTheSupplier();

    // Counter.cpp; those that answer a number give that of their sale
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

    // Evening.cpp
    void NoteWhatThereIs();
    void TellTheAgency();
    void ReportToTheFund();
    void CheckTheDevice();
    void CheckTheCashBook();
    void CheckTheReports();

    void Menu(const QString& Action); // closes the lists that are open
    TForm& Open(const QString& Action);
    void InList(const QString& List, const QString& Action);
    void Reply(const QString& Says, int Answer = mrOk); // to the next window, which must say so
    void Choose(int ID);                                // in the next lookup
    void Took(const TTakings& Takings);                 // for which there must be one more receipt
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
    QMap<QString, double> StockInTheMorning; // packs, by the agency's codes
    Currency ClaimInTheMorning;              // what the fund owes for the half-month so far
    TPhotographer Photographer;
};
