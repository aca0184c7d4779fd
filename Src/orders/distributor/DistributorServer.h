#pragma once

#include "Library/exchange/ComponentStream.h"
#include "Src/orders/internet/OrderChannel.h"

#include <QDate>
#include <QStringList>

#include <functional>

// Who orders: this pharmacy, or the site of the chain for which the program was started.
struct TOrderingPharmacy {
    QString Name, Address, Phone, MOL, ManagerEGN, PharmacyNo, Licence, TaxNo, Bulstat, Password;
    int CustomerCode = 0; // the distributor's code of the pharmacy
};

struct TDistributorAccess {
    TOrderingPharmacy Pharmacy;
    QStringList Hosts; // the first server, and the second if there is one
    int Port = 3051;
    int ConnectTimeout = 10000, ReadTimeout = 30000, RebateTimeout = 60000, CatalogueTimeout = 120000; // ms
    int Attempts = 10, AttemptPause = 1000; // attempts for each server, and ms between them
    // How often an order's status is asked while it is being processed, and ms between that.
    int StatusChecks = 3, StatusPause = 15000;
};
TDistributorAccess ReadDistributorAccess(); // reads the settings

// The server doesn't know the pharmacy, or not by this password.
class EAccessDenied : public ENotDone {
public:
    EAccessDenied();
};

enum class ETimes {
    Once,    // one attempt at the server that answered last
    Patient, // several attempts at the first server, then at the second
};

// The distributor's order server, for use in any thread. It knows no window and no setting: what it needs
// comes with its access, and its steps are told to OnStep.
//
//     TDistributorServer Server(ReadDistributorAccess());
//     const TDueRebate Rebate = Server.Rebate(From, To);
//
// Raises EAccessDenied, or EError with what went wrong.
class TDistributorServer {
public:
    explicit TDistributorServer(TDistributorAccess Access) : FAccess(std::move(Access)) {}

    std::function<void(const QString& Text)> OnStep;
    // Called many times a second. Raising in it ends the exchange. MayGiveUp is false while an order or files
    // that are handed out once are on their way.
    std::function<void(bool MayGiveUp)> OnWaiting;

    const TDistributorAccess& Access() const { return FAccess; }
    // From now on; a server that the settings no longer name can't be asked.
    void AskOnly(const QString& Host);

    TComponent Ask(const QString& Command, const QVariantHash& Values = {}, ETimes Times = ETimes::Once,
                   int ReadTimeout = 0);
    void Login();

    struct TStatus {
        int Code = -1; // -1: the server doesn't have the order; 0: it is being processed
        QString Description, RefusalsName;
        QStringList Refusals;
    };
    TStatus Status(const QString& OrderName);

    // Sends an order until a server has it, and never twice: when the answer is lost, the same server is
    // asked whether the order has come. Note is called with the server's name before the order goes there.
    // Raises ENoAnswer when nobody can tell; after any other failure no server has the order.
    TStatus Submit(const QString& OrderName, const QStringList& Order,
                   const std::function<void(const QString& Host)>& Note = {});
    std::function<bool()> OnStatusUnknown; // answers whether to ask for the status once more

    struct TDocument {
        QString Name;
        QStringList Lines;
    };
    TDocument Proforma(const QString& OrderName, const QStringList& Order);

    struct TDueRebate {
        Currency Own, Group;
        bool IsAllowed = false;
    };
    TDueRebate Rebate(QDate From, QDate To);

    struct TTurnover {
        Currency Total, Ordered;
    };
    TTurnover Turnover(QDate From, QDate To);

    enum class EDiscount { Money = 1, Goods };
    struct TStoreTerms {
        int DaysOfPayment = 0;
        EDiscount Discount = EDiscount::Money;
    };
    struct TTerms {
        QStringList Routes; // "weekday-departure-arrival", Sunday is 1
        TStoreTerms FreeSale = {}, Fund = {};
    };
    TTerms Terms();

    QStringList Available(const QStringList& Codes, const QList<int>& Quantities); // answers those in stock
    QStringList DeliveredToday();        // answers codes
    std::vector<TDocument> Deliveries(); // each file is handed out once

private:
    TComponent Exchange(const QString& Host, const TComponent& Command, int ReadTimeout);
    void Patiently(const std::function<void(const QString& Host)>& Attempt);
    TStatus SettleStatus(const QString& Host, const QString& OrderName);
    void Wait(int Milliseconds);
    void Tell(const QString& Text) const;

    TDistributorAccess FAccess;
};

// The name of a received file, without folders and without signs that file names can't have. Endings other
// than those of texts and deliveries get ".txt" behind them.
QString ReceivedFileName(const QString& Name);
