#pragma once

#include <QString>

#include <vector>

// Both with four numbers are compared number by number, anything else as texts. Below, at or above zero.
int CompareVersions(const QString& A, const QString& B);

// The names that a patch uses between percent signs, in the order in which they were first set.
class TPatchVariables {
public:
    QString Get(const QString& Name) const; // empty when there is none; letter case doesn't matter
    // What comes from outside the patch, such as a setting, must not end a text in its SQL.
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
