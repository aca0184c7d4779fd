#pragma once

#include "Bench/random-user/Habits.h"

// An everyday task, from the menu to what is left of it.
struct TTask {
    struct THabit {
        QString Window; // a part of its name
        QStringList Steps;
    };

    QString Name;
    QStringList Lines;          // of the menu, one after another
    std::vector<THabit> Habits; // elsewhere everybody's
    const char* Traces;         // counts what those leave who come through; null: they see a report

    QStringList StepsIn(const QString& Window, const TAny& Any) const;
};

// Chance chooses goods, people and quantities. The pharmacy is open.
std::vector<TTask> EverydayTasks(const TAny& Any);

// How one ended, as a line of the file "tasks".
struct TTaskEnd {
    int Number = 0;
    QString Name, Stopped; // what the program said last; empty when he came through
};
QList<TTaskEnd> ReadTaskEnds(const QString& File);
