#pragma once

#include "Src/customers/record/VeteranCategory.h"

#include <QString>

class TArticle;
class TCustomer;

// What the fund grants a patient under the veterans' scheme: the list from which he gets medicines, and the
// fund's share of their price. War invalids of less than 50 % get the same as people who suffered in a war.
class TEntitlement {
public:
    explicit TEntitlement(const TCustomer& Patient);

    QString Marker() const; // the second letter in the fund's codes of the patient's medicines
    QString MeantFor() const; // the patient's group as messages name it, such as "военноинвалидите"
    double Discount() const;
    bool Covers(const TArticle& Article) const;
    bool HasCertificateThatExpires() const;

private:
    bool IsLightInvalid() const;

    const TCustomer& FPatient;
    const TVeteranCategory FCategory;
};
