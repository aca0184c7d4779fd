#pragma once

#include "Src/fiscal/documents/PaymentTypes.h"

#include <QList>
#include <QString>

// What a payment type of the program becomes: the device's
// payment, and the text that an older register prints.
struct TFDPaymentTypeMapping {
    TPaymentType PaymentType = ptCash;
    int DeviceIndex = -1;
    QString Text = {};
};

// What this workstation maps, kept in fd_mapping.txt beside the program:
// "type;index;text" on each line. The first line of a type counts. A type
// without a line gets the caller's default, and so do all without the file.
struct TPaymentMappings {
    QList<TFDPaymentTypeMapping> Items;

    static TPaymentMappings Load();
    void Save() const;

    const TFDPaymentTypeMapping* Find(TPaymentType PaymentType) const;
    int GetDevicePaymentIndex(int Default, TPaymentType PaymentType) const;
    QString GetDevicePaymentText(const QString& Default, int MaxLength, TPaymentType PaymentType) const;
};
