#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/database/SeenRows.h"
#include "Src/nzok-reporting/notices/EInvoice.h"

#include <functional>

// The fund's monthly notices and the electronic invoices that answer them: NHIF_REPORT_MN_DATA. What can't be
// read is refused before anything is stored.

// Asks the fund for the notices of a period and for the files that the pharmacy lacks. OnFile hears how far
// it is.
void RefreshNotices(QDate First, QDate Last, const std::function<void(int At, int Count)>& OnFile);

// A notice that came by other means; answers the first day of its period. One that is there already raises
// ENoticeExists.
struct ENoticeExists : EError {
    ENoticeExists(const QString& No, QDate From);
    const QDate From;
};
QDate LoadNoticeFile(const QString& FileName);

// The number of the notice's invoice; before it is issued, that of the half-month's financial report on
// paper, whose place it takes. 0 without either.
qint64 OwnFundDocumentNo(int NoticeID);

// Makes the notice's invoice, or makes it anew. Its number is drawn with it: where another document has that
// by now, or somebody else has dealt with the notice since it was seen, nothing is stored.
void IssueEInvoice(int NoticeID, const TSeenRows& Notice, const TEInvoiceHead& Head, const QString& FileName);

int StoreFundFile(const QString& Name, const QByteArray& Bytes); // its number in the file store

Currency NoticeSum(int FileStoreID); // below 0 where it takes something back

// What the fund wants to hear with the invoice to a notice.
QString EInvoicePurpose(int NoticeID);
