#include "Src/add-ons/FundBlankFilling.h"

#include "Src/core/Messages.h"
#include "Src/e-prescriptions/dispensing/Dispensation.h"
#include "Src/e-prescriptions/hub/EPrescription.h"
#include "Src/nomenclatures/articles/ArticleIdentity.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nzok-prescriptions/model/FundNomenclature.h"
#include "Src/nzok-prescriptions/model/Prescription.h"

namespace {

struct TPrescribedLine {
    int ArticleID; // -1 leaves the line with its diagnosis, for a substitute
    QString MKB;
    int Quantity;
    int Days;
};

QString FillLine(TPrescriptionItem& Item, const TPrescribedLine& Line)
{
    Item.SetMKB(Line.MKB);
    Item.SetDiseaseName(GetDiseaseNameByMKB(Line.MKB));
    if (Line.ArticleID < 0 || !Item.SetArticle(Line.ArticleID))
        return {};
    if (Line.Days > 0)
        Item.SetItemPeriod(Line.Days);
    Item.SetPrescribedQuantity(Line.Quantity);
    Item.SetGivenQuantity(Line.Quantity);
    Item.AutoDistributeQuantity(false, false);
    Item.SetDefaultUnitSalePrice();
    if (Item.GivenQuantity() == Line.Quantity)
        return {};
    return FormatArticleIdentity(Line.ArticleID) +
           Format(": в склада за НЗОК има %s от предписаните %s оп.",
                  {Item.GivenPackQuantity(), Item.PrescribedPackQuantity()});
}

QStringList FillLines(TPrescription& Blank, QList<TPrescribedLine> Lines, const QString& FirstCode,
                      const QString& BookletNo)
{
    if (!BookletNo.isEmpty() && Blank.Customer.ID() > DefaultCustomerID)
        Blank.SetPatientBookletNoVisual(BookletNo);
    Blank.SetProtocolTypeID(GetNZOKGroupOfCode(FirstCode));
    Blank.ApplyDefaultPrescriptionPeriod();

    QStringList Missing;
    std::ranges::stable_partition(Lines, [](const TPrescribedLine& Line) { return Line.ArticleID >= 0; });
    for (int At = 0; At < Lines.size(); ++At)
        if (At < TPrescription::LineCount)
            Missing += FillLine(Blank.GetItem(At), Lines[At]);
        else if (Lines[At].ArticleID >= 0)
            Missing += FormatArticleIdentity(Lines[At].ArticleID) + ": бланката събира само три реда.";
    Missing.removeAll(QString());

    Blank.SetMKB(Blank.GetItem(0).MKB());
    Blank.SetDiseaseName(Blank.GetItem(0).DiseaseName());
    Blank.Recalculate();
    Blank.IsHeaderPreset = true;
    return Missing;
}

// 1 to 3 where the prescription repeats its medicine in several groups, else 0.
int PartOf(const TNHISPrescription& Prescription, const TNHISMedication& Medication)
{
    QStringList Groups;
    for (const TNHISMedication& Each : Prescription.Medications)
        if (Each.Code == Medication.Code && Each.NhifCode == Medication.NhifCode)
            Groups += Each.Group;
    Groups.removeDuplicates();
    return Groups.size() < 2 || Groups.size() > 3 ? 0 : int(Groups.indexOf(Medication.Group)) + 1;
}

} // namespace

QStringList FillFundBlank(TPrescription& Blank, const TNHISDispensation& Dispensation)
{
    const TNHISPrescription& Prescription = Dispensation.Prescription();
    QList<TPrescribedLine> Lines;
    for (const TDispensedLine& Line : Dispensation.LinesToSell())
        if (const TNHISMedication* Medication = Dispensation.MedicationOf(Line)) {
            Lines.append({Line.ArticleID, Medication->MKB, Line.Quantity, Medication->Days});
            if (const int Part = PartOf(Prescription, *Medication)) {
                Blank.SetPrescriptionTypeID(fbChronic);
                Blank.SetPartID(Part);
            }
        }
    for (const TNHISMedication& Unknown : Dispensation.UnknownMedicines())
        Lines.append({-1, Unknown.MKB, 0, 0});

    Blank.SetAmbSheetNo(Prescription.BasedOn);
    Blank.SetAmbSheetPrescrNo(Prescription.NRN.left(20));
    if (!Prescription.ProtocolNo.isEmpty()) {
        Blank.SetProtocolNo(Prescription.ProtocolNo);
        Blank.SetProtocolDate(Prescription.ProtocolDate);
    }
    return FillLines(Blank, Lines, Prescription.Medications.value(0).NhifCode, Prescription.BookletNo);
}

QStringList FillFundBlank(TPrescription& Blank, const TEPrescription& Prescription)
{
    QStringList Missing;
    QList<TPrescribedLine> Lines;
    for (const TEPrescriptionRow& Row : Prescription.Rows) {
        const int ArticleID = Row.NhifCode.isEmpty() ? -1 : FindArticleIDByNZOKCode(Row.NhifCode);
        if (ArticleID < 0)
            Missing += "Лекарство с код " + Row.NhifCode + ": няма го в номенклатурата.";
        Lines.append({ArticleID, Row.MKB, Row.GetPrescribedAtomicQuantity(ArticleID), Row.Days});
    }
    Blank.SetAmbSheetNo(Prescription.AmbSheetNo);
    Blank.SetAmbSheetPrescrNo(Prescription.PrescriptionNo);
    return Missing + FillLines(Blank, Lines, Prescription.Rows.value(0).NhifCode, Prescription.BookletNo);
}

void TellWhatIsMissing(const QStringList& Sentences)
{
    if (!Sentences.isEmpty())
        ShowWarning("Не всичко от е-рецептата може да бъде отпуснато:\r\n\r\n" + Sentences.join("\r\n"));
}
