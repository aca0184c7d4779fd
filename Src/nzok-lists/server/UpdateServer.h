#pragma once

#include <QDate>
#include <QString>

#include <vector>

// The maker's server has the fund's lists in one folder, and a list of its own that tells what is there.

// The address of a file on the server.
QString FundFileAddress(const QString& Name);

// Fetches the file into the folder, and answers its path. Raises with its name when it doesn't arrive, or
// doesn't agree with the digest beside it. FetchFundFileFrom may run in any thread.
QString FetchFundFile(const QString& Name, const QString& Folder);
QString FetchFundFileFrom(const QString& Address, const QString& Folder);

// Unpacks the lists in an archive into one folder. False when
// the archive is damaged, or larger than all lists together.
bool ExtractFundLists(const QString& Archive, const QString& Folder);

// One of the files that the server offers.
struct TNZOKUpdateFileInfo {
    QString FileName; // describes the file
    QString Url;      // only its last part counts, which is the file's name on the server
    int FixIndex = -1;
    QString Comment;
    QDate UpdateDate;

    QString NameOnServer() const { return Url.section('/', -1); }
};

inline constexpr char UpdatesPack[] = "ANZOKUPDATES.ZIP";
std::vector<TNZOKUpdateFileInfo> ReadOfferedUpdates(const QString& Pack); // raises when the pack is damaged
std::vector<TNZOKUpdateFileInfo> DueUpdates(const std::vector<TNZOKUpdateFileInfo>& Offered);
