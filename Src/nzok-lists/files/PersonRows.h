#pragma once

#include "Src/nzok-lists/files/ListWork.h"

// People whose insurance is interrupted. The file has a line with the personal number of each. Mostly three
// lines about the period stand before these, and one after them.
class TPersonRows : public TTextRows {
public:
    explicit TPersonRows(const QString& FileName); // raises when the file is of another kind

    bool Next() override;
    QString Text(const char*) const override { return FNumber; }

    QDate PeriodStart, PeriodEnd, KnownOn; // today when the file has no lines about the period

private:
    void ReadPeriod(QString Line);

    QString FNumber;
    qsizetype FFirst = 1, FLast;
};

TListWork VoidPatients(const QString& FileName);
