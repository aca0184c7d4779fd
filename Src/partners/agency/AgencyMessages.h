#pragma once

#include "Platform/xml/XMLDocument.h"

#include <QDateTime>
#include <QList>

class TStatement;

// A movement of a medicine as the drug agency is told of it. Quantities are those of the smallest unit.
struct TIALTransaction {
    TIALTransaction() = default;
    explicit TIALTransaction(const TStatement& Row); // a row of SP_SPR_SESPA_PERIOD_REPORT

    int Source = 0, LineID = 0;   // of the movement in STOCK_MOVE
    QVariant DocID;               // null when its document is gone
    QVariant SupplierID;          // null when the recipient is none
    int ArticleID = 0, Moved = 0; // Moved has the sign of the movement

    QDateTime ReportDate;
    QString DrugCode;
    int TrnType = 0;
    QString RecipientCode;
    int AvailableQty = 0;
    QString Notes, Country, BatchNo;
    QDateTime ExportPlannedDate;
    QString PostCode, RcptPostCode;
    int AtomicFactor = 1;

    qint64 ActorTrnNo() const; // our number of the transaction: the digit of the source, then the line
};

// The agency's answer for one movement.
struct TIALBriefTransactionInfo {
    qint64 ActorTransactionNo = 0;
    QString TransactionID;    // the agency's; empty when it has taken none
    int Status = 0;           // from 1 on a problem
    QString ErrorStatus = {}; // its codes, parted by semicolons
};

void AddSespaCredentials(TXMLNode& Root); // to be added to every request, after its own attributes
TXMLDocument NewSespaFilterDocument(const QStringList& Lines = {});

TXMLDocument NewBulkRequest(const QList<TIALTransaction>& Transactions);
QList<TIALBriefTransactionInfo> ReadBulkAnswers(const TXMLDocument& Reply);
TXMLDocument NewStornRequest(const QString& TransactionID, int Quantity, int AtomicFactor);
TXMLDocument NewZeroReportRequest(QDate Day);

// The agency's "2024-03-05T00:00:00+02:00"; null when it can't be read.
QDateTime ReadAgencyTime(const QString& Text);
