#pragma once

#include <QDate>
#include <QStringList>

enum TProductCodeSchema { pcsUnknown, pcsPPN, pcsGS1, pcsGTIN };

// What a pack shall become. The numbers are stored.
enum TProductState {
    psUnknown,
    psActive,
    psSupplied,
    psStolen,
    psSample,
    psExported,
    psFreeSample,
    psLocked,
    psDestroyed,
    psCheckedOut,
    psExpired,
    psRecalled,
    psWithdrawn
};

// One pack, by the four values of its code, each exactly as it stands there.
struct TProductInfo {
    QString ProductCode;
    QString Serial;
    QString Batch;
    QString ExpiryDate; // YYMMDD
    TProductCodeSchema ProductCodeSchema = pcsUnknown;
    TProductState ProductState = psUnknown;

    QStringList Key() const { return {ProductCode, Serial, Batch, ExpiryDate}; } // the same for the same pack
    bool operator==(const TProductInfo&) const = default;
};

// The name that the verification system has for the schema.
QString ProductCodeSchemaName(TProductCodeSchema Schema);
TProductCodeSchema ProductCodeSchemaFromName(const QString& Name);
QString ProductStateName(TProductState State);

// Day 00 is the last of its month. Invalid for a text that is no date.
QDate DecodeGS1Date(const QString& YYMMDD);
