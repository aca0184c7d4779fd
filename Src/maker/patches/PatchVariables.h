#pragma once

#include <QString>

#include <vector>

// Answers a number below, at or above zero. When both have
// four numbers these are compared, otherwise the texts.
int CompareVersions(const QString& A, const QString& B);

// The variables that a patch names between percent signs, in the order in which they were first set.
class TPatchVariables {
public:
    QString Get(const QString& Name) const; // empty when there is none; letter case doesn't matter
    // A value from outside the patch, such as a setting, must not end a text in its SQL.
    void Set(const QString& Name, const QString& Value, bool IsFromOutside = false);

    QString Expand(const QString& Text) const { return Replace(Text, false); }
    QString ExpandSQL(const QString& Text) const { return Replace(Text, true); }

    static bool IsReserved(const QString& Name); // a patch can't give it another value

private:
    struct TVariable {
        QString Name, Value;
        bool IsFromOutside;
    };

    QString Replace(QString Text, bool IsSQL) const;

    std::vector<TVariable> FVariables;
};
