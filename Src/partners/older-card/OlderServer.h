#pragma once

#include "Library/exchange/ComponentStream.h"

#include <QDateTime>

class TServiceWait;

const TComponentProtocol& OlderProgrammeProtocol();

// The server of Pfizer's older card programme, asked while the user waits. What it refuses raises a sentence.
class TOlderProgrammeServer {
public:
    static inline int Port = 3054;

    explicit TOlderProgrammeServer(TServiceWait& Wait) : FWait(Wait) {}

    void Login() const;
    QString Download(const QString& List) const; // "Nom", "Blocked" or "QuantityLimits": rows in XML
    void ConfirmUpdate(const QDateTime& Moment) const;

    struct TPeriod {
        QDateTime Start, End;
    };
    std::optional<TPeriod> DueReport() const;
    QDateTime SendReport(const TPeriod& Period, const QString& Text) const; // when the server took it

private:
    TComponent Ask(const QString& Operation, const QVariantHash& Values = {},
                   bool NeedsWholeBlock = false) const;

    TServiceWait& FWait;
};
