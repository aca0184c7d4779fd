#pragma once

#include "Library/system/FileVersion.h"

#include <QDate>

// A correction by the program's maker: an SQL script that describes itself in tags inside its comments.
class TFixFile {
public:
    explicit TFixFile(const QString& FileName);

    QDate Date;       // the date of the list that it corrects; null when it names none
    int FixIndex = 0; // corrections of one date are applied in this order
    QString Comment;  // a text for the user

    void CheckOrigin() const; // raises unless the maker's server vouches for this very text
    void Run() const;         // call it inside a unit of work

private:
    QString FFileName, FText;
    QByteArray FBytes;
};

// Whether a script for the versions from Min to Max may run in this one. They are written as 2.3.80.92. Any
// other text, such as an empty one, is no limit.
bool IsVersionWithin(const TVersionNumbers& Version, const QString& Min, const QString& Max);
