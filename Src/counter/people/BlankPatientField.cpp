#include "Src/counter/people/BlankPatientField.h"

#include "Library/texts/PersonalNumber.h"
#include "Library/texts/Texts.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/counter/closing/Placard.h"
#include "Src/counter/people/PatientField.h"
#include "Src/customers/Customers.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"

TBlankPatientField::TBlankPatientField(TCustomer& Patient) : FPatient(Patient)
{
    edPatientEGN->OnTyped = [this](const QString& Code) { Typed(Code); };
    edPatientEGN->setToolTip("Въведете ЕГН или сканирайте книжката или картата на пациента");
    edPatientEGN->setFixedWidth(fontMetrics().horizontalAdvance('0') * 14);
    FillRow(*lblPatientName);
    acSelectPatient->setToolTip("Избор на пациент");
    acEditPatient->setToolTip("Добавяне / редакция на пациент");
    Lay({{edPatientEGN, lblPatientName, SideButton(acSelectPatient), SideButton(acEditPatient)}});
    setFocusProxy(edPatientEGN);
}

void TBlankPatientField::Refresh()
{
    const QString EGN = FPatient.PatientEGN();
    if (std::exchange(FShownEGN, EGN) != EGN) // asked once, not at each change of the blank
        FIsInsured = FPatient.IsNotVoidPatient();
    QStringList Texts{FPatient.Name(), FIsInsured ? "" : "БЕЗ ОСИГУРОВКА по списъка на НЗОК",
                      FPatient.Address()};
    Texts.removeAll(QString());
    SetTextColour(*lblPatientName, FIsInsured ? palette().color(QPalette::WindowText) : QColor(Qt::red));
    edPatientEGN->Show(FPatient.PatientEGN());
    lblPatientName->setText(FPatient.ID() < 0 ? QString() : Texts.join(", "));
    edPatientEGN->MarkWrong(FPatient.ID() == 0 || (FPatient.ID() > 0 && !IsValidEGN(FPatient.PatientEGN())));
}

void TBlankPatientField::Load(int ID)
{
    if (!FPatient.Load(ID))
        throw ECustomerDeleted();
    Refresh();
    if (WantsToRecordConsent(FPatient))
        Edit(cpGeneral);
}

void TBlankPatientField::Typed(const QString& Code)
{
    if (!Code.isEmpty() && !IsDigitsOnly(Code))
        throw EError(Format("\"%s\" не е ЕГН. Въведете цифрите или изберете пациента с F1.", {Code}));
    const bool IsFound = !Code.isEmpty() && FindOrAdd(Code);
    if (!IsFound)
        FPatient.Clear();
    OnChanged(true);
    if (IsFound || Code.isEmpty())
        return;
    edPatientEGN->ShowUnknown(Code);
    throw EAbort(); // keeps the user in the field
}

bool TBlankPatientField::FindOrAdd(const QString& Code)
{
    if (FPatient.LoadByCode(Code, true)) {
        Load(FPatient.ID());
        return true;
    }
    if (!Confirm("Непознат клиент!\r\n\r\nЖелаете ли да го добавите като нов?"))
        return false;
    FPatient.Clear();
    FPatient.SetPatientEGN(Code.left(10));
    return Edit(cpGeneral);
}

bool TBlankPatientField::Edit(int Page)
{
    const bool IsNew = FPatient.ID() < 0;
    if (!FPatient.EditPatientData(Page, false, {}, window()))
        return false;
    LogGDPREvent(GetCurrentUserID(), FPatient.ID(), IsNew ? gaCreated : gaChanged);
    return true;
}

// Edits the data for an invoice. A patient without a firm lends it his name and address.
void TBlankPatientField::EditInvoiceData()
{
    const bool Lends = FPatient.CompanyName().isEmpty() && FPatient.CompanyAddress().isEmpty();
    if (Lends) {
        FPatient.SetCompanyName(FPatient.Name());
        FPatient.SetCompanyAddress(FPatient.Address());
    }
    Edit(cpInvoice);
    Refresh();
}

void TBlankPatientField::acSelectPatientExecute()
{
    edPatientEGN->Revert();
    int ID = FPatient.ID();
    if (!SelectClientByEGN(ID, true) || ID == FPatient.ID())
        return;
    Load(ID);
    OnChanged(false);
    focusNextChild();
}

void TBlankPatientField::acEditPatientExecute()
{
    edPatientEGN->TakeTyped();
    const bool HoldsPlace = FPatient.ID() == 0; // he isn't edited: a new patient takes his place
    if (HoldsPlace)
        FPatient.Clear();
    if (Edit(cpGeneral) || HoldsPlace)
        OnChanged(true);
}
