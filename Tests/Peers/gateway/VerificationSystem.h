#pragma once

#include "Platform/xml/XMLNode.h"

#include <QHash>
#include <QMutex>
#include <QStringList>

// The national verification system behind the gateway. Every pack is active at first, except for those whose
// serial number begins with SOLD (supplied elsewhere), RECALL (recalled) or FAKE (unknown, which raises an
// alert). A pack is supplied only once. A bulk request is carried out at once, but its results are "still
// being processed" at first.
class TVerificationSystem {
public:
    struct TCommand {
        QString Type;
        QHash<QString, QString> Attributes; // those of the command and of its server options
        QList<QHash<QString, QString>> Products;
    };

    void Answer(const TXMLNode& Command, TXMLNode& Reply);

    QString StateOf(const QString& ProductCode, const QString& Serial);
    QList<TCommand> Received(const QString& Type);
    QStringList Refused(); // the serial numbers of packs whose state didn't allow a request
    void ForgetResults();  // as if the results had expired

    std::atomic<int> PollsBeforeResults = 1;

private:
    using TProduct = QHash<QString, QString>;
    struct TBulk {
        TXMLNode Results{TXMLNode::EKind::Element, "pack_operations_info"};
        int Polls = 0;
    };

    QString& State(const TProduct& Product);
    void Operate(const TProduct& Product, const QString& Target, TXMLNode& Results);

    QMutex FMutex;
    QList<TCommand> FReceived;
    QHash<QStringList, QString> FStates;
    QHash<QString, TBulk> FBulks;
    QStringList FRefused;
};
