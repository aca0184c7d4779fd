#include "Src/counter/people/PatientField.h"

#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/counter/closing/Placard.h"
#include "Src/customers/Customers.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"

TPatientField::TPatientField(TCustomer& Customer, TPersonRules Rules)
    : FCustomer(Customer), FRules(std::move(Rules))
{
    edCustomerName->OnTyped = [this](const QString& Text) { Typed(Text); };
    acSelectCustomer->setToolTip("Избор на клиент");
    acEditCustomer->setToolTip("Редакция на клиент");
    acAddCustomer->setToolTip("Нов клиент");
    acEditCustomer->Right = acAddCustomer->Right = raCustomers;
    Lay({{edCustomerName, SideButton(acSelectCustomer), SideButton(acEditCustomer),
          SideButton(acAddCustomer)}});
    setFocusProxy(edCustomerName);
}

void TPatientField::Refresh()
{
    const bool IsVeteran = FCustomer.ID() > DefaultCustomerID && FCustomer.IsVeteran();
    edCustomerName->Show(FCustomer.Name());
    SetTextColour(*edCustomerName, IsVeteran ? QColor(Qt::red) : palette().color(QPalette::Text));
    edCustomerName->setToolTip(IsVeteran
                                   ? "Клиентът е ветеран! Общата отстъпка в продажбата ще бъде приравнена на "
                                     "тази, която е зададена на клиента, ако е прод. е с рецепта!"
                                   : TypedCustomerHint);
}

void TPatientField::Load(int ID)
{
    if (!FCustomer.Load(ID))
        throw ECustomerDeleted();
    Refresh();
    CheckGDPRConsent();
}

void TPatientField::Typed(const QString& Text)
{
    if (!FRules.Find(Text) && !FRules.Unknown(Text))
        return;
    Refresh();
    CheckGDPRConsent();
    Changed();
}

void TPatientField::Changed()
{
    Refresh();
    OnChanged();
}

void TPatientField::CheckGDPRConsent()
{
    if (HasRight(raCustomers) && WantsToRecordConsent(FCustomer))
        Edit();
}

bool TPatientField::Edit()
{
    if (!FCustomer.EditWithDialog(window()))
        return false;
    LogGDPREvent(GetCurrentUserID(), FCustomer.ID(), gaChanged);
    return true;
}

void TPatientField::acSelectCustomerExecute()
{
    edCustomerName->Revert();
    int ID = FCustomer.ID();
    if (!FRules.Select(ID) || ID == FCustomer.ID())
        return;
    Load(ID);
    Changed();
    OnChosen();
}

void TPatientField::acEditCustomerExecute()
{
    if (CommitFocused() && Edit())
        Changed();
}

void TPatientField::acAddCustomerExecute()
{
    edCustomerName->Revert();
    TCustomer Added;
    if (!Added.AddWithDialog(window()))
        return;
    LogGDPREvent(GetCurrentUserID(), Added.ID(), gaCreated);
    FCustomer.Load(Added.ID());
    Changed();
}

bool WantsToRecordConsent(const TCustomer& Customer)
{
    return !Customer.HasRequiredGDPRAgreement() &&
           Confirm(
               "За избрания клиент не е отбелязано дадено съгласие за \r\nпредоставяне на лични данни!\r\n"
               "Според регламент на ЕС за защита на личните данни \r\n"
               "(GDPR - General Data Protection Regulation) \r\n"
               "трябва да получите писменото съгласие на клиента.\r\n"
               "Желаете ли да редактирате данните на клиента?");
}
