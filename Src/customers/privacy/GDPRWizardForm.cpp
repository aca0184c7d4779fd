#include "Src/customers/privacy/GDPRWizardForm.h"

#include "Src/customers/privacy/GDPRDataCleanupForm.h"
#include "Src/customers/record/Customer.h"

TGDPRWizardForm::TGDPRWizardForm(TGDPRDataCleanupForm& Cleanup)
    : TTVNForm("Съветник за изчистване на лични данни", &Cleanup), FCleanup(Cleanup)
{
    FCases = {
        {"1. Изтриване на данни за клиенти без продажби",
         "Всички клиенти без продажби ще бъдат ИЗТРИТИ от номенклатура клиенти.", false,
         Cleanup.acMarkWithoutSales, Cleanup.acCustomerDataCleanup},
        {"2. Изтриване на данни за клиенти без рецепти/изписвания НЗОК",
         "Всички клиенти без рецепти/изписвания НЗОК за последната година ще бъдат ИЗТРИТИ от номенклатура клиенти, "
         "като документите им ще бъдат пренасочени към клиент GDPR ИЗТРИТИ ДАННИ.",
         true, Cleanup.acMarkWithoutNZOK, Cleanup.acCustomerDataCleanup},
        {"3. Изчистване на GDPR-данните за всички клиенти",
         QString(
             "За всички клиенти от номенклатурата без продажби за последната година ще бъдат ИЗТРИТИ следните типове данни: %1. ")
             .arg(TCustomer::GetPersonalDataFieldsText(", ")),
         true, Cleanup.acMarkWithGDPRData, Cleanup.acGDPRDataCleanup},
    };
    for (const TCase& Case : FCases)
        cbCase->AddKeyItem(Case.Title, cbCase->count() + 1);
    cbCase->SetKeyValue(1);
    connect(cbCase, &QComboBox::currentIndexChanged, this, [this] { ShowCount(-1); });
    lblDescription->setWordWrap(true);
    lblDescription->setAlignment(Qt::AlignTop);
    lblDescription->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    lblDescription->setMinimumHeight(5 * fontMetrics().lineSpacing());
    acCleanup->OnUpdate = [this] { acCleanup->setEnabled(FCount > 0); };
    ShowCount(-1);
    Lay({{Panel({{cbCase}})},
         {lblDescription},
         {"Бр. клиенти, които ще бъдат засегнати :", lblCount},
         {acCheck, acCleanup, acClose}});
}

void TGDPRWizardForm::ShowCount(int Count)
{
    FCount = Count;
    lblCount->setText(Count < 0 ? "?" : QString::number(Count));
    lblDescription->setText(Chosen().Description);
}

void TGDPRWizardForm::acCheckExecute()
{
    FCleanup.ChooseCustomers(Chosen().WithoutSalesForAYear);
    FCleanup.acRefresh->Execute();
    Chosen().Marking->Execute();
    ShowCount(int(FCleanup.MarkedIDs().size()));
}

void TGDPRWizardForm::acCleanupExecute()
{
    Chosen().Erasing->Execute();
    ShowCount(-1);
}
