#include "Src/e-prescriptions/fund/PatientMKBsForm.h"

#include "Platform/grid/PrintGrid.h"
#include "Src/core/ProgramClock.h"

// A day as the user reads it; a text that is no date stays as it came.
static QString AsDay(const QString& Sent)
{
    const QDate Day = QDate::fromString(Sent, Qt::ISODate);
    return Day.isValid() ? Day.toString("dd.MM.yyyy") : Sent;
}

TPatientMKBsForm::TPatientMKBsForm(const QString& PatientName, const QList<TCertifiedDiagnosis>& Diagnoses)
    : TGridForm("Диагнози за пациент  - " + PatientName)
{
    FRows.Open();
    for (const TCertifiedDiagnosis& Each : Diagnoses)
        FRows.AppendRow({Each.MKB, AsDay(Each.ValidFrom), AsDay(Each.ValidTo), Each.SerialNo, Each.ValidFrom,
                         Each.ValidTo});
    FRows.First();
    dgrMkbsData->SetDataSet(&FRows);
    dgrMkbsData->SetSelect(TGrid::ESelect::Cells);
    ServeGrid(dgrMkbsData);
    Lay({{dgrMkbsData}, {acPrint, acClose}});
    FitToColumns();
}

void TPatientMKBsForm::PrintRows()
{
    TPrintGrid Print(*dgrMkbsData);
    Print.Title = windowTitle();
    Print.Header = "Дата на разпечатване: " + N18Now().toString("dd.MM.yyyy HH:mm");
    Print.Preview(this);
}
