#pragma once

#include "Platform/values/Currency.h"

#include <QStringList>

// The fields of a device's reply, counted from 0. One that
// is missing or isn't what it should be raises EError.
class TReplyFields {
public:
    TReplyFields(const QString& Data, QChar Separator);

    const QString& Data() const { return FData; }
    const QStringList& All() const { return FFields; }
    int Size() const { return static_cast<int>(FFields.size()); }

    void Need(int Count) const;
    QString Text(int At) const;
    int Integer(int At) const;
    Currency Amount(int At) const;

private:
    QString FData;
    QStringList FFields;
};
