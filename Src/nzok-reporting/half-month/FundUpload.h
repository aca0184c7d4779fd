#pragma once

#include "Src/WS/gateway/FundCalls.h"

#include <QDate>

// A document on its way to the fund's information system: the report of a half-month, or an electronic
// invoice. Its row says how far it came, so that each step can be repeated after a crash:
//
//     SENDING_SINCE  the fund's number   the document
//     null           null                was never sent
//     set            null                was sent, and nobody knows whether it arrived
//     null           set                 is there
struct TFundUpload {
    QString Table, NumberColumn; // the table with the document's row, and the column for the fund's number
    int ID = -1;
    int FileStoreID = -1;
    QString Purpose = {}; // the fund's name for the purpose; empty for the report
    QString Missing;      // told to the user when the file is gone
    // Whether the fund's list lacks the document. Only called when an answer was lost.
    std::function<bool()> FundLacksIt = [] { return false; };
    // Further changes in the database: OnArrived when the fund's number is stored, OnSending while nobody
    // knows whether the document has arrived.
    std::function<void()> OnArrived = [] {};
    std::function<void(bool IsUnderWay)> OnSending = [](bool) {};
};

// Sends the document. False when the user gives up. When an answer was lost, it isn't sent again before the
// user has agreed that it didn't arrive.
bool SendToFund(const TFundUpload& Upload);

// What the fund has made of it. The answer is kept as a log file, whose number is returned with it.
struct TFundResult {
    TNhifFileStatus Status;
    QByteArray Log;
};
TFundResult FetchResult(const TFundUpload& Upload);
void ShowFileStatus(const TNhifFileStatus& Status);
