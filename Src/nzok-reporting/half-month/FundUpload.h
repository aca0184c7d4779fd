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
    QString Table, NumberColumn; // of the row
    int ID = -1;
    int FileStoreID = -1;
    QString Purpose = {}; // as the fund calls it; empty for the report
    QString Missing;      // what the user is told when the file is gone
    // Does the fund know nothing of such a document? Only asked when an answer was lost.
    std::function<bool()> FundLacksIt = [] { return false; };
    // What else changes in the database: with the fund's number, and while nobody knows whether it arrived.
    std::function<void()> OnArrived = [] {};
    std::function<void(bool IsUnderWay)> OnSending = [](bool) {};
};

// False when the user gives up. A document whose answer was lost isn't sent a second time before the fund,
// and then the user, has said that it didn't arrive.
bool SendToFund(const TFundUpload& Upload);

inline const QString RefusedByFund = "7"; // the code of a file that it doesn't take

// What the fund has made of it. The answer is kept as a log file, whose number is returned with it.
struct TFundResult {
    TNhifFileStatus Status;
    QByteArray Log;
};
TFundResult FetchResult(const TFundUpload& Upload);
void ShowFileStatus(const TNhifFileStatus& Status);
