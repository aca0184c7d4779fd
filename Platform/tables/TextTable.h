#pragma once

#include <QString>
#include <QVariant>

#include <functional>
#include <vector>

// A table on its way into a file for other programs: what a grid shows, or the pages of a report. Titles and
// the footer are rows like the others; a cell may reach over several columns and, downwards, several rows.
struct TTableCell {
    int Column = 0;
    int Columns = 1;
    int Rows = 1;
    QString Text = {};
    QVariant Value = {}; // a number or a date stays such in a workbook
    QString Mask = {};
    Qt::Alignment Alignment = Qt::AlignLeft;
    bool IsBold = false;
};
using TTableRow = std::vector<TTableCell>;

struct TTextTable {
    std::vector<int> Widths; // of the columns, in pixels
    std::vector<TTableRow> Titles;
    int RowCount = 0;
    std::function<TTableRow(int Row)> Row;
    TTableRow Footer = {};
    bool HasFrames = true;
    bool IsLandscape = true;
};

// Numbers and dates stay such in a workbook; the others show texts.
QByteArray ToXls(const TTextTable& Table);
QByteArray ToRtf(const TTextTable& Table);
QByteArray ToHtml(const TTextTable& Table);

// Completes rows that come one after the other: places without a cell get an empty one, and those that a cell
// from above covers one with Rows 0.
class TTableFiller {
public:
    explicit TTableFiller(int Columns) : FCovered(static_cast<size_t>(Columns)) {}
    TTableRow Fill(const TTableRow& Row);

private:
    struct TCover {
        int Rows = 0;    // how many more rows the cell covers
        int Columns = 0; // the cell's, noted where it begins
    };
    std::vector<TCover> FCovered;
};
