#include "Src/customers/patients/PatientProtocolsForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/customers/patients/PatientProtocol.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

const std::pair<const char*, QString> ProtocolFields[] = {
    {"ID", "ID"},
    {"PatientID", "PATIENT_ID"},
    {"ProtocolNo", "PROTOCOL_NO"},
    {"BeginDate", "BEGIN_DATE"},
    {"ProtocolPeriodInDays", "PROTOCOL_PERIOD_IN_DAYS"},
    {"ProtocolPeriodInMonths", "PROTOCOL_PERIOD_IN_MONTHS"},
    {"EndDate", "END_DATE"},
    {"AllowedQuantity", "ALLOWED_QUANTITY"},
};

} // namespace

TPatientProtocolsDetailsForm::TPatientProtocolsDetailsForm(int PatientID, const QString& ProtocolNo,
                                                           QWidget* Owner)
    : TGridForm("Протоколи", Owner)
{
    FRows.Open();
    const auto Stored =
        OpenQuery("SELECT * FROM PATIENT_PROTOCOL WHERE PATIENT_ID = :ID ORDER BY ID", {{"ID", PatientID}});
    for (TPatientProtocol Protocol; !Stored->IsEof(); Stored->Next()) {
        Protocol.LoadFromDataSet(*Stored);
        FRows.Append();
        ShowProtocol(Protocol);
        FRows.Post();
    }
    if (!FRows.Locate("PROTOCOL_NO", ProtocolNo))
        FRows.First();
    FRows.OnNewRow = [this, PatientID] {
        TPatientProtocol New;
        New.SetPatientID(PatientID);
        ShowProtocol(New);
    };
    FRows.BeforeEdit = [this] { FEdited.LoadFromDataSet(FRows); };
    FRows.BeforePost = [this] { SaveRow(); };
    connect(&FRows, &TDataSet::FieldChanged, this,
            [this](int Field) { FollowField(FRows.FieldDefs()[Field].Name); });

    if (GeneralOptions->UseAtomicQuantityInPatientProtocol())
        dgrProtocols->Change("ALLOWED_QUANTITY",
                             Titled("Макс. количество (в най-малка мярка) по този протокол"));
    dgrProtocols->SetDataSet(&FRows);
    dgrProtocols->MayInsert = true;
    ServeGrid(dgrProtocols);
    acDelete->OnUpdate = [this] { acDelete->setEnabled(!FRows.IsEmpty()); };
    Lay({{Toolbar({acAdd, acDelete})}, {dgrProtocols}, {acOK}});
    dgrProtocols->setFocus();
    FitToColumns();
}

void TPatientProtocolsDetailsForm::ShowProtocol(const TPatientProtocol& Protocol)
{
    const QScopedValueRollback Showing(FIsShowing, true);
    for (const auto& [Property, Field] : ProtocolFields)
        FRows[Field] = Protocol.property(Property);
}

void TPatientProtocolsDetailsForm::ReadProtocol(TPatientProtocol& Protocol)
{
    Protocol.SetID(FRows["ID"].AsInteger());
    Protocol.SetPatientID(FRows["PATIENT_ID"].AsInteger());
    Protocol.SetProtocolNo(FRows["PROTOCOL_NO"].AsString());
    Protocol.SetBeginDate(FRows["BEGIN_DATE"].AsDate());
    Protocol.SetEndDate(FRows["END_DATE"].AsDate());
    Protocol.SetAllowedQuantity(qMax(0, FRows["ALLOWED_QUANTITY"].AsInteger()));
}

// Brings dates and periods into line: a typed period moves the end, a typed date changes the periods.
void TPatientProtocolsDetailsForm::FollowField(const QString& Field)
{
    if (FIsShowing)
        return;
    TPatientProtocol Protocol;
    ReadProtocol(Protocol);
    const bool IsDays = Field == "PROTOCOL_PERIOD_IN_DAYS", IsMonths = Field == "PROTOCOL_PERIOD_IN_MONTHS";
    const bool IsRefused = (IsDays || IsMonths) && FRows[Field].AsFloat() <= 0;
    if (IsDays)
        Protocol.SetProtocolPeriodInDays(FRows[Field].AsInteger());
    if (IsMonths)
        Protocol.SetProtocolPeriodInMonths(FRows[Field].AsFloat());
    ShowProtocol(Protocol);
    if (IsRefused)
        ShowError("Крайната дата на протокола трябва да е след началната!");
}

void TPatientProtocolsDetailsForm::SaveRow()
{
    ReadProtocol(FEdited);
    if (QString Faulty; !FEdited.Validate(Faulty)) {
        for (const auto& [Property, Field] : ProtocolFields)
            if (Faulty == Property)
                dgrProtocols->SetCurrentField(Field);
        throw EAbort();
    }
    FEdited.Save();
    ShowProtocol(FEdited);
}

void TPatientProtocolsDetailsForm::acDeleteExecute()
{
    if (FRows.State() == TDataSet::EState::Insert)
        return FRows.Cancel();
    if (!ConfirmWithCare(QString("Сигурни ли сте, че желаете да изтриете протокол „%1“?")
                             .arg(FRows["PROTOCOL_NO"].AsString())))
        return;
    DeletePatientProtocol(FRows["ID"].AsInteger());
    FRows.Cancel();
    FRows.Delete();
}

void TPatientProtocolsDetailsForm::acCloseExecute()
{
    if (FRows.State() == TDataSet::EState::Insert)
        FRows.Cancel();
    else
        CloseWith(mrOk);
}

bool TPatientProtocolsDetailsForm::CloseQuery(int&)
{
    if (!CommitPending())
        return false;
    FRows.CheckBrowse();
    return true;
}
