#pragma once

#include <QByteArray>
#include <QDate>
#include <QList>
#include <QMap>
#include <QSet>

#include <atomic>

class TXMLNode;

// The user by which the sample pharmacy is registered.
struct TSampleSespaUser {
    static constexpr char RegNo[] = "AP-22-0301", ClientID[] = "tavorin-22", ClientSecret[] = "k7Qv2",
                          Name[] = "apteka22", Password[] = "m4Xe9";
};

// The drug agency behind the gateway. It keeps each transaction, and how many packs of it haven't been taken
// back. A transaction number that it knows already gets its first answer again, until that transaction was
// taken back whole. It refuses to take back more than is left or what it doesn't know, and to register a day
// as empty on which something moved.
class TDrugAgency {
public:
    TDrugAgency();

    // Adds the answer to the root of the reply, or raises the refusal.
    using TAnswer = void (TDrugAgency::*)(const TXMLNode& Request, TXMLNode& Reply);
    void Answer(const QByteArray& Path, const QByteArray& Request, TXMLNode& Reply);
    static QList<QByteArray> Paths();

    // After so many requests it carries one out, but its answer is lost. -1: never.
    std::atomic<int> LosesAnswerAfter = -1;
    bool TakeLostAnswer() { return FAnswerIsLost.exchange(false); }
    std::atomic<bool> RefusesStornos = false;
    static constexpr int MostPacks = 100000; // in one transaction; with more, the whole package is refused

    struct TTransaction {
        QString ID;
        qint64 ActorNo = 0;
        QString DrugCode;
        QDate Day;
        int Type = 0;
        QString BatchNo;
        double Packs = 0, Left = 0; // below 0 when goods went out
    };
    const QList<TTransaction>& Transactions() const { return FTransactions; }
    QMap<QString, double> Stock() const; // packs by product; products without any are left out
    const QSet<QDate>& EmptyDays() const { return FEmptyDays; }
    int Requests = 0; // how many requests have changed its register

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
