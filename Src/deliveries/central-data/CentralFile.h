#pragma once

#include "Src/deliveries/supplier-files/DeliveryFile.h"

// What another pharmacy of the chain hands over, as a file in a package. It is called like
// artqnt_S(0000000041).aqf: the marker tells the kind of its goods, the brackets hold the number. A file of
// controlled drugs also names the special form in its name.
struct TCentralFile {
    QString Name;
    QString InvoiceNo; // empty where the name has no number
    std::optional<TDeliveryKind> Kind;
    QString KindName;
    QString SpecialFormNo;
    QDate SpecialFormDate;
};

TCentralFile DescribeCentralFile(const QString& Name);
