#pragma once

#include "Src/nzok-lists/files/ListWork.h"

// People whose insurance is interrupted, by their personal numbers: a line for each, mostly under three lines
// about the period, and with one behind them.
class TPersonRows : public TTextRows {
public:
    explicit TPersonRows(const QString& FileName); // raises for a file that is none of these

    bool Next() override;
    QString Text(const char*) const override { return FNumber; }

    QDate PeriodStart, PeriodEnd, KnownOn; // today without those lines

private:
    void ReadPeriod(QString Line);

    QString FNumber;
    qsizetype FFirst = 1, FLast;
};

TListWork VoidPatients(const QString& FileName);
