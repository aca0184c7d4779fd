#pragma once

#include "Platform/xml/XMLDocument.h"

#include <QDate>

// The electronic invoice with which the pharmacy answers a monthly notice of the fund. When the notice names
// an earlier invoice, it is a credit or debit note to that.

struct TEInvoiceHead {
    qint64 No = 0;
    QDate Date;
    QString PharmacyNo, ContractNo;
    QDate ContractDate;
};

// Raises what the user has to mend, such as an unknown office or a setting without data.
TXMLDocument BuildEInvoiceXML(const TXMLDocument& Notice, const TEInvoiceHead& Head);

// What a stored document tells. For a note, the invoice is the one that it corrects.
struct TStoredEInvoice {
    QString InvoiceNo, CorrectionNo, ContractNo, PharmacyNo;
    QDate InvoiceDate, CorrectionDate, ContractDate;
};
TStoredEInvoice ReadEInvoiceHeader(int FileStoreID);

QDate ParsePISDate(const QString& Text); // reads "2024-05-31", with or without a time; raises for other texts
