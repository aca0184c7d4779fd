#pragma once

#include "Src/deliveries/supplier-files/DeliveryFile.h"

// What another pharmacy of the chain hands over, as a file in a package. Its name looks like
// artqnt_S(0000000041).aqf: the marker tells the kind of the goods, the brackets hold the number. The name of
// a file of controlled drugs also holds the number of their special form.
struct TCentralFile {
    QString Name;
    QString InvoiceNo; // empty where the name has no number
    std::optional<TDeliveryKind> Kind;
    QString KindName;
    QString SpecialFormNo;
    QDate SpecialFormDate;
};

TCentralFile DescribeCentralFile(const QString& Name);
