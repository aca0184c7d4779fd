#pragma once

#include "Src/core/Failures.h"

#include <QLockFile>
#include <QTimer>

#include <functional>
#include <optional>

// The unfinished work of a window, and the file in which it outlives a crash. As long as this object lives,
// the file is this window's alone: who begins the same kind of work meanwhile, here or in a second program,
// gets the next one that waits, or a new one ("Delivery 2.rci"). EFile::New leaves those that wait to others.
//
//     TKeptWork Kept(Folder.filePath("Delivery.rci"));
//     if (!Kept.Resume(Question, [&](const QString& File) { Delivery.ReadRecoverFile(File); }))
//         ... // begin a new one
//     Kept.Begin(10, [&](const QString& File) { Delivery.WriteRecoverFile(File); });
//     ...
//     Kept.Drop(); // it is stored
class TKeptWork {
public:
    using TTransfer = std::function<void(const QString& FileName)>;

    enum class EFile { Waiting, New };
    explicit TKeptWork(const QString& FileName, EFile First = EFile::Waiting);

    const QString& FileName() const { return FFileName; }
    bool IsWaiting() const;

    // Reads the work that waits, if there is any. With a question "Не" deletes it, and "Отказ" leaves it for
    // later: new work gets the next free file. What can't be read is put aside, and the user told where.
    bool Resume(const QString& Question, const TTransfer& Read);

    // From now on the work is written every so many seconds (0: never) and when the connection gets lost.
    void Begin(int Seconds, TTransfer Write);
    void Changed();  // writes it now, where it is written at all; a failure is told once
    void Save();     // at once, for what must not be lost; raises
    bool MayClose(); // it is saved for later, or the user agrees to lose it
    void End();      // nothing writes the file any more; it stays
    void Drop();     // the work is done, or given up
    bool IsBegun() const { return FKeeping.has_value(); }

private:
    bool Hold(const QString& FileName);
    bool HoldFirst(bool IsWaiting);
    void PutAside(const QString& Why);
    void SaveOrTellOnce();

    const QString FFirstName;
    QString FFileName;
    std::optional<QLockFile> FLock;
    TTransfer FWrite;
    QTimer FTimer;
    std::optional<TKeptOpenWork> FKeeping;
    bool FIsFailureTold = false;
};
