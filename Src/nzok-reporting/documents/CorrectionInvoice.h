#pragma once

#include "Platform/values/Currency.h"
#include "Platform/values/Published.h"

#include <QDateTime>

// The amounts of a note, as a whole and for each of the two parts of a financial report.
#define NOTE_AMOUNTS(Part)                                                                                   \
    PUBLISHED(int, Part##TYPE1_QUANTITY)                                                                     \
    PUBLISHED(int, Part##TYPE2_QUANTITY)                                                                     \
    PUBLISHED(int, Part##TYPE3_QUANTITY)                                                                     \
    PUBLISHED(Currency, Part##TYPE1_PRICE)                                                                   \
    PUBLISHED(Currency, Part##TYPE2_PRICE)                                                                   \
    PUBLISHED(Currency, Part##TYPE3_PRICE)                                                                   \
    PUBLISHED(Currency, Part##TOTAL_PRICE)                                                                   \
    PUBLISHED(Currency, Part##TOTAL_PRICE_VAT)

// A credit or debit note to the fund, which corrects an invoice or a financial report. For an invoice, type 1
// holds ordinary medicines, type 2 those by protocol, and type 3 life-saving ones, all without VAT. For a
// report, type 1 is what the fund owes, type 2 what patients have paid, and type 3 the fees. In a credit note
// the amounts are below 0.
class TNZOKCorrectionInvoice : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(int, USER_ID, -1)
    PUBLISHED(int, DOCUMENT_NO)
    PUBLISHED(QDateTime, DOCUMENT_DATE)
    PUBLISHED(int, RZOK_INVOICE_ID, -1)
    PUBLISHED(qint64, INVOICE_NO)
    PUBLISHED(QDateTime, INVOICE_DATE)
    PUBLISHED(QString, REMARK)
    NOTE_AMOUNTS()
    NOTE_AMOUNTS(PART1_)
    NOTE_AMOUNTS(PART2_)

public:
    TNZOKCorrectionInvoice();

    struct TCorrected {
        int ID = -1;
        qint64 No = 0;
        QDate First, Last; // the document's period
    };
    TCorrected Corrected() const; // the document as it is stored now

    bool IsNew() const { return ID() < 1; }
    void LoadByDocumentNo(int DocumentNo); // a new note keeps this number

    // Stores the note in one unit of work. A new note gets its number there, and a typed one is refused when
    // it is taken. A note without amounts is deleted. False when the user gives up before the first invoice.
    bool Save();
    void Print();
};

// Finds the document that a note may correct.
TNZOKCorrectionInvoice::TCorrected FindCorrected(const QString& Column, qint64 Value);
