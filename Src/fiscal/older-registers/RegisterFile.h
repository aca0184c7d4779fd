#pragma once

#include "Platform/system/Process.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Errors.h"

#include <QStringList>

// The records of a receipt file, collected whole before anything is written. The file appears under its name
// only when it is complete, so the register's software never takes half a receipt.
class TRegisterFile {
public:
    enum TLastLine { Ended, Unended };

    void Add(const QString& Record);    // in Windows-1251
    void AddMIK(const QString& Record); // in the registers' own alphabet
    void Save(const QString& FileName, TLastLine LastLine) const;

private:
    QByteArrayList FRecords;
};

// The settings name these folders. The answer ends in a separator. Raises when there is no such folder.
QString TicketFolder();
QString DriverFolder();

// An amount in hundredths, filled with zeros to so many digits.
QString Stotinki(Currency Amount, int Digits);

QChar WorkstationDecimalSign();

// The cashier didn't want to wait for the maker's program any
// longer. Whether the receipt came out only the paper tells.
class EDriverStopped : public EError {
public:
    using EError::EError;
};

// How long, in ms, the maker's program may be busy before the cashier can stop it.
inline int DriverPatience = 15000;

// Runs the maker's program on a receipt file and waits for it. When it fails the file is removed: the cashier
// is told that nothing was printed, so nothing may print it later.
void RunRegisterDriver(const QString& ReceiptFile, const QStringList& Arguments, TWindowShow Show);

// Waits in the same way for a driver whose exit code says nothing of success, and answers that code.
int AwaitRegisterDriver(const QString& ReceiptFile, const QStringList& Arguments, TWindowShow Show,
                        const QString& Folder = {});
[[noreturn]] void FailRegisterDriver(const QString& ReceiptFile);
