#include "Src/counter/people/DoctorField.h"

#include "Library/texts/Texts.h"
#include "Src/core/Messages.h"
#include "Src/counter/closing/Placard.h"
#include "Src/nomenclatures/doctors/Doctor.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"

TDoctorField::TDoctorField(TDoctor& Doctor) : FDoctor(Doctor)
{
    edDoctorUIN->OnTyped = [this](const QString& Code) { Typed(Code); };
    edDoctorUIN->setToolTip("Въведете УИН или ЕГН на лекаря, по които да се намери лекаря");
    edDoctorUIN->setFixedWidth(fontMetrics().horizontalAdvance('0') * 14);
    FillRow(*lblDoctorName);
    acSelectDoctor->setToolTip("Избор на лекар");
    acEditDoctor->setToolTip("Добавяне / редакция на лекар");
    Lay({{edDoctorUIN, lblDoctorName, SideButton(acSelectDoctor), SideButton(acEditDoctor)}});
    setFocusProxy(edDoctorUIN);
}

void TDoctorField::Refresh()
{
    edDoctorUIN->Show(FDoctor.UIN());
    lblDoctorName->setText(FDoctor.Name());
}

void TDoctorField::SetDoctorByID(int ID)
{
    FDoctor.Load(ID);
    Refresh();
    OnChanged();
}

void TDoctorField::Typed(const QString& Code)
{
    const bool IsNumber = !Code.isEmpty() && IsDigitsOnly(Code);
    const bool IsFound = IsNumber && FindOrAdd(Code);
    if (!IsFound)
        FDoctor.Clear();
    Refresh();
    OnChanged();
    if (IsFound || !IsNumber)
        return;
    edDoctorUIN->ShowUnknown(Code);
    throw EAbort(); // keeps the user in the field
}

bool TDoctorField::FindOrAdd(const QString& Code)
{
    bool Cancelled = false;
    if (FDoctor.FindByUINOrEGN(Code, Cancelled))
        return true;
    if (Cancelled || !Confirm(UnknownQuestion))
        return false;
    FDoctor.Clear();
    FDoctor.SetUIN(Code);
    return FDoctor.EditInDialog(window());
}

void TDoctorField::acSelectDoctorExecute()
{
    edDoctorUIN->Revert();
    if (const auto Picked = SelectDoctor(FDoctor.ID()); Picked && Picked->ID != FDoctor.ID()) {
        SetDoctorByID(Picked->ID);
        focusNextChild();
    }
}

void TDoctorField::acEditDoctorExecute()
{
    edDoctorUIN->TakeTyped();
    const int Before = FDoctor.ID();
    if (Before == 0) // a doctor who only holds the place isn't edited: a new one takes it
        FDoctor.Clear();
    FDoctor.EditInDialog(window());
    Refresh();
    if (FDoctor.ID() != Before)
        OnChanged();
}
