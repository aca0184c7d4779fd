#pragma once

#include "Tests/Peers/http/UserTokenGuard.h"

#include <QMap>
#include <QMutex>
#include <QStringList>

#include <atomic>
#include <vector>

// The service of a maker's card programme, in either dialect. It knows cards with what each may still buy,
// and products, whose list has a version. An order with the ID 0 only asks for the discounts; other orders
// book their packs, each sale once. User "apteka", password "parola".
class TCardProgrammeServer {
public:
    enum class EDialect { Pfizer, Merz };
    enum class EFault {
        None,
        Silent, // takes the request and never answers
        Lost,   // does the work and hangs up
        Half,   // sends only half of its answer
        Page,   // does the work, and answers with a page of some other server
    };
    struct TProduct {
        QString ID, Name, FundCode = {}, Barcode1 = {}, Barcode2 = {};
        bool IsActive = true;
    };
    struct TCard {
        bool IsActive = true;
        QString Discount = "1.5"; // off each pack, as the answer writes it
        QMap<QString, int> Left;  // packs by product; the card can't buy other products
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

    explicit TCardProgrammeServer(EDialect Dialect, int Port = 0); // 0: any free port
    ~TCardProgrammeServer() { Fault = EFault::Lost; }

    int Port() const { return FServer.Port(); }
    QString Address() const { return FServer.Address() + "/api"; }

    std::atomic<EFault> Fault = EFault::None;

    // Runs Work while the server answers nobody, and returns its result.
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
    QMap<QString, double> Stock; // as the pharmacy has told it last
    QStringList Asked;           // the paths of all requests, in their order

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
    THTTPServer FServer; // declared last, since its thread uses the others
};
