#pragma once

#include "Tests/Peers/fiscal/PseudoTerminal.h"

#include <QFile>

#include <thread>

// A till's cash register, which goes on when the till's program is killed. It writes each receipt into its
// journal before it answers the command that has closed it.
class TRegister {
public:
    TRegister(int Till, const QString& Folder);
    ~TRegister();

    const QString& Port() const { return FTerminal.Path(); }

private:
    void WriteJournal();

    const std::unique_ptr<TSimulatedDevice> FDevice;
    TPseudoTerminal FTerminal;
    QFile FJournal;
    size_t FWritten = 0;
    std::thread FServing;
};

// The device of a till, as the local settings number them. The tills use all makes in turn.
int DeviceTypeOf(int Till); // as the local settings number them
QString SerialNumberOf(int Till);

struct TJournalEntry {
    int Customer; // by the tokens; 0 when there are none
    Currency Total;
    int DocumentNo;
    QString UNP;
};
QList<TJournalEntry> ReadJournal(const QString& Folder);
bool HasReceipt(const QString& Folder, const QString& UNP, int Customer);

// What tells the customer of a sale: the unique number under Ordinance N-18, otherwise the customer's number.
QString KeyOfSale(const QString& UNP, int Customer);
