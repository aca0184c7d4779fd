#pragma once

#include "Library/exchange/ServiceClient.h"
#include "Platform/values/Currency.h"
#include "Platform/xml/XMLDocument.h"

#include <QDateTime>

// The service has heard the request and refuses it.
class EChainRefusal : public ENotDone {
public:
    EChainRefusal(const QString& Reason, const QByteArray& Answer) : ENotDone(Reason), Answer(Answer) {}

    const QByteArray Answer; // the whole reply
};

// Called inside a catch: raises the failure again, with what was being done
// before its message. It still tells whether that may have been carried
// out. An EAbort and a failure of the database travel on as they are.
[[noreturn]] void RaiseBehind(const QString& Failure);

// The values of an element, which are all attributes. A text that is no whole number reads as -1; an amount
// must be there, or the answer is worth nothing.
struct TChainValues {
    const TXMLNode& Node;

    QString Text(const QString& Name) const;
    int Integer(const QString& Name) const;
    double Number(const QString& Name) const; // raises without one
    Currency Amount(const QString& Name) const { return Currency(Number(Name)); }
    bool Flag(const QString& Name) const;

    QDateTime Written(const QString& Name) const; // the clock time as it stands there, whatever its offset
    QDateTime Local(const QString& Name) const;   // the same moment by the clock here
};

// The one place that spells values for the chain: 12.34, true, 2024-03-05T14:07:09.000+02:00. A missing date
// is written as the 30th of December 1899.
void SetValues(TXMLNode& Node, const QList<std::pair<const char*, QVariant>>& Attributes);

// An answer that the service has called OK: a document, or a few tags.
class TChainReply {
public:
    explicit TChainReply(const QByteArray& Answer);

    const QString Text;
    bool HasRoot() const { return FDocument.Root() != nullptr; }
    const TXMLNode& Root() const;           // raises where there is none
    QString Tag(const QString& Name) const; // the text of the first one, wherever it stands
    bool IsTrue(const QString& Name) const;

    // The root's elements of a name inside its container; none where that is missing.
    std::vector<TChainValues> List(const QString& Container, const QString& Name) const;

private:
    TXMLDocument FDocument;
};

// The chain's central service. A request is one call, goes out once, and raises what the service says.
//
//     const TChainReply Reply = TChainService(TChainService::EAccount::Store, "Изпращане на заявка...")
//                                   .Post({"pharmacyOrder", "order", StoreID}, Order);
class TChainService {
public:
    enum class EAccount { Loyalty, Store };

    // With WaitText the user sees after a moment what is waited for, and may give up. Failure stands before
    // the message of whatever goes wrong.
    explicit TChainService(EAccount Account, const QString& WaitText = {}, const QString& Failure = {});

    TChainReply Get(const QStringList& Path) const;
    TChainReply Post(const QStringList& Path, const TXMLDocument& Request) const;

private:
    TChainReply AskPlainly(const std::function<QByteArray(const TServiceClient&)>& Request) const;
    TChainReply Ask(const std::function<QByteArray(const TServiceClient&)>& Request) const;

    TServiceClient FClient;
    const QString FWaitText, FFailure;
};

// The pharmacy's number in a path, whose slashes divide it.
QStringList PharmacyPath(const QStringList& Before, const QStringList& After = {});

// A moment in a path: 05032024140709.
QString ChainPathTime(const QDateTime& Time);
