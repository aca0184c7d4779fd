#pragma once

#include "Src/core/files/RowFile.h"
#include "Src/core/files/RowReaders.h"

#include <memory>

// A kind of records in a package: the files that hold them, and the table where they wait until somebody
// takes them over.
struct TPackageRecords {
    const char* Mask;
    const char* Progress; // shown with the number of the file, and how much of it is read
    TRowFile File;
};

struct TPackageFile {
    TPackageRecords Kind;
    std::unique_ptr<TTaggedLines> Rows;
    int No; // the number among files of the same kind
};

std::vector<TPackageRecords> PackageRecords(int ImportDataID); // in the order in which they are taken
