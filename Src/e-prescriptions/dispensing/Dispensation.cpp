#include "Src/e-prescriptions/dispensing/Dispensation.h"

#include "Src/core/Messages.h"
#include "Src/e-prescriptions/dispensing/Pharmacist.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleIdentity.h"
#include "Src/shared-ui/messages/CustomMessages.h"

namespace {

void SendAnnulment(int RecordID, const QString& PrescriptionNRN, const QString& DispensationNRN,
                   const QString& Reason, const TNHISPharmacist& Pharmacist)
{
    AskNHIS(BuildNHISAnnulment(PrescriptionNRN, DispensationNRN, Reason, Pharmacist));
    DeleteDispenseRecord(RecordID);
}

bool AreSameItems(const QList<TDispensedItem>& A, const QList<TDispensedItem>& B)
{
    return std::ranges::is_permutation(A, B);
}

} // namespace

TNHISDispensation::TNHISDispensation(const TNHISPrescription& Prescription)
    : FPrescription(Prescription), FRecord(FindUnsoldDispensation(Prescription.NRN))
{
    if (!FRecord)
        return;
    FPrescription = FRecord->Prescription;
    for (TNHISMedication& Medication : FPrescription.Medications)
        Medication.IsSelected = std::ranges::any_of(FRecord->Items, [&](const TDispensedItem& Item) {
            return Item.Group == Medication.Group && Item.SequenceID == Medication.SequenceID;
        });
}

const TNHISMedication* TNHISDispensation::MedicationOf(const TDispensedLine& Line) const
{
    const TNHISMedication* Found = nullptr;
    for (const TNHISMedication& Medication : FPrescription.Medications) {
        const bool Fits = Line.Substitution ? Medication.SequenceID == Line.Substitution->SequenceID
                                            : Medication.ArticleID == Line.ArticleID;
        if (Fits && Medication.Remaining > 0 && (!Found || Medication.IsSelected > Found->IsSelected))
            Found = &Medication;
    }
    return Found;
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

QList<TDispensedItem> TNHISDispensation::ItemsOf(const QList<TDispensedLine>& Lines) const
{
    QList<TDispensedItem> Items;
    for (const TDispensedLine& Line : Lines) {
        const TNHISMedication* Medication = MedicationOf(Line);
        if (!Medication && FPrescription.IsOfFund())
            throw EError(FormatArticleIdentity(Line.ArticleID) +
                         " не е в е-рецептата. Ако замества предписано лекарство, отбележете го с Ctrl+F12.");
        if (!Medication || Line.Quantity <= 0)
            continue;
        TDispensedItem Item;
        Item.Group = Medication->Group;
        Item.SequenceID = Medication->SequenceID;
        Item.Code = Medication->Code;
        Item.NhifCode = Medication->NhifCode;
        Item.Quantity = Medication->FromAtomic(Line.Quantity, Line.ArticleID);
        Item.IsQuantityByForm = Medication->IsQuantityByForm;
        if (Line.Substitution) {
            TArticle Given;
            Given.Load(Line.ArticleID);
            Item.Code = Given.NSCRLP_CODE().trimmed();
            Item.NhifCode = FPrescription.IsOfFund() ? Given.NZOK_CODE() : QString();
            Item.SubstitutionType = Line.Substitution->Type;
            Item.SubstitutionReason = Line.Substitution->Reason.trimmed();
            if (Item.Code.isEmpty())
                throw EError("Заместващата стока " + FormatArticleIdentity(Line.ArticleID) +
                             " няма код по НСЦРЛП. Въведете го в номенклатурата на стоките.");
        }
        Items += Item;
    }
    return Items;
}

void TNHISDispensation::Settle(const QString& SenderID)
{
    if (FRecord || !HasUnansweredDispensation(FPrescription.NRN))
        return;
    const TNHISXml Now = AskNHIS(BuildNHISSearch(SearchByNRN, FPrescription.NRN, SenderID));
    SettleUnansweredDispensations(ReadNHISPrescription(Now.ToText(), FPrescription.NRN));
}

void TNHISDispensation::Register(int SaleID, const QList<TDispensedLine>& Lines,
                                 const TNHISPharmacist& Pharmacist)
{
    const QList<TDispensedItem> Items = ItemsOf(Lines);
    Settle(Pharmacist.UIN);
    if (!FRecord)
        FRecord = FindSaleDispensation(FPrescription.NRN, SaleID);
    if (FRecord && AreSameItems(FRecord->Items, Items))
        return;
    if (FRecord) {
        if (NRN().isEmpty())
            throw EError(
                "НЗИС е приел отпускане с други количества, но номерът му не е получен и то не може да "
                "бъде анулирано. Върнете редовете на продажбата, както бяха.");
        SendAnnulment(FRecord->ID, FPrescription.NRN, NRN(), "Промяна на отпуснатото", Pharmacist);
        FRecord.reset();
    }
    if (Items.isEmpty())
        throw EError("В продажбата няма лекарство от е-рецептата. Отбележете заместващите с Ctrl+F12.");

    const TNHISXml Request = BuildNHISDispensationXml(FPrescription.NRN, Items, Pharmacist);
    const int RecordID = NoteNHISDispensation(SaleID, FPrescription, Request);
    const TNHISXml Answer = SendNHISMessage(Request);
    SaveNHISDispensationResult(RecordID, Answer);
    if (Answer.IsRefusal())
        throw EError(Answer.GetErrorsText());
    FRecord = {RecordID, FPrescription.NRN, ReadDispensationNRN(Answer), FPrescription, Items};
}

QString TNHISDispensation::Test(const QList<TDispensedLine>& Lines, const TNHISPharmacist& Pharmacist) const
{
    return SendNHISMessage(BuildNHISDispensationXml(FPrescription.NRN, ItemsOf(Lines), Pharmacist), true)
        .ToText();
}

void TNHISDispensation::Store(int SaleID) const
{
    if (FRecord)
        AttachDispensation(FRecord->ID, SaleID);
}

void TNHISDispensation::Discard()
{
    const std::optional<TDispenseRecord> Unsold = FindUnsoldDispensation(FPrescription.NRN);
    const bool IsOurs = FRecord && Unsold && Unsold->ID == FRecord->ID;
    if (IsOurs && !NRN().isEmpty() &&
        AnnulNHISDispensation(FRecord->ID, FPrescription.NRN, NRN(),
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

bool AnnulNHISDispensation(int RecordID, const QString& PrescriptionNRN, const QString& DispensationNRN,
                           const QString& Question)
{
    if (!Confirm(Question + "\r\n\r\nНРН предписване: " + PrescriptionNRN +
                 "\r\nНРН отпускане: " + DispensationNRN))
        return false;
    QString Reason;
    while (Reason.trimmed().isEmpty())
        if (!InputQueryDlg("Анулиране на отпускане по е-рецепта", "Причина за анулирането:", Reason))
            return false;
    try {
        SendAnnulment(RecordID, PrescriptionNRN, DispensationNRN, Reason.trimmed(),
                      EnsureNHISPharmacistData());
    } catch (const EAbort&) {
        return false;
    } catch (const EError& Error) {
        ShowError("Възникнаха следните грешки при анулирането на отпускането в НЗИС:\r\n" + Error.Message());
        return false;
    }
    ShowCustomMessageOK("Отпускането по е-рецептата е анулирано в НЗИС.");
    return true;
}

void AnnulSaleDispensation(int SaleID)
{
    const TSaleNRNs NRNs = GetSaleNHISNrns(SaleID);
    if (NRNs.Prescription.isEmpty())
        ShowCustomMessage("Не са открити данни за НРН-предписване за избраната рецепта!");
    else if (NRNs.Dispensation.isEmpty())
        ShowCustomMessage("Не са открити данни за НРН-отпускане за избраната рецепта!");
    else
        AnnulNHISDispensation(NRNs.RecordID, NRNs.Prescription, NRNs.Dispensation);
}
