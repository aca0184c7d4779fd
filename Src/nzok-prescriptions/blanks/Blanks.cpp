#include "Src/nzok-prescriptions/blanks/Blanks.h"

#include "Library/texts/PersonalNumber.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/counter/saving/SalePaper.h"
#include "Src/nzok-prescriptions/blanks/BlankChoiceForm.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/reports/catalogue/ReportController.h"

#include <QScopedValueRollback>

namespace {

constexpr int AdultAge = 18, EGNLength = 10;

// Asks who receives the medicines. False when the user gives up. He may insist on a number that is no EGN,
// such as a foreigner's.
bool AskRecipient(QString& EGN)
{
    while (InputQueryDlg("ЕГН на получател", "Въведете ЕГН на получателя на рецептурната бланка", EGN)) {
        if (!IsValidEGN(EGN)) {
            if (!ConfirmStaying(Format(
                    "Въведеното от вас ЕГН:%s е невалидно!\r\nЖелаете ли да коригирате въведеното ЕГН?",
                    {EGN})))
                return true;
        } else if (EGNAgeInYears(EGN, N18Date()) < AdultAge) {
            ShowError("Получателя на рецептурната бланка не е пълнолетно лице!");
        } else {
            return true;
        }
    }
    return false;
}

// Notes the recipient. A prescription that is stored already gets him at once, since nothing else may be
// saved after printing.
void KeepRecipient(TPrescription& Prescription, const QString& EGN)
{
    if (EGN == Prescription.BlankRecipientEGN())
        return;
    const bool WasStored = !Prescription.IsNew() && !Prescription.IsModified();
    if (WasStored)
        ChangeDatabase({lkSales}, [&] {
            ExecSQL("UPDATE PRESCRIPTION SET BLANK_RECIPIENT_EGN = :EGN WHERE ID = :ID",
                    {{"EGN", EGN}, {"ID", Prescription.ID()}});
        });
    Prescription.SetBlankRecipientEGN(EGN);
    Prescription.SetModified(!WasStored);
}

} // namespace

void PrintBlank(TPrescription& Prescription)
{
    QString EGN = Prescription.BlankRecipientEGN();
    if (EGN.isEmpty())
        EGN = Prescription.Receiver.Identifier();
    if (EGN.isEmpty())
        EGN = Prescription.Customer.PatientEGN();
    if (!AskRecipient(EGN))
        return;
    KeepRecipient(Prescription, EGN.left(EGNLength));

    TPrescriptionBlankTypeParamForm Choice(Prescription);
    if (Choice.ShowModal() != mrOk)
        return;
    QStringList Order = Choice.PrintOrder();
    const QScopedValueRollback Ordered(ReportController->DataStrings, &Order);
    PrintPrescriptionBlank(Prescription, Choice.Template().ExecuteReportName, Choice.Template().SheetsCount);
}
