#pragma once

#include "Src/customers/record/VeteranCategory.h"

#include <QString>

class TArticle;
class TCustomer;

// What the fund grants a patient under the veterans' scheme: which of its lists is his, and how much of the
// price it takes over. A war invalid of less than 50 % gets what those get who suffered in a war.
class TEntitlement {
public:
    explicit TEntitlement(const TCustomer& Patient);

    QString Marker() const;   // the second letter in the fund's codes of his medicines
    QString MeantFor() const; // "военноинвалидите"
    double Discount() const;
    bool Covers(const TArticle& Article) const;
    bool HasCertificateThatExpires() const;

private:
    bool IsLightInvalid() const;

    const TCustomer& FPatient;
    const TVeteranCategory FCategory;
};
