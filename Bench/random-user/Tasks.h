#pragma once

#include "Bench/random-user/Habits.h"

// An everyday task, from its lines in the menu to what it leaves in the database.
struct TTask {
    struct THabit {
        QString Window; // a part of the window's name
        QStringList Steps;
    };

    QString Name;
    QStringList Lines;          // lines of the menu, one after another
    std::vector<THabit> Habits; // its steps in some windows; in others the usual ones
    const char* Traces;         // a query that counts what the task leaves; null: it shows a report

    QStringList StepsIn(const QString& Window, const TAny& Any) const;
};

// Makes all tasks, with goods, people and quantities chosen by chance. The pharmacy must be open.
std::vector<TTask> EverydayTasks(const TAny& Any);

// How a task has ended, as a line of the file "tasks".
struct TTaskEnd {
    int Number = 0;
    QString Name, Stopped; // the program's last message; empty when the task succeeded
};
QList<TTaskEnd> ReadTaskEnds(const QString& File);
