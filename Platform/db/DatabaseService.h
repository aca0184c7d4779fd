#pragma once

#include <QString>

#include <functional>

// Work on whole database files through the server's services: the file need not be connected.
class TDatabaseService {
public:
    using TLine = std::function<void(const QString& Line)>;

    // An empty host means the engine inside the program.
    explicit TDatabaseService(const QString& Host = {}, const QString& User = "SYSDBA",
                              const QString& Password = {});

    void SetForcedWrites(const QString& File, bool On);

    // Both tell their progress line by line and raise when they fail; paths are those of the server's
    // computer.
    void Backup(const QString& File, const QString& BackupFile, const TLine& Progress = {});
    void Restore(const QString& BackupFile, const QString& File, const TLine& Progress = {});

private:
    void Run(const QByteArray& Request, const TLine& Progress);

    QByteArray FAddress;
    QByteArray FLogin; // as the server wants it
};
