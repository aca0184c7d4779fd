#pragma once

#include "Platform/values/Currency.h"

#include <QDate>
#include <QStringList>

class TIzpisvane;

// Writes goods that leave the pharmacy as a supplier's file, from which their receiver makes his delivery
// without typing. Such a file knows only whole packs.
class TDeliveryFileWriter {
public:
    struct TLot {
        int ArticleID;
        QString ArticleName;
        int Quantity; // in atomic units
        int PackFactor;
        QString AtomicMeasureName;
        Currency ListPrice; // of a pack, without VAT, as is the next
        Currency Price;
        QDate ExpiryDate;
        QString ParcelNo;
        QString CertificateNo;
        Currency SalePrice;
    };

    void Add(const TLot& Lot);
    QStringList Save(const QString& FileName) const; // the lines of a warning, where packs were rounded up

private:
    QByteArray FRecords;
    QStringList FBrokenPacks;
};

QStringList ExportToDeliveryFile(const TIzpisvane& Document, const QString& FileName);
