#pragma once

#include <QDate>
#include <QString>

#include <vector>

// The maker's server has the fund's lists in one folder, and says in a list of its own what there is.

// Where it has a file.
QString FundFileAddress(const QString& Name);

// Fetches it into the folder, under its name, and answers the path. Raises with that name when it doesn't
// arrive, or isn't the one whose digest stands beside it. The second may run in any thread.
QString FetchFundFile(const QString& Name, const QString& Folder);
QString FetchFundFileFrom(const QString& Address, const QString& Folder);

// The lists of an archive, without its folders. False when it is damaged, or larger than all lists together.
bool ExtractFundLists(const QString& Archive, const QString& Folder);

// One of the files that are offered.
struct TNZOKUpdateFileInfo {
    QString FileName; // tells what it is
    QString Url;      // of which only the last part counts: its name on the server
    int FixIndex = -1;
    QString Comment;
    QDate UpdateDate;

    QString NameOnServer() const { return Url.section('/', -1); }
};

inline constexpr char UpdatesPack[] = "ANZOKUPDATES.ZIP";
std::vector<TNZOKUpdateFileInfo> ReadOfferedUpdates(const QString& Pack); // raises for a damaged one
std::vector<TNZOKUpdateFileInfo> DueUpdates(const std::vector<TNZOKUpdateFileInfo>& Offered);
