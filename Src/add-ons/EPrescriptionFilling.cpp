#include "Src/add-ons/EPrescriptionFilling.h"

#include "Src/core/codes/Identifiers.h"
#include "Src/core/users/Session.h"
#include "Src/counter/closing/SaleHost.h"
#include "Src/e-prescriptions/dispensing/Dispensation.h"
#include "Src/e-prescriptions/dispensing/People.h"
#include "Src/e-prescriptions/hub/EPrescription.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nzok-prescriptions/model/Prescription.h"

namespace {

void FillPeople(TSaleHost& Host, QDate Date, int PatientID, int DoctorID)
{
    TSaleDocument& Sale = Host.Document();
    if (Date.isValid())
        Sale.setProperty("PrescriptionDate", Date);
    if (PatientID >= 0)
        Host.SetCustomer(PatientID);
    if (Sale.property(PharmacistProperty).toString().isEmpty())
        Sale.setProperty(PharmacistProperty, GetUserUIN(GetCurrentUserID()));
    if (DoctorID >= 0)
        Host.SetDoctor(DoctorID);
}

void PresetHead(TPrescription& Blank, const QString& FirstCode, const QString& BookletNo)
{
    if (!BookletNo.isEmpty() && Blank.Customer.ID() > DefaultCustomerID)
        Blank.SetPatientBookletNoVisual(BookletNo);
    Blank.SetProtocolTypeID(GetNZOKGroupOfCode(FirstCode));
    Blank.ApplyDefaultPrescriptionPeriod();
    Blank.IsHeaderPreset = true;
}

// A prescription for two or three parts has a group for each, with the same medicine. Answers the number of
// the selected part, and 0 for other prescriptions.
int SelectedPart(const TNHISPrescription& Prescription)
{
    const auto Selected = std::ranges::find(Prescription.Medications, true, &TNHISMedication::IsSelected);
    QStringList Groups;
    for (const TNHISMedication& Each : Prescription.Medications)
        if (Selected != Prescription.Medications.end() && Each.Code == Selected->Code &&
            Each.NhifCode == Selected->NhifCode)
            Groups += Each.Group;
    Groups.removeDuplicates();
    return Groups.size() < 2 || Groups.size() > 3 ? 0 : int(Groups.indexOf(Selected->Group)) + 1;
}

void FillFundHead(TPrescription& Blank, const TNHISPrescription& Prescription)
{
    if (const int Part = SelectedPart(Prescription)) {
        Blank.SetPrescriptionTypeID(fbChronic);
        Blank.SetPartID(Part);
        if (const QDate Previous = FindLastSaleOf(Prescription.NRN); Part > 1 && Previous.isValid())
            Blank.SetDispDatePrevPart(Previous);
    }
    Blank.SetAmbSheetNo(Prescription.BasedOn);
    Blank.SetAmbSheetPrescrNo(Prescription.NRN.left(20));
    if (!Prescription.ProtocolNo.isEmpty()) {
        Blank.SetProtocolNo(Prescription.ProtocolNo);
        Blank.SetProtocolDate(Prescription.ProtocolDate);
    }
    PresetHead(Blank, Prescription.Medications.value(0).NhifCode, Prescription.BookletNo);
}

QString TooLittle(const TNHISMedication& Medication)
{
    return Medication.Name + ": остават " + Medication.QuantityText(Medication.Remaining) +
           ", а стоката не се продава в толкова малко количество.";
}

TImportedLine UnknownLine(const QString& Name)
{
    return {.ArticleID = -1, .Quantity = 0, .WhyMissing = Name + ": няма го в номенклатурата."};
}

} // namespace

void FillSale(TSaleHost& Host, const TNHISDispensation& Dispensation)
{
    const TNHISPrescription& Prescription = Dispensation.Prescription();
    FillPeople(Host, Prescription.AuthoredOn, FindOrCreatePatientFromNHIS(Prescription),
               FindOrCreateDoctorFromNHIS(Prescription));
    if (auto* Blank = dynamic_cast<TPrescription*>(&Host.Document()))
        FillFundHead(*Blank, Prescription);

    QList<TImportedLine> Lines;
    for (const TDispensedLine& Line : Dispensation.LinesToSell())
        if (const TNHISMedication* Medication = Dispensation.MedicationOf(Line))
            Lines.append({Line.ArticleID, Line.Quantity, -1, Medication->MKB, Medication->Days,
                          Line.Quantity > 0 ? QString() : TooLittle(*Medication)});
    for (const TNHISMedication& Each : Dispensation.UnknownMedicines())
        Lines += UnknownLine(Each.Name + " (код " + Each.Code + ")");
    Host.ImportLines(Lines);
}

void FillSale(TSaleHost& Host, const TEPrescription& Prescription)
{
    auto& Blank = dynamic_cast<TPrescription&>(Host.Document());
    Blank.SetEPrescriptionBarcode(Prescription.Barcode);
    Blank.SetEPrescriptionRawData(Prescription.RawData);
    FillPeople(Host, Prescription.Date, FindOrCreatePatientFromHub(Prescription.Patient),
               FindOrCreateDoctorFromHub(Prescription.Doctor));
    Blank.SetAmbSheetNo(Prescription.AmbSheetNo);
    Blank.SetAmbSheetPrescrNo(Prescription.PrescriptionNo);
    PresetHead(Blank, Prescription.Rows.value(0).NhifCode, Prescription.BookletNo);

    QList<TImportedLine> Lines;
    for (const TEPrescriptionRow& Row : Prescription.Rows) {
        const int ArticleID = Row.NhifCode.isEmpty() ? -1 : FindArticleIDByNZOKCode(Row.NhifCode);
        Lines += ArticleID < 0 ? UnknownLine("Лекарство с код " + Row.NhifCode)
                               : TImportedLine{ArticleID, Row.GetPrescribedAtomicQuantity(ArticleID), -1,
                                               Row.MKB, Row.Days};
    }
    Host.ImportLines(Lines);
}
