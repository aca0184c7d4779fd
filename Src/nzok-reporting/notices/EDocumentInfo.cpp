#include "Src/nzok-reporting/notices/EDocumentInfo.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/InvoiceNumbers.h"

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
    const QVariantList Notice =
        GetQueryValue("SELECT E_INV_NUMBER, ACC_DATE FROM NHIF_REPORT_MN_DATA WHERE ID = :ID",
                      {{"ID", MonthlyNotificationID()}})
            .toList();
    try {
        DrawFundDocumentNo(EDocumentInvoiceNo().toLongLong(), Notice.value(0).toLongLong());
    } catch (const EError& Taken) {
        throw EInvalidProperty("EDocumentInvoiceNo", Taken.Message());
    }
    if (!EDocumentDate().isValid() || EDocumentDate() < Notice.value(1).toDate())
        throw EInvalidProperty(
            "EDocumentDate", "Въведената дата на е-документ трябва да бъде равна или по-голяма от датата на "
                             "полумесечното извесие/известие след контрол!");
    if (EDocumentDate() > std::max(N18Date(), Notice.value(1).toDate()) &&
        !Confirm(
            Format("Датата на е-документа, %s, още не е настъпила.\r\nЖелаете ли да го издадете с тази дата?",
                   {EDocumentDate().toString("dd.MM.yyyy")})))
        throw EAbort();
}
