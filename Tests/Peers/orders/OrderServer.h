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

// The distributor's order server. It listens on one port of two addresses of this computer, which play the
// first and the second server. It keeps what it is told, and is strict: each connection has one command,
// written exactly as it must be, from a pharmacy that it knows. Otherwise it closes the connection and notes
// the reason in Complaints.
class TOrderServer {
public:
    enum class EFault {
        None,
        SilentBefore, // takes the command, does nothing and never answers
        SilentAfter,  // does the work, and never answers
        Refusing,     // refuses orders
    };
    struct TOrder {
        int Customer = 0;
        QStringList Lines;
        bool IsProforma = false;
        int Times = 1; // how often it was sent
    };

    explicit TOrderServer(int Port = 0); // 0: any free port
    ~TOrderServer();

    static constexpr char FirstAddress[] = "127.0.0.1", SecondAddress[] = "127.0.0.2";
    int Port() const { return FPort; } // 0 when the wanted port is taken

    void SetFirstDead(bool Dead) { FFirstDead = Dead; }   // then nobody listens at the first address
    bool WasFirstAsked() const { return FWasFirstAsked; } // whether the last command came there
    void Fail(EFault Fault, int Times = 1000000);         // for the next submitted orders, so many
    void EndSilence() { FHangsUp = true; }                // hangs up where it would keep silent
    void AnswerStatus(const QList<int>& Codes);           // answers these codes first, then the true ones

    // These are copies, since the server goes on working in its thread.
    QMap<QString, TOrder> Orders() const;
    QStringList Complaints() const;

    // What the server knows. To be set before the first command.
    QMap<int, QString> Passwords{{4711, "parola"}}; // by the codes of the pharmacies
    QSet<QString> SoldOut;                          // codes of articles
    QMap<QString, double> Prices;                   // for a pack without VAT, by article; others cost 4.20
    QStringList Routes{"2-08:00-10:30", "2-14:00-16:30", "3-08:00-10:30", "3-14:00-16:30",
                       "4-08:00-10:30", "4-14:00-16:30", "5-08:00-10:30", "5-14:00-16:30",
                       "6-08:00-10:30", "6-14:00-16:30", "7-09:00-11:00"};
    QMap<QString, QByteArray> Files; // the catalogue's files, by the names that they have at the program
    double Rebate = 120.5, GroupRebate = 310;
    bool IsRebateAllowed = true;
    QString MovedTo = FirstAddress; // the address that the server's settings name
    bool DeliversOrders = true;     // makes a delivery file of each order; it is handed out once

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
