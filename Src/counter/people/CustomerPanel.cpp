#include "Src/counter/people/CustomerPanel.h"

#include "Src/core/Messages.h"
#include "Src/customers/record/Customer.h"
#include "Src/settings/AppGeneralOptions.h"

TCustomerPanel::TCustomerPanel(TCustomer& Customer, TPersonRules Rules, QWidget* Papers)
    : Patient(new TPatientField(Customer, std::move(Rules))), FPapers(Papers)
{
    setFocusProxy(Patient);
    if (Papers) {
        for (QWidget* Detail : findChildren<TDVObjectEdit*>())
            Detail->hide();
        Lay({{"Име / баркод / ЕГН:", Patient}, {Papers}});
        return;
    }
    BindControls(*this, &Customer);
    if (ReadScannedCodes)
        ReadScannedCodes(*edCustomerBarcode);
    edCustomerDiscount->OnConvert = ReadDiscount;
    TLayoutRow Card = {"Станд. отстъпка:", edCustomerDiscount, "%"};
    if (GeneralOptions->HideBarcodeCustomersInF1DirectSale())
        edCustomerBarcode->hide();
    else
        Card.insert(Card.end(), {"Баркод:", edCustomerBarcode});
    Lay({
        {"Име / баркод:", Patient},
        {"Адрес:", edCustomerAddress},
        Card,
        {"Диагнози:", edCustomerDiagnosis, "Сем. положение:", edCustomerSocialStatus,
         "Деца:", edCustomerNumberOfChildren},
    });
}

void TCustomerPanel::AllowChanges(bool IsSaleOpen, bool Details, bool Discount)
{
    Details = Details && IsSaleOpen;
    if (FPapers)
        setEnabled(IsSaleOpen);
    for (TAction* Action : {Patient->acSelectCustomer, Patient->acEditCustomer, Patient->acAddCustomer})
        Action->setEnabled(IsSaleOpen);
    for (QWidget* Field : {edCustomerAddress, edCustomerBarcode, edCustomerSocialStatus,
                           edCustomerNumberOfChildren, edCustomerDiagnosis})
        Field->setEnabled(Details);
    edCustomerDiscount->setEnabled(Details && Discount);
}

QVariant ReadDiscount(const QString& Typed)
{
    bool IsNumber = true;
    const Currency Percent = Typed.trimmed().isEmpty() ? 0 : Currency::FromString(Typed, &IsNumber);
    if (!IsNumber || Percent > 100 || Percent < -1000)
        throw EError(QString("\"%1\" не е отстъпка. Въведете процент до 100.").arg(Typed.trimmed()));
    return Percent.ToDouble();
}
