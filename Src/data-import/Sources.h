#pragma once

#include "Platform/values/Format.h"
#include "Src/core/files/RowFile.h"
#include "Src/core/files/RowReaders.h"
#include "Src/data-import/Imported.h"

// A file of the other program: how its rows are read, and what follows them. The rule of the rows also checks
// them before anything is written, so it goes by what the earlier files have said, not by the database.
struct TImportedFile {
    TRowFile Rows;
    std::function<void()> After = {};
};

// The files of a source in their order: a row may name what an earlier file has brought.
std::vector<TImportedFile> TextFiles(TImported& Imported);
std::vector<TImportedFile> ModuleFiles(TImported& Imported);

// A stock below 0 can't be taken over. The user may go on without it.
inline void RefuseNegativeStock(int ArticleID, int Quantity)
{
    if (Quantity < 0)
        throw ERowUnusable(Format("Стока с номер %d има отрицателна наличност.", {ArticleID}));
}

// The three files of past sales, which TextFiles has, too.
std::vector<TImportedFile> SalesFiles(TImported& Imported);
