#pragma once

#include <QProcess>
#include <QTemporaryDir>

// A database server of its own with a copy of a pharmacy, as in every pharmacy with more than one
// workstation.
class TTestServer {
public:
    static bool IsAvailable();                   // ./test brings it
    static constexpr char Password[] = "secret"; // of SYSDBA

    explicit TTestServer(const QString& Database);
    ~TTestServer() { Kill(); }

    quint16 Port() const { return FPort; }
    QString File() const { return FFolder.filePath("TAVORIN.GDB"); }
    QString Path() const { return PathThrough(FPort); }
    QString PathThrough(quint16 Port) const; // of a program that stands between

    void Kill();
    void Start();  // again, with the pharmacy as the kill has left it
    void Freeze(); // it stays connected and says nothing

private:
    QTemporaryDir FFolder;
    QProcess FProcess;
    quint16 FPort;
};
