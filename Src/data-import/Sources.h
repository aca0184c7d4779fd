#pragma once

#include "Platform/values/Format.h"
#include "Src/core/files/RowFile.h"
#include "Src/core/files/RowReaders.h"
#include "Src/data-import/Imported.h"

// A file of the other program: whose it is by its name, how its rows are read, and what follows them. The
// rule of its rows also says what is wrong with them before anything is written, so it goes by what the files
// before have said.
struct TImportedFile {
    TRowFile Rows;
    std::function<void()> After = {};
};

// Of each source the files in their order: a row may name what an earlier file has brought.
std::vector<TImportedFile> TextFiles(TImported& Imported);
std::vector<TImportedFile> ModuleFiles(TImported& Imported);

// What is below nothing on the shelf can't be taken over. The user may go on without it.
inline void RefuseNegativeStock(int ArticleID, int Quantity)
{
    if (Quantity < 0)
        throw ERowUnusable(Format("Стока с номер %d има отрицателна наличност.", {ArticleID}));
}

// The three files of past sales and the two of the stock are told by their fields alone.
std::vector<TImportedFile> SalesFiles(TImported& Imported);
