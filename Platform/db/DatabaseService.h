#pragma once

#include <QString>

#include <functional>
#include <optional>

class QIODevice;

// Work on whole database files through the server's services: the file need not be connected. Its path is
// that of the server's computer; a backup travels to and from this one.
class TDatabaseService {
public:
    using TProgress = std::function<void(qint64 Bytes)>; // of the backup, so far; may raise to give up
    enum class EOldFile { Refuse, Replace };

    // An empty host means the engine inside the program.
    explicit TDatabaseService(const QString& Host = {}, const QString& User = "SYSDBA",
                              const QString& Password = {});

    void SetForcedWrites(const QString& File, bool On) const;

    // Both raise when they fail. A failed restore may leave a part of the file behind. Where there is no
    // server, a second run of the program restores: a full disk or another failure then strikes its engine,
    // and not the one that the program works with.
    void Backup(const QString& File, QIODevice& Target, const TProgress& Progress = {}) const;
    void Restore(QIODevice& Source, const QString& File, EOldFile OldFile,
                 const TProgress& Progress = {}) const;

private:
    friend std::optional<int> RunAsRestorer(int Count, char** Words);
    class TRun;

    void RestoreHere(QIODevice& Source, const QString& File, EOldFile OldFile,
                     const TProgress& Progress) const;

    QByteArray FAddress;
    QByteArray FLogin; // as the server wants it
};

// The second run that restores: the program's main function
// begins with this, and ends where there is an answer.
std::optional<int> RunAsRestorer(int Count, char** Words);
