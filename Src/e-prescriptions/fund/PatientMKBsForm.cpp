#include "Src/e-prescriptions/fund/PatientMKBsForm.h"

TPatientMKBsForm::TPatientMKBsForm(const QString& PatientName, const QList<TCertifiedDiagnosis>& Diagnoses)
    : TGridForm("Диагнози за пациент  - " + PatientName)
{
    FRows.Open();
    for (const TCertifiedDiagnosis& Each : Diagnoses)
        FRows.AppendRow({Each.MKB, Each.ValidFrom, Each.ValidTo, Each.SerialNo});
    FRows.First();
    dgrMkbsData->SetDataSet(&FRows);
    dgrMkbsData->SetSelect(TGrid::ESelect::Cells);
    ServeGrid(dgrMkbsData);
    Lay({{dgrMkbsData}, {acPrint, acClose}});
    FitToColumns();
}
