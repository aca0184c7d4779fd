#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>
#include <QMap>
#include <QStringList>

#include <functional>
#include <optional>

// What every simulated fiscal device keeps: the open receipt, the money, the clock and the paper. It allows
// only what may come next; the protocols around it only translate.
class TTill {
public:
    enum TMode { Closed, Sale, Storno, Service };

    // These answer false when the till doesn't allow it now.
    bool Open(TMode Mode, const QString& UNP);
    bool Sell(const QString& Name, const QString& Group, Currency Price, double Quantity);
    bool PrintText(const QString& Text);
    bool Pay(const QString& Code, std::optional<Currency> Amount); // without an amount: all that is left
    bool Cancel();
    bool Close();
    bool Report(bool Zeroing);
    bool MoveCash(Currency Amount);
    bool SetClock(const QDateTime& Time);
    bool PrintDuplicate();

    TMode Mode() const { return FMode; }
    bool IsFiscal() const { return FMode == Sale || FMode == Storno; }
    Currency Total() const { return FTotal; }
    Currency Paid() const { return FPaid; }
    Currency Cash() const { return FCash; }
    int Items() const { return FItems; }
    int DocumentNo() const { return FDocumentNo; }
    QDateTime Clock() const { return QDateTime::currentDateTime().addSecs(FClockAhead); }

    struct TReceipt {
        TMode Mode;
        QString UNP;
        Currency Total;
        int Items;
        QStringList Payments;
        QMap<QString, Currency> Paid;      // by the device's codes of payments
        QMap<QString, Currency> TaxGroups; // by the device's names of groups
    };
    const std::vector<TReceipt>& Receipts() const { return FReceipts; }

    QString RefusedPayment;   // the code of a type of payment that isn't programmed
    bool IsReportDue = false; // yesterday's report is missing, and without it no receipt opens

    // Gets each printed line.
    std::function<void(const QString& Line)> OnPaper;

private:
    void Print(const QString& Line) const;
    void PrintSum(const QString& Text, Currency Sum) const;

    TMode FMode = Closed;
    QString FUNP;
    QStringList FPayments;
    QMap<QString, Currency> FPaidBy, FTaxGroups;
    Currency FTotal, FPaid, FCash, FDay;
    int FItems = 0;
    int FDocumentNo = 0;
    qint64 FClockAhead = 0;
    std::vector<TReceipt> FReceipts;
};

// A sum in the form that devices print and answer.
QString Money(Currency Sum);
