#pragma once

#include <QByteArray>
#include <QDateTime>
#include <QString>

#include <functional>

// A small file that several programs read and change at once. A change is made to the newest content under a
// lock, written beside the file and renamed over it. A copy (".bak") keeps the last good content: when the
// file can't be read or was cut short, the user is told once and the copy is in force until the next change
// mends the file.
class TSharedFile {
public:
    explicit TSharedFile(const QString& Path) : FPath(Path) {}

    const QString& Path() const { return FPath; }

    // Reads again when the file may have changed; true when the content is another one.
    bool Renew();
    const QByteArray& Content() const { return FContent; } // empty when there is no file

    void Change(const std::function<QByteArray(const QByteArray& Content)>& Work);

private:
    bool IsUnchanged() const;
    QByteArray ReadGood();

    QString FPath;
    QByteArray FContent;
    QDateTime FTime; // of the file when it was read; null when it may change unnoticed
    qint64 FSize = -1;
    bool FIsDamaged = false;
};
