#pragma once

#include "Platform/values/Currency.h"
#include "Tests/Peers/http/HttpServer.h"

#include <QDateTime>
#include <QMap>
#include <QMutex>
#include <QSet>

class TXMLNode;

// A supplier's ordering service in one of its three dialects. It is as strict as the real ones: a request has
// its dialect's path, headers and login and the exact text of its template. What it refuses for being written
// wrongly gets the status 400, and the reason stands in Complaints; what it refuses as a merchant, a reply
// with an error.
class TOrderingService {
public:
    enum class EDialect { Distributor, Resource, Plain };
    enum class EFault {
        None,
        SilentBefore, // takes the request, does nothing and never answers
        SilentAfter,  // does all, and never answers
        HalfReply,
        HtmlPage,
        EmptyHead,
        OddPrice,
    };
    struct TGoods {
        QString Code, Name, FundCode;
        Currency Price, FundPrice;
        int Discount = 0; // percent
        bool IsOpiate = false, InStock = true;
        int PromoFrom = 0, PromoFree = 0, PromoDiscount = 0;
    };
    struct TTour {
        QString ID;
        QDateTime Deadline, Delivery;
    };
    struct TOrder {
        QString Type, FormNo, Customer;
        QMap<QString, int> Goods; // by code
        int Times = 1;            // that it was sent
        QByteArray Reply;
    };

    explicit TOrderingService(EDialect Dialect, int Port = 0); // 0: any free one

    int Port() const { return FServer.Port(); }
    QString Address() const { return FServer.Address() + "/orders"; }

    void Fail(EFault Fault, int Times = 1000000); // that many requests

    // Both are locked copies: the service goes on meanwhile.
    QMap<QString, TOrder> Orders() const; // by reference number
    QStringList Complaints() const;

    // What it knows. Set it before the first request.
    QString User = "apteka", Password = "парола", Customer = "4711", Store = "1";
    struct TSite {
        QString User, Password, Customer;
    };
    std::vector<TSite> Sites; // other pharmacies of the same chain
    std::vector<TGoods> Goods;
    std::function<void()> OnOrder; // one is coming in; called by another thread
    std::vector<TTour> Tours;      // two a day for a week; the plain dialect has none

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
    QString FCustomer; // who asks
    mutable QMutex FMutex;
    QSet<QByteArray> FChallenged; // requests that were asked for a login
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
    THTTPServer FServer; // last: it begins to listen at once
};
