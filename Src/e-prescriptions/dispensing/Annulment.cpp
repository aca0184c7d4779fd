#include "Src/e-prescriptions/dispensing/Annulment.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/e-prescriptions/dispensing/Dispensation.h"
#include "Src/e-prescriptions/dispensing/Pharmacist.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/shared-ui/messages/CustomMessages.h"

TNHISPrescription SettleWithNHIS(const QString& PrescriptionNRN, const QString& SenderID)
{
    const TNHISXml Answer = AskNHIS(BuildNHISSearch(SearchByNRN, PrescriptionNRN, SenderID));
    const TNHISPrescription Now = ReadNHISPrescription(Answer.ToText(), PrescriptionNRN);
    SettleUnansweredDispensations(Now);
    return Now;
}

void SendAnnulment(const TSaleNRNs& Dispensation, const QString& Reason, const TNHISPharmacist& Pharmacist)
{
    const TNHISPrescription Now = SettleWithNHIS(Dispensation.Prescription, Pharmacist.UIN);
    if (!IsOnRecord(Dispensation.RecordID))
        return; // an earlier try got through after all
    NoteNHISAnnulment(Dispensation.RecordID, Now);
    AskNHIS(BuildNHISAnnulment(Dispensation.Prescription, Dispensation.Dispensation, Reason, Pharmacist));
    ForgetDispensation(Dispensation.RecordID);
}

bool AnnulNHISDispensation(const TSaleNRNs& Dispensation, const QString& Question)
{
    if (!Confirm(Question + "\r\n\r\nНРН предписване: " + Dispensation.Prescription +
                 "\r\nНРН отпускане: " + Dispensation.Dispensation))
        return false;
    QString Reason;
    while (Reason.trimmed().isEmpty())
        if (!InputQueryDlg("Анулиране в НЗИС", "Причина за анулирането:", Reason))
            return false;
    try {
        SendAnnulment(Dispensation, Reason.trimmed(), EnsureNHISPharmacistData());
    } catch (const EAbort&) {
        return false;
    } catch (const EError& Error) {
        ShowError("Възникнаха следните грешки при анулирането на отпускането в НЗИС:\r\n" + Error.Message());
        return false;
    }
    ShowCustomMessageOK("Отпускането по е-рецептата е анулирано в НЗИС.");
    return true;
}

namespace {

// What the customer still has of a sale.
QList<TDispensedLine> ReadKeptLines(int SaleID)
{
    const auto Rows = OpenQuery(R"(
        SELECT I.ARTICLE_ID, MAX(I.SOLD_AS) SOLD_AS,
               SUM(I.GIVEN_QUANTITY
                   + (SELECT COALESCE(SUM(C.DELTA_QUANTITY), 0) FROM SALE_COR_ITEM C WHERE C.SALE_ITEM_ID = I.ID)) KEPT,
               MIN(U.SEQUENCE_ID) SEQUENCE_ID, MIN(U.SUBSTITUTION_TYPE) KIND, MIN(U.SUBSTITUTION_REASON) REASON
        FROM SALE_ITEM I
        LEFT JOIN SALE_ITEM_SUBSTITUTION U ON U.ID = I.ID
        WHERE I.SALE_ID = :ID
        GROUP BY I.ARTICLE_ID)",
                                {{"ID", SaleID}});
    QList<TDispensedLine> Kept;
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        TDispensedLine Line{Row["ARTICLE_ID"].AsInteger(), Row["KEPT"].AsInteger()};
        Line.SoldAs = Row["SOLD_AS"].AsString();
        if (!Row["SEQUENCE_ID"].IsNull())
            Line.Substitution = {Row["SEQUENCE_ID"].AsString(), Row["KIND"].AsString(),
                                 Row["REASON"].AsString()};
        if (Line.Quantity > 0)
            Kept += Line;
    }
    return Kept;
}

bool HasReturns(int SaleID)
{
    return QueryHasRows(R"(SELECT 1
                           FROM SALE_ITEM I
                           JOIN SALE_COR_ITEM C ON C.SALE_ITEM_ID = I.ID
                           WHERE I.SALE_ID = :ID AND C.DELTA_QUANTITY <> 0)",
                        {{"ID", SaleID}});
}

void TellWhatIsRegistered()
{
    ShowCustomMessageOK("В НЗИС е регистрирано отпускане само на лекарствата, които пациентът задържа.");
}

void RegisterKept(TNHISDispensation& Dispensation, int SaleID, const QList<TDispensedLine>& Lines)
{
    const auto Receiver = OpenQuery(
        "SELECT * FROM SALE_RECEIVER WHERE ID = :ID AND IS_SAME_AS_CUSTOMER = 'F'", {{"ID", SaleID}});
    if (!Receiver->IsEmpty())
        Dispensation.Receiver = {(*Receiver)["IDENTIFIER_TYPE"].AsInteger(),
                                 (*Receiver)["IDENTIFIER"].AsString(), (*Receiver)["FIRST_NAME"].AsString(),
                                 (*Receiver)["LAST_NAME"].AsString()};
    try {
        Dispensation.Register(SaleID, Lines, EnsureNHISPharmacistData());
        TellWhatIsRegistered();
    } catch (const EAbort&) {
    } catch (const EError& Error) {
        ShowError(
            "Отпускането в НЗИС не е поправено. За да опитате отново, изберете \"Анулиране на отпускане по "
            "е-рецепта (НЗИС)\" от списъка с продажбите.\r\n\r\n" +
            Error.Message());
    }
}

// Takes from Kept what this dispensation has given, and leaves the rest to others. Answers nothing when the
// patient keeps all that it has given.
std::optional<QList<TDispensedLine>> TakeKeptOf(const TDispenseRecord& Record, QList<TDispensedLine>& Kept)
{
    const TNHISDispensation Dispensation(Record);
    QList<TDispensedLine> Own;
    for (TDispensedLine& Line : Kept)
        if (const int Units = std::min(Line.Quantity, Dispensation.RegisteredUnitsOf(Line)); Units > 0) {
            Own += Line;
            Own.last().Quantity = Units;
            Line.Quantity -= Units;
        }
    if (!Record.Items.isEmpty() && Dispensation.IsRegisteredAs(Own))
        return {};
    return Own;
}

// After a return, the dispensation of what the patient keeps may be annulled but not registered again. False
// when there is no such thing.
bool OfferToRegister(int SaleID, const QList<TDispensedLine>& Kept)
{
    std::optional<TNHISPrescription> Prescription = LoadNHISPrescriptionOfSale(SaleID);
    if (!Prescription || !HasReturns(SaleID))
        return false;
    for (TNHISMedication& Each : Prescription->Medications)
        Each.IsSelected = true;
    TNHISDispensation Dispensation(*Prescription);
    const auto IsPrescribed = [&](const TDispensedLine& Line) { return Dispensation.MedicationOf(Line); };
    if (std::ranges::none_of(Kept, IsPrescribed)) // the rest was bought beside it
        return false;
    if (Confirm(
            "Пациентът задържа част от лекарствата по е-рецептата, а отпускането им не е регистрирано в НЗИС.\r\n"
            "Желаете ли да го регистрирате сега?\r\n\r\nНРН предписване: " +
            Prescription->NRN))
        RegisterKept(Dispensation, SaleID, Kept);
    return true;
}

void TellWhoCanAnnul(const QString& PrescriptionNRN)
{
    ShowWarning("Отпускането по е-рецептата на тази продажба остава регистрирано в НЗИС, но номерът му не е "
                "получен и не може да бъде анулирано оттук.\r\n"
                "Поискайте анулирането от НЗИС, иначе пациентът не може да получи лекарствата отново.\r\n\r\n"
                "НРН предписване: " +
                PrescriptionNRN);
}

// Offers to annul what came back; what the patient keeps stays dispensed.
void OfferToCorrect(const TDispenseRecord& Record, int SaleID, const QList<TDispensedLine>& Kept)
{
    const TSaleNRNs NRNs{Record.ID, Record.PrescriptionNRN, Record.DispensationNRN, true};
    if (Record.DispensationNRN.isEmpty())
        return TellWhoCanAnnul(Record.PrescriptionNRN);
    if (Record.Items.isEmpty()) {
        AnnulNHISDispensation(NRNs, "Какво е отпуснато по тази е-рецепта, вече не се пази тук.\r\n"
                                    "Желаете ли да анулирате отпускането изцяло?");
    } else if (Kept.isEmpty()) {
        if (AnnulNHISDispensation(
                NRNs, "Отпускането по е-рецептата на тази продажба остава регистрирано в НЗИС.\r\n"
                      "Желаете ли да го анулирате изцяло?"))
            ForgetUnregistered(Record.ID);
    } else if (Confirm(
                   "Част от лекарствата по е-рецептата са върнати, а в НЗИС са отпуснати всички.\r\n"
                   "Желаете ли там да останат само тези, които пациентът задържа?\r\n\r\nНРН предписване: " +
                   Record.PrescriptionNRN)) {
        TNHISDispensation Dispensation(Record);
        RegisterKept(Dispensation, SaleID, Kept);
    }
}

// Finds out what became of a dispensation or an annulment that got no answer. For a day the prescription
// itself tells it.
void SettleSale(int SaleID)
{
    for (const QString& NRN : UnansweredOfSale(SaleID))
        try {
            SettleWithNHIS(NRN, EnsureNHISPharmacistData().UIN);
            if (UnansweredOfSale(SaleID).contains(NRN))
                ShowWarning(
                    "Отпускането по е-рецептата на тази продажба остана без отговор, и НЗИС може още да го "
                    "води.\r\nАко пациентът не може да получи лекарствата отново, поискайте анулирането му "
                    "от НЗИС.\r\n\r\nНРН предписване: " +
                    NRN);
        } catch (const EError& Error) {
            ShowWarning(
                "Не е известно дали отпускането по е-рецептата на тази продажба е регистрирано в НЗИС.\r\n"
                "Проверете по-късно с \"Анулиране на отпускане по е-рецепта (НЗИС)\" от списъка с "
                "продажбите, иначе пациентът може да не получи лекарствата отново.\r\n\r\n"
                "НРН предписване: " +
                NRN + "\r\n" + (dynamic_cast<const EAbort*>(&Error) ? "" : Error.Message()));
        }
}

} // namespace

void AnnulSaleDispensation(int SaleID)
{
    SettleSale(SaleID);
    const QList<TDispenseRecord> Records = DispensationsOfSale(SaleID);
    QList<TDispensedLine> Kept = ReadKeptLines(SaleID);
    if (Records.isEmpty() && !OfferToRegister(SaleID, Kept))
        ShowCustomMessage(GetSaleNHISNrns(SaleID).Prescription.isEmpty()
                              ? "Не са открити данни за НРН-предписване за избраната рецепта!"
                              : "Не са открити данни за НРН-отпускане за избраната рецепта!");
    // Without a return there is nothing to correct: a pack may only have got other units since.
    const bool MayCorrect = Kept.isEmpty() || HasReturns(SaleID);
    for (const TDispenseRecord& Record : Records) {
        const auto Left = TakeKeptOf(Record, Kept);
        const bool HasNumber = !Record.DispensationNRN.isEmpty();
        if (!Left && MayCorrect && !HasNumber) // only the answer to the correction was lost
            TellWhatIsRegistered();
        else if ((Left && MayCorrect) || !HasNumber)
            OfferToCorrect(Record, SaleID, Left.value_or(QList<TDispensedLine>()));
        else
            AnnulNHISDispensation({Record.ID, Record.PrescriptionNRN, Record.DispensationNRN});
    }
}

void OfferToAnnulDispensation(int SaleID)
{
    SettleSale(SaleID);
    QList<TDispensedLine> Kept = ReadKeptLines(SaleID);
    for (const TDispenseRecord& Record : DispensationsOfSale(SaleID))
        if (const auto Left = TakeKeptOf(Record, Kept))
            OfferToCorrect(Record, SaleID, *Left);
}
