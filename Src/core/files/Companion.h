#pragma once

#include "Platform/system/Process.h"

#include <QStringList>

#include <optional>

// A program of the same maker that lies in or below this one's folder and is started there.
class TCompanion {
public:
    explicit TCompanion(const QString& Name) : FName(Name) {} // without ".exe"

    QString Path() const; // empty where it isn't installed
    bool IsRunning() const;
    void Stop() const;

    bool Start(const QStringList& Arguments = {}) const;
    // Tells the user when it runs already, and raises when it is missing: "Модулът за <purpose> ...".
    void StartOnce(const QString& Purpose, const QStringList& Arguments = {},
                   const QString& Missing = "не е намерен!") const;
    // Waits for its exit code; none when it can't start.
    std::optional<int> Run(const QStringList& Arguments, TWindowShow Show = TWindowShow::Normal) const;

private:
    QString FName;
};
