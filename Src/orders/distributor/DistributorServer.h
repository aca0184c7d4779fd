#pragma once

#include "Library/exchange/ComponentStream.h"
#include "Src/orders/internet/OrderChannel.h"

#include <QDate>
#include <QStringList>

#include <functional>

// Who orders: this pharmacy, or the chain's site for which the program was started.
struct TOrderingPharmacy {
    QString Name, Address, Phone, MOL, ManagerEGN, PharmacyNo, Licence, TaxNo, Bulstat, Password;
    int CustomerCode = 0; // at the distributor
};

struct TDistributorAccess {
    TOrderingPharmacy Pharmacy;
    QStringList Hosts; // the first server, and the second where there is one
    int Port = 3051;
    int ConnectTimeout = 10000, ReadTimeout = 30000, RebateTimeout = 60000, CatalogueTimeout = 120000; // ms
    int Attempts = 10, AttemptPause = 1000;    // of each server, and ms between them
    int StatusChecks = 3, StatusPause = 15000; // while an order is being processed
};
TDistributorAccess ReadDistributorAccess(); // from the settings

// The server doesn't know the pharmacy or its password.
class EAccessDenied : public ENotDone {
public:
    EAccessDenied();
};

enum class ETimes {
    Once,    // at the server that answered last
    Patient, // the first server, then the second, several times each
};

// The distributor's order server, in any thread. It knows no window and no setting: what it needs is in its
// access, and who uses it hears of its steps.
//
//     TDistributorServer Server(ReadDistributorAccess());
//     const TDueRebate Rebate = Server.Rebate(From, To);
//
// Raises EAccessDenied, or EError with what went wrong.
class TDistributorServer {
public:
    explicit TDistributorServer(TDistributorAccess Access) : FAccess(std::move(Access)) {}

    std::function<void(const QString& Text)> OnStep;
    // Many times a second. What it raises ends the exchange; an order that is on its way isn't to be given
    // up, nor are files that are handed out once.
    std::function<void(bool MayGiveUp)> OnWaiting;

    const TDistributorAccess& Access() const { return FAccess; }
    void AskOnly(const QString& Host); // from now on; one that the settings no longer name can't be asked

    TComponent Ask(const QString& Command, const QVariantHash& Values = {}, ETimes Times = ETimes::Once,
                   int ReadTimeout = 0);
    void Login();

    struct TStatus {
        int Code = -1; // -1: the server doesn't have the order; 0: it is being processed
        QString Description, RefusalsName;
        QStringList Refusals;
    };
    TStatus Status(const QString& OrderName);

    // Sends an order until a server has it, and never twice: where the answer is lost, that one is asked
    // whether the order has come. Note is told whom it goes to, before it does. Raises ENoAnswer when nobody
    // can tell; after any other failure nobody has it.
    TStatus Submit(const QString& OrderName, const QStringList& Order,
                   const std::function<void(const QString& Host)>& Note = {});
    std::function<bool()> OnStatusUnknown; // whether to ask once more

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

    QStringList Available(const QStringList& Codes, const QList<int>& Quantities); // those of the codes
    QStringList DeliveredToday();                                                  // codes
    std::vector<TDocument> Deliveries();                                           // handed out once

private:
    TComponent Exchange(const QString& Host, const TComponent& Command, int ReadTimeout);
    void Patiently(const std::function<void(const QString& Host)>& Attempt);
    TStatus SettleStatus(const QString& Host, const QString& OrderName);
    void Wait(int Milliseconds);
    void Tell(const QString& Text) const;

    TDistributorAccess FAccess;
};

// The name of a received file without folders and what no file name holds; any ending but those of texts and
// deliveries gets ".txt" behind it.
QString ReceivedFileName(const QString& Name);
