#pragma once

#include "Library/system/FileVersion.h"

#include <QDate>

// A correction by the program's maker: an SQL script, with what it is about in tags inside its comments.
class TFixFile {
public:
    explicit TFixFile(const QString& FileName);

    QDate Date;       // of the list that it corrects; null when it names none
    int FixIndex = 0; // corrections of one date are applied in this order
    QString Comment;  // for the user

    void CheckOrigin() const; // raises unless the maker's server vouches for this very text
    void Run() const;         // in the caller's unit of work

private:
    QString FFileName, FText;
    QByteArray FBytes;
};

// May what is meant for the versions from Min to Max run in this one? They are written as 2.3.80.92; a bound
// that isn't, such as an empty one, is none.
bool IsVersionWithin(const TVersionNumbers& Version, const QString& Min, const QString& Max);
