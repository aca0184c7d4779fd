#include "Src/nzok-dialogs/editor/ProtocolField.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/counter/blank/BlankLines.h"
#include "Src/counter/closing/Placard.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/shared-ui/forms/ActionStates.h"

TProtocolField::TProtocolField(TPrescription& Prescription) : FPrescription(Prescription)
{
    cbxProtocolType->SetKeyItems(
        FillKeyedListsFromQuery("SELECT ID, NAME FROM N_NZOK_GROUP WHERE ID > 0 ORDER BY ID", "ID", "NAME"));
    connect(cbxProtocolType, &QComboBox::activated, this, [this] {
        FPrescription.SetProtocolTypeID(cbxProtocolType->KeyValue());
        Guarded([this] { Refresh(); });
    });
    edProtocolNo->OnTyped = [this](const QString& Number) { Typed(Number); };
    acSelectProtocol->setToolTip("Избор от протоколите на пациента");
    acEditProtocol->setToolTip("Добавяне / редакция на протокол");
    EnableWhen({acSelectProtocol, acEditProtocol}, [this] { return FPrescription.HasProtocol(); });
    FillRow(*lblProtocolEndDate);
    Lay({{cbxProtocolType, "№:", Narrow(edProtocolNo, 10), SmallButton(acSelectProtocol),
          SmallButton(acEditProtocol), "от:", dtpProtocolDate, lblProtocolEndDate}});
}

void TProtocolField::Refresh()
{
    const bool Has = FPrescription.HasProtocol();
    const QString End = FPrescription.PatientProtocolEndDateAsStr();
    cbxProtocolType->SetKeyValue(FPrescription.ProtocolTypeID());
    edProtocolNo->Show(Has ? FPrescription.ProtocolNo() : QString());
    edProtocolNo->setEnabled(Has);
    dtpProtocolDate->setEnabled(Has);
    dtpProtocolDate->RefreshFromObject();
    lblProtocolEndDate->setText(Has && !End.isEmpty() ? "до: " + End : QString());
    SetTextColour(*lblProtocolEndDate, FPrescription.IsPrescriptionDateBetweenPatientProtocolDates()
                                           ? palette().color(QPalette::WindowText)
                                           : QColor(Qt::red));
    acSelectProtocol->Renew();
    acEditProtocol->Renew();
}

void TProtocolField::PatientChanged()
{
    TPatientProtocol& Protocol = FPrescription.PatientProtocol;
    if (Protocol.PatientID() == FPrescription.Customer.ID())
        return;
    if (!Protocol.IsNew())
        FPrescription.SetProtocolNo({});
    if (Protocol.FindByNumber(FPrescription.Customer.ID(), FPrescription.ProtocolNo(), true))
        TakeProtocol();
}

int TProtocolField::PatientID() const
{
    if (FPrescription.Customer.ID() <= DefaultCustomerID)
        throw EError("Не е избран пациент!");
    return FPrescription.Customer.ID();
}

void TProtocolField::Typed(const QString& Number)
{
    TPatientProtocol Found;
    if (Number.isEmpty() || Found.FindByNumber(PatientID(), Number, false))
        FPrescription.PatientProtocol.Assign(Found);
    else if (!Edit(Number))
        throw EAbort(); // keeps the user in the field
    TakeProtocol();
}

// Edits a protocol with this number. Without a number, it is the prescription's own.
bool TProtocolField::Edit(const QString& NewNumber)
{
    TPatientProtocol Protocol;
    if (NewNumber.isEmpty())
        Protocol.Assign(FPrescription.PatientProtocol);
    else
        Protocol.SetProtocolNo(NewNumber);
    Protocol.SetPatientID(PatientID());
    if (!EditPatientProtocol(window(), Protocol))
        return false;
    Protocol.Save();
    FPrescription.PatientProtocol.Assign(Protocol);
    return true;
}

void TProtocolField::TakeProtocol()
{
    const TPatientProtocol& Protocol = FPrescription.PatientProtocol;
    FPrescription.SetProtocolNo(Protocol.ProtocolNo());
    if (!Protocol.IsNew())
        FPrescription.SetProtocolDate(Protocol.BeginDate());
    FPrescription.SetModified(true);
    Refresh();
}

void TProtocolField::acSelectProtocolExecute()
{
    edProtocolNo->Revert();
    if (FPrescription.PatientProtocol.SelectForPatient(PatientID()))
        TakeProtocol();
}

void TProtocolField::acEditProtocolExecute()
{
    const int Before = FPrescription.PatientProtocol.ID();
    edProtocolNo->TakeTyped();
    if (FPrescription.PatientProtocol.ID() == Before && Edit({}))
        TakeProtocol();
}
