#pragma once

#include <QByteArray>
#include <QHostAddress>
#include <QMap>
#include <QMutex>
#include <QSet>
#include <QStringList>

#include <atomic>
#include <memory>

class QTcpSocket;
class QThread;
struct TWireMessage;

// The distributor's order server. It listens on one port of two addresses of this computer, as a first and a
// second server would. It keeps what it is told and is strict: one command in a connection, each written as
// it must be, from a pharmacy that it knows; whoever breaks that finds the connection closed, and the reason
// in Complaints.
class TOrderServer {
public:
    enum class EFault {
        None,
        SilentBefore, // takes the command, does nothing and never answers
        SilentAfter,  // does all, and never answers
        Refusing,     // orders are not accepted
    };
    struct TOrder {
        int Customer = 0;
        QStringList Lines;
        bool IsProforma = false;
        int Times = 1; // that it was sent
    };

    explicit TOrderServer(int Port = 0); // 0: any free one
    ~TOrderServer();

    static constexpr char FirstAddress[] = "127.0.0.1", SecondAddress[] = "127.0.0.2";
    int Port() const { return FPort; } // 0 when the one asked for is taken

    void SetFirstDead(bool Dead) { FFirstDead = Dead; }   // nobody listens at the first address
    bool WasFirstAsked() const { return FWasFirstAsked; } // the last time, and not the second one
    void Fail(EFault Fault, int Times = 1000000);         // that many submitted orders
    void EndSilence() { FHangsUp = true; }                // on whom it would keep waiting it hangs up
    void AnswerStatus(const QList<int>& Codes);           // first these, then what is true

    // Both are locked copies: the server goes on meanwhile.
    QMap<QString, TOrder> Orders() const;
    QStringList Complaints() const;

    // What it knows. Set it before the first command.
    QMap<int, QString> Passwords{{4711, "parola"}}; // of the pharmacies, by their codes
    QSet<QString> SoldOut;                          // codes of articles
    QMap<QString, double> Prices;                   // of a pack without VAT, by the same; else 4.20
    QStringList Routes{"2-08:00-10:30", "2-14:00-16:30", "3-08:00-10:30", "3-14:00-16:30",
                       "4-08:00-10:30", "4-14:00-16:30", "5-08:00-10:30", "5-14:00-16:30",
                       "6-08:00-10:30", "6-14:00-16:30", "7-09:00-11:00"};
    QMap<QString, QByteArray> Files; // the catalogue, by the names under which the program keeps it
    double Rebate = 120.5, GroupRebate = 310;
    bool IsRebateAllowed = true;
    QString MovedTo = FirstAddress; // the address that its settings name
    bool DeliversOrders = true;     // each order comes back as a delivery file, which is handed out once

private:
    void Serve(QTcpSocket& Socket);
    TWireMessage Answer(const TWireMessage& Command);
    TWireMessage Submit(const TWireMessage& Command, int Customer);
    void Deliver(const QString& Name, const TOrder& Order);
    QStringList RefusalsOf(const TOrder& Order) const;
    void Refuse(const QString& Reason);
    void StaySilent(QTcpSocket& Socket) const;

    mutable QMutex FMutex;
    QSet<int> FLoggedIn;
    QMap<QString, TOrder> FOrders;
    QList<std::pair<QString, QStringList>> FDeliveries;
    QList<int> FStatusCodes;
    QStringList FComplaints;
    EFault FFault = EFault::None;
    int FFaults = 0, FInvoiceNo = 5000000;

    int FPort = 0;
    std::atomic<bool> FStopped = false, FFirstDead = false, FWasFirstAsked = false, FHangsUp = false;
    std::unique_ptr<QThread> FThread;
};
