#pragma once

#include "Tests/Peers/fiscal/PseudoTerminal.h"

#include <QFile>

#include <thread>

// A till's cash register, which outlives the till's program. It writes every receipt into its journal before
// it answers the command that closed it.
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

// The tills go through all makes of device.
int DeviceTypeOf(int Till); // as the local settings number them
QString SerialNumberOf(int Till);

struct TJournalEntry {
    int Customer; // by the tokens; 0 without any
    Currency Total;
    int DocumentNo;
    QString UNP;
};
QList<TJournalEntry> ReadJournal(const QString& Folder);
bool HasReceipt(const QString& Folder, const QString& UNP, int Customer);

// Tells whose it is: under Ordinance N-18 the unique number, else the customer's.
QString KeyOfSale(const QString& UNP, int Customer);
