#pragma once

#include "Platform/reports/parts/ReportCell.h"

// The frame of a table on paper: where its columns stand, its titles, and the lines around its cells.
struct TReportTable {
    TReportTable(std::vector<qreal> Lefts, bool IsFramed, const TReportFont& Font);

    std::vector<qreal> Lefts;  // of the columns, and the right end
    std::vector<qreal> Starts; // of the texts in them
    bool IsFramed;             // every cell; else only lines below the rows
    qreal Padding, Gap;        // beside the texts of a cell, and above and below them

    qreal Right() const { return Lefts.back(); }
    qreal Left(size_t Column) const { return Starts[Column]; }
    qreal Width(size_t Column, size_t Columns = 1) const
    {
        return Lefts[Column + Columns] - Padding - Starts[Column];
    }

    struct TTitle {
        QString Text; // "Цени|Продажна" shares its first part with its neighbours
        Qt::Alignment Side;
        bool IsTurned = false;
    };
    TPageBlockPtr Titles(const std::vector<TTitle>& Columns, const TReportFlow& Flow) const;

    void DrawLines(TPageBlock& Row) const;

    static constexpr QRgb LightGrey = qRgb(236, 236, 236), LineGrey = qRgb(190, 190, 190),
                          DarkGrey = qRgb(90, 90, 90);
};
