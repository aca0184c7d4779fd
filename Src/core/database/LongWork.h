#pragma once

#include "Src/core/database/ChangeDatabase.h"

#include <QString>

class TDatabase;

// Does work on a connection of its own, which nobody else uses meanwhile, while the user sees that it goes on
// and the windows stay alive. He may give it up: that stops the statement, and this raises EAbort.
//
//     DoLongWork(FDatabase, "Генериране на справка! Моля, изчакайте...", [&] { Query.Open(); });
void DoLongWork(TDatabase& Database, const QString& Message, const std::function<void()>& Work);

// ChangeDatabase for a change that takes its time, such as a new list of medicines. The user sees how far it
// is, and may give it up as long as nothing is committed: then the progress raises EAbort, and all is rolled
// back. Other workstations wait for the locks: read, check and compute before.
//
//     ChangeDatabase("Актуализация на лекарствата ...", {lkArticles}, [&](const TProgress& Progress) {
//         for (int At = 0; At < Rows.size(); ++At) {
//             Progress(At, Rows.size());
//             Store(Rows[At]);
//         }
//     });
using TProgress = std::function<void(qint64 Done, qint64 Total)>;
void ChangeDatabase(const QString& Title, const std::vector<TLock>& Locks,
                    const std::function<void(const TProgress& Progress)>& Work);
