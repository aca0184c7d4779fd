#pragma once

#include "Platform/grid/GridTable.h"

class QPageLayout;
class QPrinter;
class QWidget;
class TReportPages;

// A grid on paper, as it is seen: shrunk to the width of the page where it is wider, with a title above the
// first rows, a text at the top of every page and the page's number at its foot. Titles of columns stand on
// every page, sums behind the last row.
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

    void Print(QPrinter& Printer); // on its paper; a printer with a file name writes a PDF
    void Preview(QWidget* Owner);  // shows the pages; the user prints from there

private:
    std::unique_ptr<TReportPages> Pages(const QPageLayout& Paper) const;

    const TGrid& FGrid;
    TGridTable FTable;
};
