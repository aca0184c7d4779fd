#pragma once

#include "Src/nzok-lists/files/UpdateFile.h"

#include <QTemporaryDir>

#include <memory>

// The fund's lists that lie in a folder, in its archives or on the maker's server, in the order in which they
// are to be applied. What had to be unpacked or fetched goes with the object.
class TFundListSource {
public:
    void Read(const QString& Folder);
    // Fetches what is due, and lists that. False when nothing is.
    bool Fetch();

    const QString& Folder() const { return FFolder; }
    const std::vector<TNZOKUpdateFile>& Files() const { return FFiles; }
    const QStringList& Faults() const { return FFaults; } // of files that can't be read, each with its name

private:
    void Add(const QString& FileName, bool FromArchive);

    QString FFolder;
    std::vector<TNZOKUpdateFile> FFiles;
    QStringList FFaults;
    std::unique_ptr<QTemporaryDir> FFetched, FUnpacked;
};
