#include "Src/customers/windows/CustomersPatientsInvoicesNomDetailForm.h"

#include "Src/core/users/UserRights.h"
#include "Src/customers/documents/CustomerFilesForm.h"

std::function<bool(TCustomer& Customer)> SearchSespaRecipient;

bool TCustomer::AddWithDialog(QWidget* Owner)
{
    return TCustomersPatientsInvoicesNomDetailForm(*this, true, Owner).ShowModal() == mrOk;
}

bool TCustomer::EditWithDialog(QWidget* Owner)
{
    return TCustomersPatientsInvoicesNomDetailForm(*this, false, Owner).ShowModal() == mrOk;
}

TCustomersPatientsInvoicesNomDetailForm::TCustomersPatientsInvoicesNomDetailForm(TCustomer& Customer,
                                                                                 bool IsAdding,
                                                                                 QWidget* Owner)
    : TCustomerForm("Данни за клиента", Customer, Owner)
{
    if (IsAdding)
        ForgetStoredRows();
    TLayoutRows General{
        {"Име :", edName},
        {"Адрес :", edAddress},
        {"Отстъпка :", edDiscount, "%"},
        {"Баркод :", edBarcode, acGenerateBarcode},
    };
    for (const TLayoutRows& More : {MoreRows(), ConsentRows()})
        General.insert(General.end(), More.begin(), More.end());
    LayPages({
        {"Общи данни", General},
        {"Данни по НЗОК",
         {
             {"Телефон :", edTel},
             {"ЕГН :", edEGN, acBirthDate},
             {"Баркод на рецепт. книжка:", edBarcodeBook},
             {"Отстъпка :", edDiscountNZOK, "%"},
             {"Майчинство :", cbMaternity},
             {"Номер на рецепт. книжка:", edBookletNo},
             {acProtocols, acDiseases, acDocuments},
         }},
        {"Данни за фактура", InvoiceRows()},
        {"Данни за ЗЗОЛ от ЕС", ForeignerRows()},
        {"Доп информация", VeteranRows()},
        {"Данни СЕСПА", {{"Пощенски код :", edPostCode, acSearchSespa}}},
    });
    edName->setFocus();
    GuardVeteranEdits();

    edDiscount->setEnabled(HasRight(raDiscountCustomers));
    edDiscountNZOK->setEnabled(HasRight(raDiscountCustomers));
    acDocuments->OnUpdate = [this] { acDocuments->setEnabled(FCopy.ID() != -1); };
    acSearchSespa->setToolTip("Търсене на информация за получатели в номенклатури СЕСПА");
    if (!SearchSespaRecipient)
        acSearchSespa->SetMissing("Номенклатурите на СЕСПА не са налични.");
}

// Gives these fields their value back when the user empties them. A wrong value keeps him in the field.
void TCustomersPatientsInvoicesNomDetailForm::GuardVeteranEdits()
{
    const auto Guard = [](TDVObjectEdit* Edit, const QString& Refusal) {
        Edit->OnConvert = [Edit, Refusal](const QString& Text) {
            if (Text.isEmpty())
                return Edit->Value();
            const QVariant Value = TextToValue(Text, Edit->EditDataType, Edit->Value());
            if (Text.trimmed().isEmpty() || (Edit->EditDataType == etFloat && Value.toDouble() < 0))
                throw EError(Refusal);
            return Value;
        };
    };
    const QString NoNumber =
        "Не сте въвели номер на %1 за ветерана!\nНе може да продължите без да го коригирате!";
    Guard(edVeteranDiscount,
          "Не сте въвели отстъпка за ветерана!\nНе може да продължите без да я коригирате!");
    Guard(edDisabPercent, "Невалидна стойност за процент намалена работоспособност!");
    Guard(edVeteranBookletNo, NoNumber.arg("рецепт. книжка"));
    Guard(edTelkNo, NoNumber.arg("решение на ТЕЛК"));
    Guard(edVetCertificateNo, NoNumber.arg("удост. документ"));
}

QString TCustomersPatientsInvoicesNomDetailForm::Validate()
{
    const QString Faulty = FCopy.IsPatient() ? FCopy.ValidatePatient() : FCopy.Validate();
    if (Faulty == "VeteranGroupID")
        TakeVeteranGroup();
    return Faulty;
}

void TCustomersPatientsInvoicesNomDetailForm::acDocumentsExecute()
{
    TCustomerFilesForm(FCopy.Name(), FCopy.ID(), this).ShowModal();
}

void TCustomersPatientsInvoicesNomDetailForm::acSearchSespaExecute()
{
    if (SearchSespaRecipient(FCopy))
        RefreshBoundControls(*this);
}
