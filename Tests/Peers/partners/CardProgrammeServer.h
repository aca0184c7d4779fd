#pragma once

#include "Tests/Peers/http/UserTokenGuard.h"

#include <QMap>
#include <QMutex>
#include <QStringList>

#include <atomic>
#include <vector>

// The service of a maker's card programme, in either dialect. It knows cards with what each may still buy,
// and products, whose list has a version. An order with the ID 0 is only weighed; a real one books its packs,
// and no sale counts twice. User "apteka" with the password "parola".
class TCardProgrammeServer {
public:
    enum class EDialect { Pfizer, Merz };
    enum class EFault {
        None,
        Silent, // takes the request and never answers
        Lost,   // does the work and hangs up
        Half,   // its answer breaks off in the middle
        Page,   // does the work; the answer is a page of some other server
    };
    struct TProduct {
        QString ID, Name, FundCode = {}, Barcode1 = {}, Barcode2 = {};
        bool IsActive = true;
    };
    struct TCard {
        bool IsActive = true;
        QString Discount = "1.5"; // off each pack, as it is written in the answer
        QMap<QString, int> Left;  // packs by product; any other is none of the card's
    };
    struct TItem {
        QString Product, Supplier;
        int Packs;
        double Price, Discount;
        bool operator==(const TItem&) const = default;
    };
    struct TOrder {
        int ID;
        QString Card;
        std::vector<TItem> Items;
    };

    explicit TCardProgrammeServer(EDialect Dialect, int Port = 0); // 0: any free one
    ~TCardProgrammeServer() { Fault = EFault::Lost; }

    int Port() const { return FServer.Port(); }
    QString Address() const { return FServer.Address() + "/api"; }

    std::atomic<EFault> Fault = EFault::None;

    // Work while the server answers nobody; answers what was done with it.
    template <typename TWork>
    auto Look(TWork Work)
    {
        const QMutexLocker Locked(&FMutex);
        return Work(*this);
    }

    QString Version = "7";
    std::vector<TProduct> Products;
    QMap<QString, TCard> Cards;
    std::vector<TOrder> Weighed, Orders;
    QMap<QString, double> Stock; // as it was last told
    QStringList Asked;           // the paths, in their order

private:
    struct TReply {
        QByteArray Code = "OK", Reason = "NO_ERROR", Content = {};
    };

    void Answer(const THTTPRequest& Request, QTcpSocket& Socket);
    QByteArray Serve(const THTTPRequest& Request);
    TReply ReplyTo(const QString& Operation, const QStringList& Path, const THTTPRequest& Request);
    TReply ListProducts(const QString& Known) const;
    TReply TellLimit(const QString& Card, const QString& Product, int Packs) const;
    TReply TakeOrder(const QByteArray& Text);
    TReply TakeStock(const QByteArray& Text);
    QByteArray Wrapped(const QString& Operation, const TReply& Reply) const;

    const EDialect FDialect;
    TUserTokenGuard FGuard{"apteka", "parola"};
    QMutex FMutex;
    THTTPServer FServer; // the last to come and the first to go
};
