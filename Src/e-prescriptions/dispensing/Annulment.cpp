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
        return; // an earlier try did get through
    NoteNHISAnnulment(Dispensation.RecordID, Now);
    AskNHIS(BuildNHISAnnulment(Dispensation.Prescription, Dispensation.Dispensation, Reason, Pharmacist));
    DeleteDispenseRecord(Dispensation.RecordID);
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
struct TKeptGoods {
    bool IsLess = true; // than he was given
    QList<TDispensedLine> Lines = {};
};

TKeptGoods ReadKeptGoods(int SaleID)
{
    const auto Rows = OpenQuery(R"(
        SELECT I.ARTICLE_ID, SUM(I.GIVEN_QUANTITY) GIVEN,
               SUM((SELECT COALESCE(SUM(C.DELTA_QUANTITY), 0) FROM SALE_COR_ITEM C WHERE C.SALE_ITEM_ID = I.ID)) BACK,
               MIN(U.SEQUENCE_ID) SEQUENCE_ID, MIN(U.SUBSTITUTION_TYPE) KIND, MIN(U.SUBSTITUTION_REASON) REASON
        FROM SALE_ITEM I
        LEFT JOIN SALE_ITEM_SUBSTITUTION U ON U.ID = I.ID
        WHERE I.SALE_ID = :ID
        GROUP BY I.ARTICLE_ID)",
                                {{"ID", SaleID}});
    TKeptGoods Kept{.IsLess = Rows->IsEmpty()};
    for (TDataSet& Row = *Rows; !Row.IsEof(); Row.Next()) {
        TDispensedLine Line{Row["ARTICLE_ID"].AsInteger(),
                            Row["GIVEN"].AsInteger() + Row["BACK"].AsInteger()};
        if (!Row["SEQUENCE_ID"].IsNull())
            Line.Substitution = {Row["SEQUENCE_ID"].AsString(), Row["KIND"].AsString(),
                                 Row["REASON"].AsString()};
        Kept.IsLess |= Row["BACK"].AsInteger() < 0;
        if (Line.Quantity > 0)
            Kept.Lines += Line;
    }
    return Kept;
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
        ShowCustomMessageOK("В НЗИС е регистрирано отпускане само на лекарствата, които пациентът задържа.");
    } catch (const EAbort&) {
    } catch (const EError& Error) {
        ShowError("Отпускането в НЗИС не е поправено. Проверете е-рецептата там:\r\n" + Error.Message());
    }
}

void TellWhoCanAnnul(const TSaleNRNs& Dispensation)
{
    ShowWarning("Отпускането по е-рецептата на тази продажба остава регистрирано в НЗИС, но номерът му не е "
                "получен и не може да бъде анулирано оттук.\r\n"
                "Поискайте анулирането от НЗИС, иначе пациентът не може да получи лекарствата отново.\r\n\r\n"
                "НРН предписване: " +
                Dispensation.Prescription);
}

} // namespace

void AnnulSaleDispensation(int SaleID)
{
    const TSaleNRNs NRNs = GetSaleNHISNrns(SaleID);
    if (NRNs.Prescription.isEmpty())
        ShowCustomMessage("Не са открити данни за НРН-предписване за избраната рецепта!");
    else if (NRNs.Dispensation.isEmpty() && NRNs.IsDispensed)
        TellWhoCanAnnul(NRNs);
    else if (NRNs.Dispensation.isEmpty())
        ShowCustomMessage("Не са открити данни за НРН-отпускане за избраната рецепта!");
    else
        AnnulNHISDispensation(NRNs);
}

// A dispensation or an annulment may have got no answer. False when nobody can say what became of it.
static bool SettleSale(const QString& PrescriptionNRN)
{
    try {
        SettleWithNHIS(PrescriptionNRN, EnsureNHISPharmacistData().UIN);
        return true;
    } catch (const EError& Error) {
        ShowWarning(
            "Не е известно дали отпускането по е-рецептата на тази продажба е регистрирано в НЗИС.\r\n"
            "Проверете по-късно с \"Анулиране на отпускане по е-рецепта (НЗИС)\" от списъка с "
            "продажбите, иначе пациентът може да не получи лекарствата отново.\r\n\r\n"
            "НРН предписване: " +
            PrescriptionNRN + "\r\n" + (dynamic_cast<const EAbort*>(&Error) ? "" : Error.Message()));
        return false;
    }
}

void OfferToAnnulDispensation(int SaleID)
{
    const QString Prescription = GetSaleNHISNrns(SaleID).Prescription;
    if (Prescription.isEmpty() || (HasUnansweredDispensation(Prescription) && !SettleSale(Prescription)))
        return;
    const TSaleNRNs NRNs = GetSaleNHISNrns(SaleID);
    if (NRNs.Dispensation.isEmpty()) {
        if (NRNs.IsDispensed)
            TellWhoCanAnnul(NRNs);
        return;
    }
    const TKeptGoods Kept = ReadKeptGoods(SaleID);
    if (!Kept.IsLess)
        return;
    const std::optional<TNHISPrescription> Stored = LoadNHISPrescriptionOfSale(SaleID);
    if (!Stored) {
        AnnulNHISDispensation(NRNs,
                              "Личните данни на пациента са изтрити и тук вече не се знае какво е отпуснато по "
                              "е-рецептата.\r\nЖелаете ли да анулирате отпускането изцяло?");
        return;
    }
    TNHISDispensation Dispensation(*Stored);
    QList<TDispensedLine> Lines = Kept.Lines;
    Lines.removeIf([&](const TDispensedLine& Line) { return !Dispensation.MedicationOf(Line); });
    if (Lines.isEmpty())
        AnnulNHISDispensation(NRNs,
                              "Отпускането по е-рецептата на тази продажба остава регистрирано в НЗИС.\r\n"
                              "Желаете ли да го анулирате изцяло?");
    else if (Confirm(
                 "Част от лекарствата по е-рецептата са върнати, а в НЗИС са отпуснати всички.\r\n"
                 "Желаете ли там да останат само тези, които пациентът задържа?\r\n\r\nНРН предписване: " +
                 Prescription))
        RegisterKept(Dispensation, SaleID, Lines);
}
