#pragma once

#include "Platform/values/Currency.h"

#include <QDate>
#include <QStringList>

class TIzpisvane;

// Writes goods that leave the pharmacy as a supplier's file, of which the receiver makes his delivery without
// typing. Such a file counts whole packs.
class TDeliveryFileWriter {
public:
    struct TLot {
        int ArticleID;
        QString ArticleName;
        int Quantity; // in atomic units
        int PackFactor;
        QString AtomicMeasureName;
        Currency ListPrice; // this and the next are for a pack, without VAT
        Currency Price;
        QDate ExpiryDate;
        QString ParcelNo;
        QString CertificateNo;
        Currency SalePrice;
    };

    void Add(const TLot& Lot);
    QStringList Save(const QString& FileName) const; // warns where packs were rounded up

private:
    QByteArray FRecords;
    QStringList FBrokenPacks;
};

QStringList ExportToDeliveryFile(const TIzpisvane& Document, const QString& FileName);
