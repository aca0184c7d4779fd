#pragma once

#include <QTimer>

#include <functional>

class TDVReader;
class TDVWriter;
class TSaleDocument;

// Keeps an open sale in a file, so that it outlives a crash or a power cut. The file is replaced in one step
// at the workstation's interval and goes with this object. Behind what Write puts there stands the sale's
// EntryKey, so that a sale that did get stored is never offered again.
//
//     TAutoRecover Recovery{RecoveryFile("SaleAutoRecover.rci"), Sale, [this](TDVWriter& To) { Write(To); }};
class TAutoRecover {
public:
    TAutoRecover(QString FileName, TSaleDocument& Sale, std::function<void(TDVWriter&)> Write);
    ~TAutoRecover();

    void Save();
    void Stop() { FTimer.stop(); }

    // Fills the sale from the file that an interrupted run left. A damaged one raises a sentence.
    void Restore(const std::function<void(TDVReader&)>& Read);

private:
    QString FFileName;
    TSaleDocument& FSale;
    std::function<void(TDVWriter&)> FWrite;
    QTimer FTimer;
};

QString RecoveryFile(const QString& Name); // in the workstation's backup folder

// Is there a sale to go on with? A file whose sale has been stored is dropped, and that of a window that is
// open now doesn't count.
bool HasInterruptedSale(const QString& FileName);
void DropInterruptedSale(const QString& FileName);
