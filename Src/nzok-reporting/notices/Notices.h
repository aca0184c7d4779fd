#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/database/SeenRows.h"
#include "Src/nzok-reporting/notices/EInvoice.h"

#include <functional>

// The fund's monthly notices and the electronic invoices that answer them: NHIF_REPORT_MN_DATA. A notice that
// can't be read is refused before anything is stored.

constexpr int BudgetRowOfInsured = 24, BudgetRowOfForeigners = 25; // NOM_BUDGET_PAR_ROW_CODE
constexpr int ReportNotice = 5, CorrectionNotice = 2;              // MONTHNOTIF_FILE_TYPE_ID

// Asks the fund for the notices of a period, and for the files
// that the pharmacy lacks. OnFile is called for each file.
void RefreshNotices(QDate First, QDate Last, const std::function<void(int At, int Count)>& OnFile);

// Raised when a notice that is loaded from a file is there already.
struct ENoticeExists : EError {
    ENoticeExists(const QString& No, QDate From);
    const QDate From;
};
QDate LoadNoticeFile(const QString& FileName);

// The number of the notice's invoice. Before that is issued, it is the number of the half-month's financial
// report on paper, which the invoice replaces. 0 without either.
qint64 OwnFundDocumentNo(int NoticeID);

// Makes the notice's invoice, also when there is one already. Its number is drawn in the same unit. Nothing
// is stored when another document has the number by now, or when somebody else has dealt with the notice
// since the user saw it.
void IssueEInvoice(int NoticeID, const TSeenRows& Notice, const TEInvoiceHead& Head, const QString& FileName);

int StoreFundFile(const QString& Name, const QByteArray& Bytes); // its number in the file store

Currency NoticeSum(int FileStoreID); // below 0 when the notice takes something back

// The purpose that the fund wants to have named with the invoice to a notice.
QString EInvoicePurpose(int NoticeID);
