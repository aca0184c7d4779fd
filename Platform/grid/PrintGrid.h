#pragma once

#include "Platform/grid/GridCell.h"
#include "Platform/grid/GridTable.h"

class QPainter;
class QPrinter;
class QWidget;

// A grid on paper: shrunk to the width of the page where it is wider, with a title above the first rows, a
// text at the top of every page and the page's number at its foot. Titles of columns stand on every page,
// sums behind the last row.
//
//     TPrintGrid Print(*dgrLots);
//     Print.Title = "Наличности";
//     Print.Header = "Дата на разпечатване: " + Today;
//     Print.Preview(this);
class TPrintGrid {
public:
    explicit TPrintGrid(const TGrid& Grid, TGridTable::EPart Part = TGridTable::SelectionOrAll);

    QString Title;
    QString Header;

    void Print(QPrinter& Printer); // a printer with a file name writes a PDF
    void Preview(QWidget* Owner);  // shows the pages; the user prints from there

private:
    int Paint(QPainter* Painter, const std::function<void()>& NewPage, int Pages) const;
    void PaintCell(QPainter& Painter, const QRect& Place, const TGridCell& Cell) const;
    void PaintTitles(QPainter& Painter, int Top) const;
    void PaintRow(QPainter& Painter, int Row, int Top, int Height) const;
    QRect Place(int Column, int Columns, int Top, int Height) const;
    int TextHeight(const QString& Text, int Width) const;
    int RowHeight(int Row) const;
    int TitleTop(int Level) const;

    const TGrid& FGrid;
    TGridTable FTable;
    std::vector<int> FLefts; // of the columns, and the right end
    QFont FFont;
    int FLine;
    QSize FPage; // in the pixels of the grid
};
