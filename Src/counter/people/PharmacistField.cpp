#include "Src/counter/people/PharmacistField.h"

#include "Src/core/users/Users.h"
#include "Src/counter/closing/Placard.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"

TPharmacistField::TPharmacistField()
{
    edPharmacistUIN->OnTyped = [this](const QString& UIN) { Take(UIN); };
    edPharmacistUIN->setToolTip("Въведете УИН на фармацевта на смяна в аптеката");
    edPharmacistUIN->setFixedWidth(fontMetrics().horizontalAdvance('0') * 14);
    FillRow(*lblPharmacistName);
    acSelectPharmacist->setToolTip("Избор на фармацевт");
    Lay({{edPharmacistUIN, lblPharmacistName, acSelectPharmacist}});
    setFocusProxy(edPharmacistUIN);
}

void TPharmacistField::ShowPharmacist(const QString& UIN)
{
    if (UIN == FUIN)
        return;
    FUIN = UIN;
    int UserID = -1;
    QString Name;
    lblPharmacistName->setText(!UIN.isEmpty() && FindUserByUIN(UIN, UserID, Name) ? Name : QString());
    edPharmacistUIN->Show(UIN);
}

void TPharmacistField::Take(const QString& UIN)
{
    ShowPharmacist(UIN);
    OnChanged(UIN);
}

void TPharmacistField::acSelectPharmacistExecute()
{
    edPharmacistUIN->Revert();
    if (const auto Picked = SelectPharmacist())
        Take(Picked->UIN);
}
