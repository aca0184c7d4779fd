#include "Src/nzok-reporting/notices/EDocumentInfo.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/nzok-reporting/notices/Notices.h"

TEDocumentInvoiceInfo::TEDocumentInvoiceInfo()
{
    SetDialogFormCaption("Е-документ към НЗОК");
    SetEDocumentDate(N18Date());
    SetPharmacyContractDate(N18Date());
}

TDialogControls TEDocumentInvoiceInfo::GetDialogControls() const
{
    return {{"EDocumentInvoiceNo", "Е-документ No", MaxLength(10)},
            {"EDocumentDate", "Е-документ Дата"},
            {"PharmacyContractNo", "Договор No", MaxLength(50)},
            {"PharmacyContractDate", "Договор Дата"},
            {"NZOKPharmacyNo", "Код аптека", MaxLength(10)}};
}

void TEDocumentInvoiceInfo::Validate()
{
    const QVariant NoticeDate = GetQueryValue("SELECT ACC_DATE FROM NHIF_REPORT_MN_DATA WHERE ID = :ID",
                                              {{"ID", MonthlyNotificationID()}});
    try {
        DrawFundDocumentNo(EDocumentInvoiceNo().toLongLong(), OwnFundDocumentNo(MonthlyNotificationID()));
    } catch (const EError& Taken) {
        throw EInvalidProperty("EDocumentInvoiceNo", Taken.Message());
    }
    if (!EDocumentDate().isValid() || EDocumentDate() < NoticeDate.toDate())
        throw EInvalidProperty(
            "EDocumentDate", "Въведената дата на е-документ трябва да бъде равна или по-голяма от датата на "
                             "полумесечното извесие/известие след контрол!");
    if (EDocumentDate() > std::max(N18Date(), NoticeDate.toDate()) &&
        !Confirm(
            Format("Датата на е-документа, %s, още не е настъпила.\r\nЖелаете ли да го издадете с тази дата?",
                   {EDocumentDate().toString("dd.MM.yyyy")})))
        throw EAbort();
}
