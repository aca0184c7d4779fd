#include "Platform/tables/TextTable.h"

TTableRow TTableFiller::Fill(const TTableRow& Row)
{
    TTableRow Result;
    const int Columns = static_cast<int>(FCovered.size());
    auto Next = Row.begin();
    for (int Column = 0; Column < Columns;) {
        TCover& Cover = FCovered[static_cast<size_t>(Column)];
        if (Cover.Rows > 0) {
            --Cover.Rows;
            Result.push_back({.Column = Column, .Columns = Cover.Columns, .Rows = 0});
        } else if (Next != Row.end() && Next->Column <= Column) {
            Result.push_back(*Next++);
            Result.back().Column = Column;
            Result.back().Columns = qBound(1, Result.back().Columns, Columns - Column);
            Cover = {Result.back().Rows - 1, Result.back().Columns};
        } else {
            Result.push_back({.Column = Column});
        }
        Column += Result.back().Columns;
    }
    return Result;
}
