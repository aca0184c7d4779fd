#pragma once

#include "Src/nzok-lists/files/UpdateFile.h"

#include <QTemporaryDir>

#include <memory>

// The fund's lists in a folder, in its archives or on the maker's server, in the order in which they have to
// be applied. Unpacked and fetched files are deleted with this object.
class TFundListSource {
public:
    void Read(const QString& Folder);
    // Fetches the lists that are due. False when there are none.
    bool Fetch();

    const QString& Folder() const { return FFolder; }
    const std::vector<TNZOKUpdateFile>& Files() const { return FFiles; }
    const QStringList& Faults() const { return FFaults; } // files that can't be read, each with its name

private:
    void Add(const QString& FileName, bool FromArchive);

    QString FFolder;
    std::vector<TNZOKUpdateFile> FFiles;
    QStringList FFaults;
    std::unique_ptr<QTemporaryDir> FFetched, FUnpacked;
};
