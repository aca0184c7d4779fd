#pragma once

#include <QProcess>
#include <QTemporaryDir>

// A database server with a copy of a pharmacy, as in every pharmacy with more than one workstation.
class TTestServer {
public:
    static bool IsAvailable();                   // ./test unpacks the server
    static constexpr char Password[] = "secret"; // the password of SYSDBA

    explicit TTestServer(const QString& Database);
    ~TTestServer() { Kill(); }

    quint16 Port() const { return FPort; }
    QString File() const { return FFolder.filePath("TAVORIN.GDB"); }
    QString Path() const { return PathThrough(FPort); }
    QString PathThrough(quint16 Port) const; // the pharmacy's address through a program at this port

    void Kill();
    void Start();  // starts it again, with the data that the kill has left
    void Freeze(); // the server stays connected, but doesn't answer

private:
    QTemporaryDir FFolder;
    QProcess FProcess;
    quint16 FPort;
};
