#include "Src/customers/patients/PatientProtocolEditForm.h"

bool EditPatientProtocol(QWidget* Owner, TPatientProtocol& Protocol)
{
    return TPatientProtocolEditForm(Protocol, Owner).ShowModal() == mrOk;
}

TPatientProtocolEditForm::TPatientProtocolEditForm(TPatientProtocol& Protocol, QWidget* Owner)
    : TTVNForm("Протокол на пациент", Owner), FProtocol(Protocol)
{
    FCopy.Assign(Protocol);
    edProtocolNo->setMaxLength(100);
    dtpProtocolEndDate->LooksAhead = true;
    for (TDVObjectEdit* Period : {edProtocolPeriodInDays, edProtocolPeriodInMonths})
        Period->OnConvert = [Period](const QString& Text) {
            const QVariant Value = TextToValue(Text, Period->EditDataType, Period->Value());
            if (Value.isNull())
                return Period->Value();
            if (Value.toDouble() <= 0)
                throw EError("Невалидни данни за период на протокола!\nМоля, въведете период > 0!");
            return Value;
        };
    Edit(FCopy);
    Lay({
        {"Протокол №:", edProtocolNo},
        {"Дата на протокола:", dtpProtocolBeginDate},
        {"Крайна дата на прот.:", dtpProtocolEndDate},
        {"Период на прот. (в дни):", edProtocolPeriodInDays},
        {"Период на прот. (в мес.):", edProtocolPeriodInMonths},
        {TPatientProtocol::QuantityCaption() + ":", edProtocolAllowedQuantity},
        {acOk, acCancel},
    });
}

void TPatientProtocolEditForm::acOkExecute()
{
    if (QString Faulty; !FCopy.Validate(Faulty))
        return FocusDataProperty(*this, Faulty);
    FProtocol.Assign(FCopy);
    CloseWith(mrOk);
}
