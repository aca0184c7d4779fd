#pragma once

#include <QStringList>

#include <optional>

// What the program was started with, beside the user and his password.
struct TStartValues {
    QString SettingsFileName; // "-s": the local settings lie in this file instead of the registry
    bool IsOrderMode = false; // started for an internet order, with
    int SiteID = 0;           // "-lid" and
    QString SitePassword;     // "-lpass" or "-lpas"; from our own program, as SetPasswordForStart has it

    static TStartValues Read(const QStringList& CommandLine);
};

inline TStartValues StartValues;

// Hands the password to a program that is started next: it reads the password from its environment, which
// nobody else sees.
void SetPasswordForStart(const QString& Password); // empty: none any more

// Switches of the command line are found in any letter case; the word behind a switch is its value.
bool HasSwitch(const QStringList& CommandLine, const QString& Switch);
std::optional<QString> WordAfter(const QStringList& CommandLine, const QString& Switch);
