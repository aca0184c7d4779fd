#include "Src/e-prescriptions/dispensing/Dispensation.h"

#include "Src/core/Messages.h"
#include "Src/e-prescriptions/dispensing/Annulment.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleIdentity.h"

TNHISDispensation::TNHISDispensation(const TNHISPrescription& Prescription)
    : FPrescription(Prescription), FRecord(FindUnsoldDispensation(Prescription.NRN))
{
    if (FRecord)
        SelectRegistered();
}

TNHISDispensation::TNHISDispensation(const TDispenseRecord& Registered) : FRecord(Registered)
{
    SelectRegistered();
}

void TNHISDispensation::SelectRegistered()
{
    FPrescription = FRecord->Prescription;
    for (TNHISMedication& Medication : FPrescription.Medications)
        Medication.IsSelected = std::ranges::any_of(FRecord->Items, [&](const TDispensedItem& Item) {
            return Item.Group == Medication.Group && Item.SequenceID == Medication.SequenceID;
        });
}

// The medicines of the prescription that the line may be for: the selected ones, else the first. The pharmacy
// may keep one medicine as several articles.
QList<const TNHISMedication*> TNHISDispensation::MedicationsOf(const TDispensedLine& Line) const
{
    TArticle Given;
    Given.Load(Line.ArticleID);
    const auto Fits = [&](const TNHISMedication& Each) {
        if (Line.Substitution)
            return Each.SequenceID == Line.Substitution->SequenceID;
        const QString Code = FPrescription.IsOfFund() ? Each.NhifCode : Each.Code;
        return Each.ArticleID == Line.ArticleID ||
               (!Code.isEmpty() && Code == (!FPrescription.IsOfFund() ? Given.NSCRLP_CODE().trimmed()
                                            : Line.SoldAs.isEmpty()   ? Given.NZOK_CODE()
                                                                      : Line.SoldAs));
    };
    QList<const TNHISMedication*> Selected, Others;
    for (const TNHISMedication& Each : FPrescription.Medications)
        if (Each.Remaining > 0 && Fits(Each))
            (Each.IsSelected ? Selected : Others) += &Each;
    return Selected.isEmpty() ? Others.mid(0, 1) : Selected;
}

const TNHISMedication* TNHISDispensation::MedicationOf(const TDispensedLine& Line) const
{
    return MedicationsOf(Line).value(0);
}

QList<TDispensedLine> TNHISDispensation::LinesToSell() const
{
    QList<TDispensedLine> Lines;
    if (!FRecord) {
        for (const TNHISMedication& Each : FPrescription.Medications)
            if (Each.IsSelected && Each.ArticleID >= 0)
                Lines.append({Each.ArticleID, Each.ToAtomic(Each.Remaining, Each.ArticleID)});
        return Lines;
    }
    for (const TDispensedItem& Item : FRecord->Items) {
        const TNHISMedication* Medication = FPrescription.FindMedication(Item.Group, Item.SequenceID);
        TDispensedLine Line{Medication->ArticleID};
        if (!Item.SubstitutionType.isEmpty()) {
            Line.ArticleID = FindArticleIDByNHISCode(Item.Code);
            Line.Substitution = {Item.SequenceID, Item.SubstitutionType, Item.SubstitutionReason};
        }
        Line.Quantity = Medication->ToAtomic(Item.Quantity, Line.ArticleID);
        if (Line.ArticleID >= 0)
            Lines += Line;
    }
    return Lines;
}

QList<TNHISMedication> TNHISDispensation::UnknownMedicines() const
{
    QList<TNHISMedication> Unknown;
    for (const TNHISMedication& Each : FPrescription.Medications)
        if (!FRecord && Each.IsSelected && Each.ArticleID < 0)
            Unknown += Each;
    return Unknown;
}

// A medicine that is prescribed twice is one line in the sale: the line fills the first of them, and the last
// gets the rest.
QList<TDispensedItem> TNHISDispensation::ItemsOf(const QList<TDispensedLine>& Lines) const
{
    QList<TDispensedItem> Items;
    for (const TDispensedLine& Line : Lines) {
        const QList<const TNHISMedication*> Medications = MedicationsOf(Line);
        if (Medications.isEmpty() && FPrescription.IsOfFund())
            throw EError(FormatArticleIdentity(Line.ArticleID) +
                         " не е в е-рецептата. Ако замества предписано лекарство, отбележете го с Ctrl+F12.");
        int Rest = Line.Quantity;
        for (const TNHISMedication* Each : Medications) {
            const int Share = Each == Medications.back()
                                  ? Rest
                                  : std::min(Rest, Each->ToAtomic(Each->Remaining, Line.ArticleID));
            if (Share > 0)
                Items += ItemOf(*Each, Line, Share);
            Rest -= Share;
        }
    }
    return Items;
}

TDispensedItem TNHISDispensation::ItemOf(const TNHISMedication& Medication, const TDispensedLine& Line,
                                         int Quantity) const
{
    TDispensedItem Item;
    Item.Group = Medication.Group;
    Item.SequenceID = Medication.SequenceID;
    Item.Code = Medication.Code;
    Item.NhifCode = Medication.NhifCode;
    Item.Quantity = Medication.FromAtomic(Quantity, Line.ArticleID);
    Item.IsQuantityByForm = Medication.IsQuantityByForm;
    if (!Line.Substitution)
        return Item;

    TArticle Given;
    Given.Load(Line.ArticleID);
    Item.Code = Given.NSCRLP_CODE().trimmed();
    Item.NhifCode = !FPrescription.IsOfFund() ? QString()
                    : Line.SoldAs.isEmpty()   ? Given.NZOK_CODE()
                                              : Line.SoldAs;
    Item.SubstitutionType = Line.Substitution->Type;
    Item.SubstitutionReason = Line.Substitution->Reason.trimmed();
    if (Item.Code.isEmpty())
        throw EError("Заместващата стока " + FormatArticleIdentity(Line.ArticleID) +
                     " няма код по НСЦРЛП. Въведете го в номенклатурата на стоките.");
    return Item;
}

// Looks for the dispensation anew. Since it was read, a lost answer may have been settled, and another
// workstation may have sold or annulled it.
void TNHISDispensation::RenewRecord(int SaleID, const QString& SenderID)
{
    if (HasUnansweredDispensation(FPrescription.NRN))
        SettleWithNHIS(FPrescription.NRN, SenderID);
    if (FRecord && IsOnRecord(FRecord->ID))
        RefuseSoldElsewhere(FRecord->ID, SaleID);
    else
        FRecord = FindSaleDispensation(FPrescription.NRN, SaleID);
}

bool TNHISDispensation::IsRegisteredAs(const QList<TDispensedLine>& Lines) const
{
    return FRecord && std::ranges::is_permutation(FRecord->Items, ItemsOf(Lines));
}

int TNHISDispensation::RegisteredUnitsOf(const TDispensedLine& Line) const
{
    int Units = 0;
    for (const TNHISMedication* Each : MedicationsOf(Line))
        for (const TDispensedItem& Item : FRecord->Items)
            if (Item.Group == Each->Group && Item.SequenceID == Each->SequenceID)
                Units += Each->ToAtomic(Item.Quantity, Line.ArticleID);
    return Units;
}

void TNHISDispensation::Register(int SaleID, const QList<TDispensedLine>& Lines,
                                 const TNHISPharmacist& Pharmacist)
{
    RenewRecord(SaleID, Pharmacist.UIN);
    const QList<TDispensedItem> Items = ItemsOf(Lines);
    if (IsRegisteredAs(Lines))
        return;
    if (FRecord) {
        if (NRN().isEmpty())
            throw EError(
                "НЗИС е приел отпускане с други количества, но номерът му не е получен и то не може да "
                "бъде анулирано. Върнете редовете на продажбата, както бяха.");
        SendAnnulment({FRecord->ID, FPrescription.NRN, NRN()}, "Промяна на отпуснатото", Pharmacist);
        FRecord.reset();
    }
    if (Items.isEmpty())
        throw EError("В продажбата няма лекарство от е-рецептата. Отбележете заместващите с Ctrl+F12.");

    const QString EarlierLrn = FindUnansweredLrn(SaleID, FPrescription.NRN, Items);
    const TNHISXml Request =
        BuildNHISDispensationXml(FPrescription.NRN, Items, Pharmacist, Receiver, EarlierLrn);
    // Reads the prescription again: others may have dispensed from it since it was opened here, and that
    // isn't to pass for this request's doing.
    const int RecordID =
        NoteNHISDispensation(SaleID, SettleWithNHIS(FPrescription.NRN, Pharmacist.UIN), Request);
    const TNHISXml Answer = SendNHISMessage(Request);
    if (Answer.IsRefusal() && !EarlierLrn.isEmpty()) { // the earlier request may have come late
        SettleWithNHIS(FPrescription.NRN, Pharmacist.UIN);
        FRecord = FindSaleDispensation(FPrescription.NRN, SaleID);
        if (FRecord)
            return;
    }
    SaveNHISDispensationResult(RecordID, Answer);
    if (Answer.IsRefusal())
        throw EError(Answer.GetErrorsText());
    FRecord = {RecordID, FPrescription.NRN, ReadDispensationNRN(Answer), FPrescription, Items};
}

QString TNHISDispensation::Test(const QList<TDispensedLine>& Lines, const TNHISPharmacist& Pharmacist) const
{
    return SendNHISMessage(BuildNHISDispensationXml(FPrescription.NRN, ItemsOf(Lines), Pharmacist, Receiver),
                           true)
        .ToText();
}

void TNHISDispensation::Store(int SaleID) const
{
    if (FRecord)
        AttachDispensation(FRecord->ID, SaleID);
    else
        NoteUnregisteredSale(SaleID, FPrescription);
}

void TNHISDispensation::Discard()
{
    const std::optional<TDispenseRecord> Unsold = FindUnsoldDispensation(FPrescription.NRN);
    const bool IsOurs = FRecord && Unsold && Unsold->ID == FRecord->ID;
    if (IsOurs && !NRN().isEmpty() &&
        AnnulNHISDispensation({FRecord->ID, FPrescription.NRN, NRN()},
                              "Продажбата е отказана, а отпускането е регистрирано в НЗИС.\r\n"
                              "Желаете ли да го анулирате?"))
        FRecord.reset();
    else if (IsOurs)
        ShowWarning("Отпускането остава регистрирано в НЗИС без продажба.\r\n"
                    "Потърсете е-рецептата отново, за да я довършите или да го анулирате.");
    else if (HasUnansweredDispensation(FPrescription.NRN))
        ShowWarning("Не е известно дали НЗИС е приел отпускането.\r\n"
                    "Потърсете е-рецептата отново, за да проверите.");
}
