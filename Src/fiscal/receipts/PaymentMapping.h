#pragma once

#include <QList>
#include <QString>

// The device's payment, and the text that an older register prints, for a payment type of the program.
struct TFDPaymentTypeMapping {
    int PaymentType = -1;
    int DeviceIndex = -1;
    QString Text = {};
};

// What this workstation maps, kept in fd_mapping.txt beside the program: "type;index;text" on each line. The
// first line of a type counts; without one, or without the file, the caller's default does.
struct TPaymentMappings {
    QList<TFDPaymentTypeMapping> Items;

    static TPaymentMappings Load();
    void Save() const;

    const TFDPaymentTypeMapping* Find(int PaymentType) const;
    int GetDevicePaymentIndex(int Default, int PaymentType) const;
    QString GetDevicePaymentText(const QString& Default, int MaxLength, int PaymentType) const;
};
