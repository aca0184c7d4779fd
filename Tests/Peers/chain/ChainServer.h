#pragma once

#include "Platform/xml/XMLDocument.h"
#include "Tests/Peers/chain/AvailabilityService.h"
#include "Tests/Peers/http/UserTokenGuard.h"

#include <QMap>
#include <QMutex>

// The chain's central server: the loyalty programme, partners' orders, and orders between the pharmacies and
// the central store. It lets in only callers with a fresh token of the right user, books each sale and each
// issue once, and refuses what a real one would. It can be told to fail.
class TSimulatedChain {
public:
    explicit TSimulatedChain(int Port = 0); // 0: any free port
    ~TSimulatedChain() { Fault = EFault::Dead; }

    int Port() const { return FServer.Port(); }

    enum class EFault {
        None,
        Dead,   // hangs up before it has done anything
        Silent, // takes the request and never answers
        Lost,   // does the work and hangs up
        NoXML,  // answers with a page of some other server
        Empty,  // this and the next two do the work, and answer nothing that can be read
        Cut,
        Encoded, // answers in two bytes a letter, without declaring it
    };
    static inline const QStringList FaultNames{"none",  "dead",  "silent", "lost",
                                               "noxml", "empty", "cut",    "encoded"};
    std::atomic<EFault> Fault = EFault::None;

    struct TCard {
        bool IsActive;
        double Points;
        double Spent = 0;
    };
    struct TOrder {
        int Store, DelType;
        QString Remark;
        QMap<int, int> Quantities; // by article
        int Status = 1;            // 2 processed, 3 rejected
        int DeliveryID = -1;       // the delivery that it has become at the pharmacy
    };
    struct TPartnerOrder {
        QList<std::pair<int, int>> Packs; // article and packs; an article may occur twice
        int Status = 0;                   // the result that the pharmacy has reported
        int SaleID = -1;
    };

    std::function<void()> OnAsked; // runs in the server's thread, while the client waits

    // Runs Work while the server answers nobody, and returns its result.
    template <typename TWork>
    auto Look(TWork Work)
    {
        const QMutexLocker Locked(&FMutex);
        return Work(*this);
    }

    QMap<QString, TCard> Cards{{"7700000012", {true, 120}}, {"7700000024", {false, 40}}};
    QMap<int, TOrder> Orders;
    QMap<int, TPartnerOrder> PartnerOrders{{501, {{{1, 2}, {2, 1}}}}};
    QMap<int, int> Stock{{1, 40}, {2, 0}, {5, 7}}; // the central store's, by article
    TAvailabilityService Availability;
    QList<int> SalesWithPoints() const; // their IDs at the pharmacy
    QStringList Asked;                  // the paths of all requests, in their order
    QByteArray LastBody;

private:
    using TService = std::function<void(const QStringList& Path, const TXMLNode* Request, TXMLNode& Reply)>;

    void Answer(const THTTPRequest& Request, QTcpSocket& Socket);
    QByteArray Serve(const THTTPRequest& Request);
    void ServeLoyalty();
    void ServeOrders();
    void ServePartners();
    int EventOf(const QString& Kind, const QString& ID, bool& IsNew);

    QMap<QString, TService> FServices; // by the first words of their paths
    QMap<QString, int> FEvents;
    TUserTokenGuard FLoyalty{"loyalty", "l0yal"}, FStore{"store", "st0re"};
    QMutex FMutex;
    THTTPServer FServer; // declared last, since its thread uses the others
};
