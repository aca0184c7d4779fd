#include "Src/e-prescriptions/dispensing/Annulment.h"

#include "Src/core/Messages.h"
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

void OfferToAnnulDispensation(int SaleID)
{
    const TSaleNRNs NRNs = GetSaleNHISNrns(SaleID);
    if (!NRNs.Dispensation.isEmpty())
        AnnulNHISDispensation(NRNs,
                              "Отпускането по е-рецептата на тази продажба остава регистрирано в НЗИС.\r\n"
                              "Желаете ли да го анулирате изцяло?");
    else if (NRNs.IsDispensed)
        TellWhoCanAnnul(NRNs);
}
