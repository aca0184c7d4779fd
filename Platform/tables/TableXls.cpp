#include "Platform/tables/TextTable.h"
#include "Platform/tables/XlsWriter.h"

QByteArray ToXls(const TTextTable& Table)
{
    const int Above = static_cast<int>(Table.Titles.size());
    TXlsWriter Book;
    int Row = TXlsWriter::MaxRows;
    const auto Write = [&](const TTableRow& Cells, bool IsTitle, bool IsBold) {
        for (const TTableCell& Cell : Cells) {
            const TXlsWriter::TStyle Style{Cell.Mask, Cell.IsBold || IsBold, Cell.Alignment, IsTitle};
            const bool IsWide = Cell.Columns > 1 || Cell.Rows > 1;
            for (int Down = 0; Down < (IsTitle ? Cell.Rows : 1); ++Down)
                for (int Beside = 0; Beside < (IsTitle ? Cell.Columns : 1); ++Beside)
                    Book.Write(Row + Down, Cell.Column + Beside,
                               Down + Beside > 0      ? QVariant(QString())
                               : Cell.Value.isValid() ? Cell.Value
                                                      : QVariant(Cell.Text),
                               Style);
            if (IsWide)
                Book.Merge(Row, Cell.Column, Cell.Rows, Cell.Columns);
        }
        ++Row;
    };
    auto NewSheet = [&, Sheet = 0]() mutable {
        Book.AddSheet(QString("Лист%1").arg(++Sheet));
        for (size_t Column = 0; Column < Table.Widths.size(); ++Column)
            Book.SetWidth(static_cast<int>(Column), qMin(Table.Widths[Column] / 7.0, 250.0));
        Row = 0;
        for (const TTableRow& Titles : Table.Titles)
            Write(Titles, true, true);
        Book.FreezeRows(Above);
    };
    for (int At = 0; At < Table.RowCount; ++At) {
        if (Row >= TXlsWriter::MaxRows - 1) // the last one is kept for the footer
            NewSheet();
        Write(Table.Row(At), false, false);
    }
    if (Table.RowCount == 0)
        NewSheet();
    Write(Table.Footer, false, true);
    return Book.Finish();
}
