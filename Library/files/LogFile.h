#pragma once

#include <QFile>
#include <QMutex>

// A text log that several threads write line by line. With KeepOpen the file stays open as long as the object
// lives; otherwise it is opened for each line, so that it can be copied or deleted meanwhile.
class TLogFile {
public:
    TLogFile(const QString& FileName, bool KeepOpen);
    void WriteLine(const QString& Text);

private:
    void Open();

    const bool FKeepOpen;
    QFile FFile;
    QMutex FLock;
};

void AppendToLogFile(const QString& FileName, const QString& Text);
