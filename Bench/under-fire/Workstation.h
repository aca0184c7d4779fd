#pragma once

#include <QStringList>

#include <functional>

class TForm;

enum class EJob { StockUp, Till, Receiving, WriteOffs, Reports, Ordering, FundLists };

// What a workstation's process is started with.
struct TOrders {
    EJob Job = EJob::Till;
    QString Database = {};
    QString Folder = {}; // its own, within that of the pharmacy
    int Till = 0;
    int Last = 0;           // the customer or the delivery that it was at when it last ran; 0: none
    int Next = 1, Step = 1; // the numbers of those to come
    int PauseMs = 0;        // from the beginning of one to that of the next, on average
    bool IsDoomed = false;
    int Gateway = 0, Chain = 0, Supplier = 0; // where the services listen

    QStringList Words() const;
    static TOrders Read(const QStringList& Words);
};

inline const QString ClosingTimeFile = "closing-time"; // in the pharmacy's folder: everybody goes home

// Starts as the program does, does the job until closing time, and answers the exit code.
int RunWorkstation(const TOrders& Orders);

// For the jobs.

// A line to the one who started this process; it is out when this returns.
void Tell(const char* Word, const QVariant& What);

// A line of what was seen and done, which whoever looks for a fault finds with the evidence.
void Note(const QString& Text);

// Calls Work with one number after the other, at the pace of the orders.
void UntilClosingTime(const TOrders& Orders, const std::function<void(int Number)>& Work);

// Who sits at the workstation answers true for a window that he knows; any other is told of, and closed.
void AnswerWindows(std::function<bool(TForm& Window, const QString& Text)> Answer);

void ActIn(TForm& Window, const QString& Action);

void WorkAtTill(const TOrders& Orders);
void ReceiveDeliveries(const TOrders& Orders);
void WriteGoodsOff(const TOrders& Orders);
void RunReports(const TOrders& Orders);
void SendOrders(const TOrders& Orders);
void ApplyFundLists(const TOrders& Orders);
