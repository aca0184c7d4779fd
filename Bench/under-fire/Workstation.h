#pragma once

#include <QStringList>

#include <functional>

class TForm;

enum class EJob { StockUp, Till, Receiving, WriteOffs, Reports, Ordering, FundLists };

// What the process of a workstation is started with.
struct TOrders {
    EJob Job = EJob::Till;
    QString Database = {};
    QString Folder = {}; // the workstation's own, within the pharmacy's
    int Till = 0;
    int Last = 0;           // the customer or delivery at which its last run ended; 0: none
    int Next = 1, Step = 1; // the numbers of the next ones
    int PauseMs = 0;        // the average time from the beginning of one to that of the next
    bool IsDoomed = false;
    int Gateway = 0, Chain = 0, Supplier = 0; // the ports of the services

    QStringList Words() const;
    static TOrders Read(const QStringList& Words);
};

inline const QString ClosingTimeFile = "closing-time"; // in the pharmacy's folder: everybody goes home

// Starts like the program, works until closing time, and answers the exit code.
int RunWorkstation(const TOrders& Orders);

// The rest is for the jobs.

// Sends a line to the process that has started this one. It has arrived in the pipe when this returns.
void Tell(const char* Word, const QVariant& What);

// Writes a line about the work into a file, to be read when a fault is searched for.
void Note(const QString& Text);

// Calls Work with one number after the other, at the pace that the orders ask for.
void UntilClosingTime(const TOrders& Orders, const std::function<void(int Number)>& Work);

// Answers modal windows. Answer returns true for those that it knows; all others are reported and closed.
void AnswerWindows(std::function<bool(TForm& Window, const QString& Text)> Answer);

void ActIn(TForm& Window, const QString& Action);

void WorkAtTill(const TOrders& Orders);
void ReceiveDeliveries(const TOrders& Orders);
void WriteGoodsOff(const TOrders& Orders);
void RunReports(const TOrders& Orders);
void SendOrders(const TOrders& Orders);
void ApplyFundLists(const TOrders& Orders);
