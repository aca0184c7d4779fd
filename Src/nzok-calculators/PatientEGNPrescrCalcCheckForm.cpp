#include "Src/nzok-calculators/PatientEGNPrescrCalcCheckForm.h"

#include "Platform/forms/FormPart.h"
#include "Src/core/ProgramClock.h"
#include "Src/customers/Customers.h"
#include "Src/customers/record/Customer.h"

TPatientEGNPrescrCalcCheckForm::TPatientEGNPrescrCalcCheckForm(QWidget* Owner)
    : TForm("Проверка - пациент", Owner)
{
    edEGN->setMaxLength(20);
    dtpPrescriptionDate->SetValue(N18Now());
    Lay({{"ЕГН :", edEGN, acSelectPatient},
         {"Rp. дата :", dtpPrescriptionDate},
         {acOk, acCancel}});
}

void TPatientEGNPrescrCalcCheckForm::acSelectPatientExecute()
{
    TCustomer Patient;
    if (int ID = -1; SelectClientByEGN(ID) && Patient.Load(ID))
        edEGN->setText(Patient.PatientEGN());
}
