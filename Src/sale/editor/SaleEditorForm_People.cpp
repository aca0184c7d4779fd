#include "Src/sale/editor/SaleEditorForm.h"

#include "Library/messages/MessageDialogs.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Users.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/people/CustomerPanel.h"
#include "Src/counter/people/DoctorField.h"
#include "Src/counter/people/PharmacistField.h"
#include "Src/sale/entry/ArticleNotes.h"
#include "Src/sale/entry/SaleDiscounts.h"
#include "Src/settings/AppGeneralOptions.h"

void TSaleEditorForm::SetUpPeople()
{
    TPatientField& Patient = *panCustomerDetails->Patient;
    Patient.OnChanged = [this] {
        ApplyCustomerDiscounts();
        CustomerChanged();
    };
    Patient.OnChosen = [this] { FAddOns.Tell(&TSaleAddOn::CustomerChosen); };
    Patient.acAddCustomer->setVisible(FMay.Customers &&
                                      AppOptions->AdvancedOptions()->UseNewTypeSearchCustomerDirectSale());
    panCustomerDetails->edCustomerDiscount->OnValueChanged = [this](const QVariant&, const QVariant&) {
        ApplyCustomerDiscounts();
        Refresh();
    };
    FDoctor->OnChanged = [this] { DoctorChanged(); };
    FPharmacist->OnChanged = [this](const QString& UIN) { FSale.SetPharmacistUIN(UIN); };
    edPrescriptionNo->OnValueChanged = [this](const QVariant&, const QVariant&) { CheckPrescriptionNo(); };
}

void TSaleEditorForm::SetCustomer(int ID)
{
    panCustomerDetails->Patient->Load(ID);
    CustomerChanged();
}

void TSaleEditorForm::CustomerChanged()
{
    const TCustomer& Customer = FSale.Customer;
    if (!IsPaymentOpen()) { // only the invoice of a closed sale can still change
        FSale.SetModified(true);
        return Refresh();
    }
    ApplyReceiptRule();
    FRules.CustomerBrings(FSale);
    FSale.SetPatientAge(Customer.GetPatientAge());
    FSale.SetModified(true);
    const bool HasStatistics = AppOptions->AdvancedOptions()->ShowCustomerStatistics() && Customer.HasCard();
    FNotes->Note(TArticleNotes::Customer, HasStatistics ? Customer.GetPurchaseStatisticsText() : QString());
    Refresh();
    FAddOns.Tell(&TSaleAddOn::CustomerSet);
}

// Some groups of veterans are served without the receipt that everybody else must get.
void TSaleEditorForm::ApplyReceiptRule()
{
    const bool MaySkip =
        FSale.Customer.IsVeteran() &&
        IsTrue(GetQueryValue("SELECT SKIP_REQ_TICKET_PRINT FROM VETERAN_GROUP WHERE ID = :ID",
                             {{"ID", FSale.Customer.VeteranGroupID()}})
                   .toString());
    const bool IsRequired = GeneralOptions->PRINT_TICKET_REQUIRED() && !MaySkip;
    FCanPrintTicket = AppOptions->IsCashRegisterConnected() && !IsRequired;
    if (IsRequired || (MaySkip && FSale.IsVeteranSale()))
        cbPrintTicket->setChecked(IsRequired);
}

void TSaleEditorForm::ApplyCustomerDiscounts()
{
    if (!IsMoneyEditable())
        return;
    TAppAdvancedOptions& Options = *AppOptions->AdvancedOptions();
    if (Options.ShowSaleItemsDiscountChangeWarning() && FSale.Items.Count() > 0) {
        int Remembered = NotRemembered;
        MessageDlgDontShowAgain(
            "Внимание: при промяна на клиента, отстъпките в продажните позиции ще бъдат актуализирани.",
            Remembered);
        Options.SetShowSaleItemsDiscountChangeWarning(Remembered == NotRemembered);
    }
    ApplyDefaultDiscounts(FSale);
}

void TSaleEditorForm::SetDoctor(int ID)
{
    FDoctor->SetDoctorByID(ID);
}

void TSaleEditorForm::DoctorChanged()
{
    if (FSale.Doctor.ID() >= 0) {
        if (FSale.IsNew())
            FSale.AssignNextPrescriptionNo();
        if (FSale.PharmacistUIN().isEmpty())
            FSale.SetPharmacistUIN(GetLastPharmacistUINOfCurrentUser());
    }
    if (IsEditable())
        FRules.DoctorBrings(FSale);
    FSale.SetModified(true);
    Refresh();
}

void TSaleEditorForm::CheckPrescriptionNo()
{
    if (FSale.PrescriptionNo() < 1)
        return;
    if (const std::optional<QDateTime> Used = FSale.PrescriptionNoUsedOn())
        ShowErrorFmt("В базата данни вече съществува обслужена рецепта с номер %u от дата %s",
                     {FSale.PrescriptionNo(), FormatDateTime("dd.mm.yyyy", *Used)});
}
