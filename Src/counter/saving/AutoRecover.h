#pragma once

#include "Src/core/Failures.h"

#include <QTimer>

#include <functional>
#include <optional>

class TDVReader;
class TDVWriter;
class TSaleDocument;

// Keeps an open sale in a file, so that it outlives a crash or a power cut. The file is replaced in one step
// at the workstation's interval, and removed with this object. Under Ordinance N-18 no sale is resumed, and
// none kept. After what Write puts into the file stands the sale's EntryKey, so that a sale that did get
// stored is never offered again.
//
//     TAutoRecover Recovery{RecoveryFile("SaleAutoRecover.rci"), Sale, [this](TDVWriter& To) { Write(To); }};
class TAutoRecover {
public:
    TAutoRecover(QString FileName, TSaleDocument& Sale, std::function<void(TDVWriter&)> Write);
    ~TAutoRecover();

    void Save();
    void Stop(); // for a sale that must not be resumed: nothing writes the file any more
    // Writes the file of this sale at once, for what must not be lost. Does nothing where none is kept.
    static void SaveNow(const TSaleDocument& Sale);

    // Fills the sale from the file that an interrupted run
    // has left. Raises a sentence when the file is damaged.
    void Restore(const std::function<void(TDVReader&)>& Read);

private:
    void SaveOrTellOnce();

    QString FFileName;
    TSaleDocument& FSale;
    std::function<void(TDVWriter&)> FWrite;
    QTimer FTimer;
    std::optional<TKeptOpenWork> FKept;
};

QString RecoveryFile(const QString& Name); // a file in the workstation's backup folder

// Whether there is an interrupted sale to go on with. A file whose sale has been stored is dropped, and that
// of a window that is open now doesn't count.
bool HasInterruptedSale(const QString& FileName);
void DropInterruptedSale(const QString& FileName);
