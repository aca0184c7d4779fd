#pragma once

#include "Src/nzok-lists/files/ListKinds.h"

// A list of the fund, or a correction to one, that lies in a folder.
struct TNZOKUpdateFile {
    QString FileName; // with its folder
    TNZOKUpdateType UpdateType = ukUndefined;
    QDate UpdateDate = {};
    bool FromArchive = false;
    int FixIndex = -1; // of a correction
    QString Comment = {};

    QString Description() const; // for the user: its comment, or what kind of list it is
    bool IsDue() const;          // newer than what the database holds
    QChar Mark() const;          // N or O for new and old, Z or D for the same from an archive
};

// Raises for a file that can't be read.
TNZOKUpdateFile DescribeNZOKUpdateFile(const QString& FileName, bool FromArchive = false);

// A list that only the fund's own decoder can read becomes a text; any other file is that itself. The text
// lies in the folder and is the caller's.
QString DecodeFundList(const QString& FileName, TNZOKUpdateType Type, const QString& Folder);

// The first line of an older list is the date that it holds from; today where there is none.
QDate DateInFundList(const QString& DecodedName);

// Is what the maker's server offers under this name due? Corrections are, until they were applied.
bool IsNZOKUpdateDue(const QString& FileName, int FixIndex, QDate UpdateDate);

// In the order in which they are to be applied. Of the two forms of a medicines' file, the newer stays.
void SortNZOKUpdateFiles(std::vector<TNZOKUpdateFile>& Files);
void RemoveTwinDrugFiles(std::vector<TNZOKUpdateFile>& Files);
