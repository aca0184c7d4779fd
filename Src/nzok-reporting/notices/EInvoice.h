#pragma once

#include "Platform/xml/XMLDocument.h"

#include <QDate>

// The electronic invoice with which the pharmacy answers a monthly notice of the fund; a credit or debit note
// where the notice names an earlier invoice.

struct TEInvoiceHead {
    qint64 No = 0;
    QDate Date;
    QString PharmacyNo, ContractNo;
    QDate ContractDate;
};

// Raises with what the user must mend: an office that nobody knows, a setting without data.
TXMLDocument BuildEInvoiceXML(const TXMLDocument& Notice, const TEInvoiceHead& Head);

// What a stored one says. Of a note, the invoice is the one that it corrects.
struct TStoredEInvoice {
    QString InvoiceNo, CorrectionNo, ContractNo, PharmacyNo;
    QDate InvoiceDate, CorrectionDate, ContractDate;
};
TStoredEInvoice ReadEInvoiceHeader(int FileStoreID);

QDate ParsePISDate(const QString& Text); // "2024-05-31", with or without a time; raises when it is none
