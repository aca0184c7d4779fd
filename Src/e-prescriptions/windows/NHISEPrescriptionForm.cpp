#include "Src/e-prescriptions/windows/NHISEPrescriptionForm.h"

#include "Library/texts/PersonalNumber.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/FormPart.h"
#include "Platform/system/Keyboard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/e-prescriptions/dispensing/Annulment.h"
#include "Src/e-prescriptions/dispensing/Pharmacist.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/fund/FundChecks.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/e-prescriptions/windows/PrescriptionPreview.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/nomenclatures/lookups/MasterData.h"

#include <QKeyEvent>

namespace {

constexpr int ByEGN = 1;
constexpr int NRNLength = 12;

// Everybody may look at a prescription; selling it takes the same rights as the sale in the menu.
bool MaySell(const TNHISPrescription& Prescription)
{
    const bool HasRights = Prescription.IsOfFund() ? HasRight(raFund) && HasRight(raPrescriptions)
                                                   : HasRight(raSales) && HasRight(raDirectSales);
    return HasRights && !IsN18AuditorLoggedIn;
}

QString ArticleNameOf(const TNHISMedication& Medication)
{
    return Medication.ArticleID < 0 ? "(няма я в номенклатурата)" : GetArticleCyrName(Medication.ArticleID);
}

} // namespace

TNHISEPrescriptionForm::TNHISEPrescriptionForm(const QString& NRN) : TTVNForm("Е-рецепта (НЗИС)")
{
    for (const auto& [Name, Key] : FillKeyedListsFromQuery(
             "SELECT CAST(KEY_DATA AS INTEGER) ID, DATA2 FROM NHIS_CL004 ORDER BY 1", "ID", "DATA2"))
        cbxIdentifierType->AddKeyItem(Key == ByEGN ? Name + " или НРН" : Name, Key);
    edIdentifier->setMaxLength(50);
    edIdentifier->setText(NRN);
    lblFound->setText("Въведете ЕГН на пациента или сканирайте НРН на рецептата и натиснете Enter.");
    acInsurance->Right = raCheckInsurance;
    acAnnul->setToolTip("Анулиране на отпускане, за което няма продажба (F8)");

    FPrescriptions.Open();
    FMedications.Open();
    dgrPrescriptions->SetDataSet(&FPrescriptions);
    dgrMedications->SetDataSet(&FMedications);
    dgrPrescriptions->setTabKeyNavigation(false);
    dgrMedications->setTabKeyNavigation(false);
    connect(&FPrescriptions, &TDataSet::Scrolled, this, &TNHISEPrescriptionForm::ShowMedications);
    connect(&FMedications, &TDataSet::Posted, this, [this] {
        FFound[FMedications["PRESCRIPTION"].AsInteger()]
            .Prescription.Medications[FMedications["PLACE"].AsInteger()]
            .IsSelected = FMedications["IS_SELECTED"].AsBoolean();
    });
    connect(dgrPrescriptions, &TGrid::DoubleClicked, acDispense, &TAction::Execute);

    for (TAction* Action : {acDispense, acPreview, acDiagnoses, acInsurance})
        Action->OnUpdate = [this, Action] { Action->setEnabled(Current()); };
    acAnnul->OnUpdate = [this] {
        acAnnul->setEnabled(Current() && Current()->HasUnsold && MaySell(Current()->Prescription));
    };

    Lay({{"Номер:", edIdentifier, "Вид:", cbxIdentifierType, SideButton(acSearch)},
         {lblFound},
         {dgrPrescriptions},
         {dgrMedications},
         {acDispense, acPreview, acDiagnoses, acInsurance, acAnnul, acPharmacist, acClose}});
    resize(fontMetrics().horizontalAdvance('0') * 124, fontMetrics().height() * 30);
    FormStore.Keep({dgrPrescriptions, dgrMedications});
    edIdentifier->setFocus();
}

void TNHISEPrescriptionForm::DoAfterShow()
{
    if (!edIdentifier->text().isEmpty())
        acSearch->Execute();
}

bool TNHISEPrescriptionForm::KeyPreview(QKeyEvent& Key)
{
    // The letters of a number are Latin, also when it is scanned under the Bulgarian layout.
    const QChar Latin = USCharacter(Key);
    const QString Typed = Latin.isLetter() ? QString(Latin.toUpper()) : Key.text();
    const bool IsInNumber = focusWidget() == edIdentifier; // elsewhere letters choose a kind or a row
    if (!Typed.isEmpty() && (Typed[0].isDigit() || (Typed[0].isLetter() && IsInNumber)) &&
        !(Key.modifiers() & (Qt::ControlModifier | Qt::AltModifier))) {
        if (!IsInNumber) { // the next patient's number, whose Enter must not dispense to this one
            edIdentifier->setFocus();
            edIdentifier->selectAll();
        }
        edIdentifier->insert(Typed);
        return true;
    }
    if (!IsEnter(Key))
        return false;
    if (focusWidget() == edIdentifier || focusWidget() == cbxIdentifierType)
        acSearch->Execute();
    else if (focusWidget() == dgrPrescriptions || focusWidget() == dgrMedications)
        acDispense->Execute();
    else
        return false;
    return true;
}

TNHISEPrescriptionForm::TFound* TNHISEPrescriptionForm::Current()
{
    return FPrescriptions.IsEmpty() ? nullptr : &FFound[FPrescriptions["PLACE"].AsInteger()];
}

void TNHISEPrescriptionForm::acSearchExecute()
{
    FSearched = edIdentifier->text().trimmed().toUpper();
    FSearchedType = cbxIdentifierType->KeyValue();
    if (FSearchedType == ByEGN && FSearched.size() == NRNLength)
        FSearchedType = SearchByNRN;
    Search();
}

// Clears the list first: what was found before must not be taken for the next patient's.
void TNHISEPrescriptionForm::Search()
{
    FMedications.Clear();
    FPrescriptions.Clear();
    FFound.clear();
    lblFound->clear();
    edIdentifier->setFocus();
    edIdentifier->selectAll();
    if (FSearched.isEmpty() || (FSearchedType == ByEGN && (FSearched.size() != 10 || !IsValidEGN(FSearched))))
        throw EError("Въведете валидно ЕГН, НРН на рецептата от 12 знака или изберете друг вид номер.");

    for (const TNHISPrescription& Prescription :
         SearchNHISPrescriptions(FSearchedType, FSearched, EnsureNHISPharmacistData().UIN)) {
        SettleUnansweredDispensations(Prescription);
        FFound.append({Prescription, FindUnsoldDispensation(Prescription.NRN).has_value()});
    }
    const auto IsDue = [](const TFound& Found) { return Found.HasUnsold || Found.Prescription.IsOpen(); };
    std::ranges::stable_partition(FFound, IsDue);
    for (int Place = 0; Place < FFound.size(); ++Place) {
        const auto& [Each, HasUnsold] = FFound[Place];
        FPrescriptions.AppendRow({Place, Each.NRN, Each.AuthoredOn, Each.CategoryName(),
                                  HasUnsold ? "отпусната без продажба" : Each.StatusName(), Each.Subject.Name,
                                  Each.Requester.Name});
    }
    FPrescriptions.First();
    ShowMedications();

    const auto Due = std::ranges::count_if(FFound, IsDue);
    lblFound->setText(FFound.isEmpty()
                          ? "Не са открити е-рецепти за " + FSearched + "."
                          : QString("Е-рецепти: %1, от тях за изпълнение: %2").arg(FFound.size()).arg(Due));
    if (Due > 0)
        dgrPrescriptions->setFocus();
}

void TNHISEPrescriptionForm::ShowMedications()
{
    FMedications.CheckBrowse();
    FMedications.Clear();
    if (!Current())
        return;
    int Place = 0;
    for (const TNHISMedication& Each : std::as_const(Current()->Prescription.Medications))
        FMedications.AppendRow({FPrescriptions["PLACE"].AsInteger(), Place++, Each.IsSelected, Each.Name,
                                Each.QuantityText(Each.Quantity), Each.QuantityText(Each.Remaining),
                                Each.IsSubstitutionAllowed, Each.MKB, ArticleNameOf(Each)});
    FMedications.First();
}

void TNHISEPrescriptionForm::acDispenseExecute()
{
    FMedications.CheckBrowse();
    const auto [Prescription, HasUnsold] = *Current();
    const auto IsWanted = [](const TNHISMedication& Each) { return Each.IsSelected && Each.Remaining > 0; };
    if (!HasUnsold && !Prescription.IsOpen())
        throw EError("Е-рецептата е " + Prescription.StatusName() + " и по нея не може да се отпуска.");
    if (!HasUnsold && std::ranges::none_of(Prescription.Medications, IsWanted))
        throw EError("Отбележете поне едно лекарство, от което остава количество.");

    if (!Prescription.IsWhite() && !Prescription.IsOfFund())
        throw EError("Оттук се отпускат само бели е-рецепти и е-рецепти по НЗОК, а тази е от вид \"" +
                     Prescription.CategoryName() + "\".");
    if (!MaySell(Prescription))
        throw EError("Нямате право да правите такава продажба.");
    if (const QDate Sold = FindUnregisteredSale(Prescription.NRN);
        Sold.isValid() &&
        !ConfirmWithCare(
            "По тази е-рецепта на " + Sold.toString("dd.MM.yyyy") +
            " г. е направена продажба, която не е регистрирана в НЗИС: лекарствата може вече да са "
            "дадени.\r\nЖелаете ли да отпуснете по нея отново?"))
        return;
    (Prescription.IsOfFund() ? EPrescriptionEditors.Fund : EPrescriptionEditors.Retail)(Prescription);
    Search();
}

void TNHISEPrescriptionForm::acPreviewExecute()
{
    ShowNHISPrescriptionPreview(Current()->Prescription);
}

void TNHISEPrescriptionForm::acDiagnosesExecute()
{
    const TNHISSubject& Patient = Current()->Prescription.Subject;
    ShowNHISBookletDiagnoses(Patient.IdentifierType, Patient.Identifier, Patient.Name);
}

void TNHISEPrescriptionForm::acInsuranceExecute()
{
    ShowInsuranceStatusReport(Current()->Prescription.Subject.Identifier);
}

void TNHISEPrescriptionForm::acAnnulExecute()
{
    if (const auto Unsold = FindUnsoldDispensation(Current()->Prescription.NRN)) {
        if (Unsold->DispensationNRN.isEmpty())
            throw EError(
                "Номерът на това отпускане не е получен от НЗИС и то не може да бъде анулирано оттук.");
        if (!AnnulNHISDispensation({Unsold->ID, Unsold->PrescriptionNRN, Unsold->DispensationNRN}))
            return;
    }
    Search();
}

void TNHISEPrescriptionForm::acPharmacistExecute()
{
    EditNHISPharmacistData();
}

void ShowEPrescriptionLookup()
{
    TNHISEPrescriptionForm().ShowModal();
}

bool ShowEPrescriptionOfSale(int SaleID)
{
    const QString NRN = GetSaleNHISNrns(SaleID).Prescription;
    if (!NRN.isEmpty())
        TNHISEPrescriptionForm(NRN).ShowModal();
    return !NRN.isEmpty();
}
