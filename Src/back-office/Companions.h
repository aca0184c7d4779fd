#pragma once

#include <QStringList>

#include <optional>

// A program of the same maker that lies in this one's folder and is started there.
class TCompanion {
public:
    explicit TCompanion(const QString& Name) : FName(Name) {} // without ".exe"

    QString Path() const; // empty where it isn't installed
    bool IsRunning() const;
    void Stop() const;

    bool Start(const QStringList& Arguments = {}) const;
    std::optional<int>
    Run(const QStringList& Arguments) const; // waits for its exit code; none when it can't start

private:
    QString FName;
};
