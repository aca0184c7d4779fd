#pragma once

#include <QByteArray>
#include <QDate>
#include <QList>
#include <QMap>
#include <QSet>

#include <atomic>

class TXMLNode;

// What the sample pharmacy has registered with.
struct TSampleSespaUser {
    static constexpr char RegNo[] = "AP-22-0301", ClientID[] = "tavorin-22", ClientSecret[] = "k7Qv2",
                          Name[] = "apteka22", Password[] = "m4Xe9";
};

// The drug agency behind the gateway. It keeps each transaction, and what is left of it, in packs. A number
// of the pharmacy's that it knows gets its first answer again, until that transaction was taken back whole.
// It refuses to take back more than is left or what it doesn't know, and an empty day on which something
// moved.
class TDrugAgency {
public:
    TDrugAgency();

    // Each adds its answer to the root of the reply, or raises its refusal.
    using TAnswer = void (TDrugAgency::*)(const TXMLNode& Request, TXMLNode& Reply);
    void Answer(const QByteArray& Path, const QByteArray& Request, TXMLNode& Reply);
    static QList<QByteArray> Paths();

    // It does what the next request asks for, and nobody gets the answer. Waits for so many requests before.
    std::atomic<int> LosesAnswerAfter = -1;
    bool TakeLostAnswer() { return FAnswerIsLost.exchange(false); }
    std::atomic<bool> RefusesStornos = false;
    static constexpr int MostPacks =
        100000; // that one transaction may have; more is refused with its whole package

    struct TTransaction {
        QString ID;
        qint64 ActorNo = 0;
        QString DrugCode;
        QDate Day;
        int Type = 0;
        QString BatchNo;
        double Packs = 0, Left = 0; // below 0 for what went out
    };
    const QList<TTransaction>& Transactions() const { return FTransactions; }
    QMap<QString, double> Stock() const; // packs by product, without those of which nothing is left
    const QSet<QDate>& EmptyDays() const { return FEmptyDays; }
    int Requests = 0; // that change its register

    struct TProduct {
        QString Code, FundCode = {}, Name = {}, ProductCode = {};
        bool IsActive = true;
    };
    QList<TProduct> Products;

private:
    void TakeTransactions(const TXMLNode& Request, TXMLNode& Reply);
    void TakeBack(const TXMLNode& Request, TXMLNode& Reply);
    void TakeEmptyDay(const TXMLNode& Request, TXMLNode& Reply);
    void ListProducts(const TXMLNode& Request, TXMLNode& Reply);
    void ListWholesalers(const TXMLNode& Request, TXMLNode& Reply);
    void ListRecipients(const TXMLNode& Request, TXMLNode& Reply);
    void Register(const TXMLNode& Sent, TXMLNode& Answer);

    QList<TTransaction> FTransactions;
    QMap<qint64, qsizetype> FByActorNo;
    QSet<QDate> FEmptyDays;
    std::atomic<bool> FAnswerIsLost = false;
};
