#include "Src/back-office/backup/GivenNumbers.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Src/core/documents/DocumentNumbers.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/RecoveryCheck.h"

namespace {

// Tables whose numbers leave a gap after a restore: other programs know documents and their lines by these
// IDs. Articles and users are not among them: people type the numbers of articles, and a receipt has room for
// four digits of a user's.
const QString Documents =
    "ACC_DOCUMENT ACC_DOCUMENT_ITEM CONSIGN_REPORT CUSTOMER DELIVERY DELIVERY_ITEM DELIVERY_ORDER "
    "DELIVERY_ORDER_ITEM EMVS_BULK_OPERATION EMVS_PACK EMVS_PACK_OPERATION INV_COR INV_COR_ITEM "
    "INV_COR_TRANSFER NHIF_REPORT_MN_DATA NHIF_REPORT_XML_DATA NHIS_SALE PARCEL RZOK_COR_INVOICE "
    "RZOK_INVOICE SALE SALE_COR SALE_COR_ITEM SALE_ITEM STORE_TRANSFER STORE_TRANSFER_ITEM "
    "VETERAN_REPORT WS_ORDER WS_ORDER_ITEM";

void RaiseSaleCount(TTransaction& Restored, const QVariantList& Device)
{
    const TParams Count{{"SERIAL", Device[0]}, {"NEXT_NO", Device[2]}, {"IS_LOST", Device[3]}};
    Execute(Restored,
            R"(UPDATE N18_FISCAL_DEVICE
               SET SALE_NO = MAXVALUE(SALE_NO, :NEXT_NO), IS_COUNT_LOST = :IS_LOST
               WHERE SERIAL_NUMBER = :SERIAL)",
            Count);
    Execute(Restored,
            R"(INSERT INTO N18_FISCAL_DEVICE (ID, SERIAL_NUMBER, FM_NUMBER, SALE_NO, IS_COUNT_LOST)
               SELECT NEXT VALUE FOR N18_FISCAL_DEVICE_ID, :SERIAL, :MEMORY, :NEXT_NO, :IS_LOST
               FROM RDB$DATABASE
               WHERE NOT EXISTS (SELECT 1
                                 FROM N18_FISCAL_DEVICE
                                 WHERE SERIAL_NUMBER = :SERIAL AND FM_NUMBER = :MEMORY))",
            Count + TParams{{"MEMORY", Device[1]}});
}

QVariantList PharmacyOf(TTransaction& Reading)
{
    return FirstRow(Reading, "SELECT COALESCE(BULSTAT, ''), COALESCE(PHARMACY_NO, '') FROM COMPANY_DATA");
}

// Notes that the database was replaced on purpose. Workstations know what it had, and would take it for a
// copy that somebody has put there.
void NoteReplacement(TTransaction& Restored)
{
    const TParams Moment{{"NAME", DatabaseReplacedAt}, {"MOMENT", N18Now().toString(Qt::ISODate)}};
    Execute(Restored, "DELETE FROM TVN_ENV_VARS WHERE VAR_NAME = :NAME", Moment.mid(0, 1));
    Execute(
        Restored,
        "INSERT INTO TVN_ENV_VARS (ID, VAR_NAME, VAR_VALUE) VALUES (NEXT VALUE FOR TVN_ENV_VARS_ID, :NAME, :MOMENT)",
        Moment);
}

qint64 LastFundDocument(TTransaction& Old)
try {
    return FirstValue(Old, "SELECT MAX(DOCUMENT_NO) FROM FUND_DOCUMENT").toLongLong();
} catch (const EDatabaseError& Error) {
    if (Error.IsConnectionLost())
        throw;
    return 0; // a patch that broke off has taken the view away
}

} // namespace

std::optional<TGivenNumbers> ReadGivenNumbers(TTransaction& Old)
{
    TGivenNumbers Given;
    Given.Company = FirstRow(Old, R"(
        SELECT COALESCE(NEXT_INVOICE_NO, 1), ISSUE_INVOICES_FROM_PROGRAM, ARE_NUMBERS_LOST,
            COALESCE(NZOK_NEXT_EXPORT_NO, 0), COALESCE(LAST_FUND_DOCUMENT_NO, 0)
        FROM COMPANY_DATA
        WHERE EXISTS (SELECT 1 FROM SALE))");
    if (Given.Company.isEmpty())
        return std::nullopt;
    Given.Pharmacy = PharmacyOf(Old);
    Given.Company[4] = std::max(Given.Company[4].toLongLong(), LastFundDocument(Old));
    ForEachRow(Old, "SELECT SERIAL_NUMBER, FM_NUMBER, SALE_NO, IS_COUNT_LOST FROM N18_FISCAL_DEVICE", {},
               [&](const TStatement& Row) {
                   Given.Devices += QVariantList{Row.Value(0), Row.Value(1), Row.Value(2), Row.Value(3)};
               });
    return Given;
}

void GoOnBehind(const std::optional<TGivenNumbers>& Given, TTransaction& Restored)
{
    for (const QString& Document : Documents.split(' '))
        FirstValue(Restored,
                   QString("SELECT GEN_ID(%1_ID, %2) FROM RDB$DATABASE").arg(Document).arg(GapAfterRestore));
    NoteReplacement(Restored);
    const bool IsSamePharmacy = Given && Given->Pharmacy == PharmacyOf(Restored);
    if (!IsSamePharmacy) {
        // With neither sales nor a cash register it is a new pharmacy.
        Execute(Restored, "UPDATE N18_FISCAL_DEVICE SET IS_COUNT_LOST = 'T'");
        Execute(Restored, R"(UPDATE COMPANY_DATA
                             SET ISSUE_INVOICES_FROM_PROGRAM = 'F', ARE_NUMBERS_LOST = 'T'
                             WHERE EXISTS (SELECT 1 FROM SALE) OR EXISTS (SELECT 1 FROM N18_FISCAL_DEVICE))");
    }
    if (!Given)
        return;
    for (const QVariantList& Device : Given->Devices)
        RaiseSaleCount(Restored, Device);
    if (!IsSamePharmacy)
        return;
    const QVariantList& Company = Given->Company;
    Execute(Restored,
            R"(UPDATE COMPANY_DATA
               SET NEXT_INVOICE_NO = MAXVALUE(COALESCE(NEXT_INVOICE_NO, 0), :INVOICE),
                   ISSUE_INVOICES_FROM_PROGRAM =
                       IIF('T' IN (:HAS_INVOICES, :ARE_LOST), :HAS_INVOICES, ISSUE_INVOICES_FROM_PROGRAM),
                   ARE_NUMBERS_LOST = :ARE_LOST,
                   LAST_FUND_DOCUMENT_NO = :FUND_DOCUMENT,
                   NZOK_NEXT_EXPORT_NO = MAXVALUE(COALESCE(NZOK_NEXT_EXPORT_NO, 0), :EXPORT))",
            {{"INVOICE", Company[0]},
             {"HAS_INVOICES", Company[1]},
             {"ARE_LOST", Company[2]},
             {"EXPORT", Company[3]},
             {"FUND_DOCUMENT", Company[4]}});
}
