#pragma once

#include <QDate>
#include <QHash>
#include <QList>
#include <QString>

class TTransaction;

// A scanned pack, or the rest that was given of one batch.
struct TSoldPack {
    int PackID = -1;
    QString ProductCode;
    QString SerialNumber;
    QString BatchID;
    QString ExpiryDate; // YYMMDD
    QString BarcodeText;
    int GivenQuantity = 0; // in atomic units
    int DeliveryItemID = -1;
};

// Tells the fund's monthly report what each sale gave of an article, divided among the packs that were
// scanned and, for the rest, its lots. The lots tell what the sale took of the article, with their batches,
// in the order of its lines.
class TScannedPacks {
public:
    TScannedPacks(TTransaction& Transaction, QDate First, QDate Last); // of the fund's prescriptions

    QList<TSoldPack> Divide(int SaleID, int ArticleID, int PackSize, QList<TSoldPack> Lots) const;

private:
    QHash<std::pair<int, int>, QList<TSoldPack>> FPacks; // by sale and article
};

// Does the report of that day carry such lists?
bool IsNHIFReportEMVSInfoDate(QDate Date);
