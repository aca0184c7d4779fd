#pragma once

#include <QDate>
#include <QList>
#include <QString>

// A scanned pack, or what else was given of one batch.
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

// For the fund's monthly report: what a sale gave of an article, divided among the packs that were scanned
// and, for the rest, its lots.
QList<TSoldPack> BuildSaleEMVSPackList(int SaleID, int ArticleID);

// Does the report of that day carry such lists?
bool IsNHIFReportEMVSInfoDate(QDate Date);
