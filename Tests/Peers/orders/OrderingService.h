#pragma once

#include "Platform/values/Currency.h"
#include "Tests/Peers/http/HttpServer.h"

#include <QDateTime>
#include <QMap>
#include <QMutex>
#include <QSet>

class TXMLNode;

// A supplier's ordering service in one of its three dialects. It is as strict as the real ones: each request
// must have its dialect's path, headers and login, and exactly the text of its template. A request that is
// written wrongly gets the status 400, and the reason is noted in Complaints. What a merchant would refuse
// gets a reply with an error.
class TOrderingService {
public:
    enum class EDialect { Distributor, Resource, Plain };
    enum class EFault {
        None,
        SilentBefore, // takes the request, does nothing and never answers
        SilentAfter,  // does the work, and never answers
        HalfReply,
        HtmlPage,
        EmptyHead,
        OddPrice,
    };
    struct TGoods {
        QString Code, Name, FundCode;
        Currency Price, FundPrice;
        int Discount = 0; // in per cent
        bool IsOpiate = false, InStock = true;
        int PromoFrom = 0, PromoFree = 0, PromoDiscount = 0;
    };
    struct TTour {
        QString ID;
        QDateTime Deadline, Delivery;
    };
    struct TOrder {
        QString Type, FormNo, Customer;
        QMap<QString, int> Goods; // quantities by code
        int Times = 1;            // how often it was sent
        QByteArray Reply;
    };

    explicit TOrderingService(EDialect Dialect, int Port = 0); // 0: any free port

    int Port() const { return FServer.Port(); }
    QString Address() const { return FServer.Address() + "/orders"; }

    void Fail(EFault Fault, int Times = 1000000); // for the next requests, so many

    // These are copies, since the service goes on working in its thread.
    QMap<QString, TOrder> Orders() const; // by reference number
    QStringList Complaints() const;

    // What the service knows. To be set before the first request.
    QString User = "apteka", Password = "парола", Customer = "4711", Store = "1";
    struct TSite {
        QString User, Password, Customer;
    };
    std::vector<TSite> Sites; // other pharmacies of the same chain
    std::vector<TGoods> Goods;
    std::function<void()> OnOrder; // called by another thread when an order comes in
    std::vector<TTour> Tours;      // two a day for a week; none in the plain dialect

private:
    struct TRefusal {
        QString Reason;
    };

    void Serve(const THTTPRequest& Request, QTcpSocket& Socket);
    bool LetsIn(const THTTPRequest& Request);
    void CheckHeaders(const THTTPRequest& Request) const;
    QByteArray Answer(const QByteArray& Path, const QByteArray& Body);
    void CheckCustomer(const QByteArray& Element, const QByteArray& Body, bool WithStore = false) const;
    QByteArray Prices() const;
    QByteArray Descriptions() const;
    QByteArray Promotions() const;
    QByteArray Schedule() const;
    QByteArray TakeOrder(const QByteArray& Body);
    QByteArray Confirm(const TXMLNode& Request, const TOrder& Order);
    QByteArray DeliveryNotes(const QByteArray& Body) const;
    void AddNote(const QString& OrderNo, const TOrder& Order);
    const TGoods* Find(const QString& Code) const;

    const EDialect FDialect;
    QString FCustomer; // the one that the present request names
    mutable QMutex FMutex;
    QSet<QByteArray> FChallenged; // requests that were asked for credentials
    QMap<QString, TOrder> FOrders;
    struct TNote {
        QString No, OrderNo;
        QDate Date;
        TOrder Order;
    };
    std::vector<TNote> FNotes;
    QStringList FComplaints;
    EFault FFault = EFault::None;
    int FFaults = 0;
    THTTPServer FServer; // declared last, since it begins to listen at once
};
