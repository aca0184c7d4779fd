#pragma once

#include "Src/nzok-lists/files/ListKinds.h"

// A list of the fund, or a correction of one, in a folder.
struct TNZOKUpdateFile {
    QString FileName; // the full name
    TNZOKUpdateType UpdateType = ukUndefined;
    QDate UpdateDate = {};
    bool FromArchive = false;
    int FixIndex = -1; // the number of a correction
    QString Comment = {};

    QString Description() const; // a text for the user: the correction's own, or the kind of list
    bool IsDue() const;          // newer than the list in the database
    QChar Mark() const;          // N for new and O for old files, Z and D for the same from an archive
};

// Raises when the file can't be read.
TNZOKUpdateFile DescribeNZOKUpdateFile(const QString& FileName, bool FromArchive = false);

// Makes a text in the folder of a list that only the fund's own decoder can read, and answers the text's
// name. The caller has to delete it. For any other file it answers FileName.
QString DecodeFundList(const QString& FileName, TNZOKUpdateType Type, const QString& Folder);

// The date from which an older list holds, which is its first line. Today when there is none.
QDate DateInFundList(const QString& DecodedName);

// Whether a file that the maker's server offers is due. Corrections are due until they were applied.
bool IsNZOKUpdateDue(const QString& FileName, int FixIndex, QDate UpdateDate);

// Sorts the files in the order in which they have to be applied. RemoveTwinDrugFiles leaves only the newer of
// the two forms of a medicines' file.
void SortNZOKUpdateFiles(std::vector<TNZOKUpdateFile>& Files);
void RemoveTwinDrugFiles(std::vector<TNZOKUpdateFile>& Files);
