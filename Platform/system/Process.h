#pragma once

#include <QObject>

#include <memory>

class QProcess;

enum class TWindowShow { Hidden, Normal, Minimized, Maximized };

// A program that this one started, in a console of its own where the system has consoles. It belongs to
// itself: when the object goes, the program runs on.
class TProcess : public QObject {
    Q_OBJECT

public:
    TProcess();
    ~TProcess() override;

    bool Start(const QString& Program, const QStringList& Arguments, TWindowShow Show = TWindowShow::Normal,
               const QString& Folder = {});

    // What the next program reads from its standard input. Arguments can be seen by everybody on the
    // computer: secrets go this way. On Windows it gets no console then.
    QByteArray Input;

    // Why the start failed, in the system's number and words.
    int ErrorCode() const { return FErrorCode; }
    QString ErrorText() const;

    bool IsRunning() const;
    bool Wait(int Milliseconds = -1); // false when it still runs then; nothing else happens meanwhile
    void Kill();                      // waits until the program has ended
    int ExitCode() const;             // of a program that crashed: never 0

signals:
    void Finished();

private:
    std::unique_ptr<QProcess> FProcess;
    int FErrorCode = 0;
};
