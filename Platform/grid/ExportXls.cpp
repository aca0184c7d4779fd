#include "Platform/grid/Export.h"
#include "Platform/grid/XlsWriter.h"

QByteArray ToXls(const TGridTable& Table)
{
    const auto Titles = Table.Titles();
    const int Above = TitleLevels(Titles);
    const auto& Columns = Table.Columns();
    TXlsWriter Book;
    int Row = TXlsWriter::MaxRows;
    auto NewSheet = [&, Sheet = 0]() mutable {
        Book.AddSheet(QString("Лист%1").arg(++Sheet));
        for (int Column = 0; Column < Table.ColumnCount(); ++Column)
            Book.SetWidth(Column, qMin(Columns[Column].Width / 7.0, 250.0));
        for (const TTitleCell& Title : Titles) {
            for (int Level = Title.Level; Level < Title.Level + Title.Levels; ++Level)
                for (int Column = Title.First; Column < Title.First + Title.Columns; ++Column)
                    Book.Write(Level, Column,
                               Level == Title.Level && Column == Title.First ? Title.Text : QString(),
                               {.Bold = true, .Alignment = Qt::AlignHCenter, .IsTitle = true});
            if (Title.Levels > 1 || Title.Columns > 1)
                Book.Merge(Title.Level, Title.First, Title.Levels, Title.Columns);
        }
        Book.FreezeRows(Above);
        Row = Above;
    };
    for (int At = 0; At < Table.RowCount(); ++At, ++Row) {
        if (Row >= TXlsWriter::MaxRows - 1) // the last one is kept for the footer
            NewSheet();
        for (int Column = 0; Column < Table.ColumnCount(); ++Column)
            Book.Write(Row, Column, Table.Value(At, Column),
                       {.Mask = Columns[Column].Mask, .Alignment = Columns[Column].Alignment});
    }
    if (Table.RowCount() == 0)
        NewSheet();
    if (Table.HasFooter())
        for (int Column = 0; Column < Table.ColumnCount(); ++Column)
            Book.Write(Row, Column, Columns[Column].Footer,
                       {.Bold = true, .Alignment = Columns[Column].Alignment});
    return Book.Finish();
}
