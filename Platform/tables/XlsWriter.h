#pragma once

#include <QColor>
#include <QHash>
#include <QStringList>
#include <QVariant>

#include <vector>

// Builds a workbook that every spreadsheet program opens without a question (.xls, the format of 1997).
// Numbers and dates are written as such, with a mask for their look.
//
//     TXlsWriter Book;
//     Book.AddSheet("Цени");
//     Book.Write(0, 0, "Аспирин");
//     Book.Write(0, 1, 3.5, {.Mask = "0.00"});
//     File.write(Book.Finish());
class TXlsWriter {
public:
    static constexpr int MaxRows = 65536;

    struct TStyle {
        QString Mask = {};
        bool Bold = false;
        Qt::Alignment Alignment = {};
        bool IsTitle = false; // wrapped, grey, with a frame
        QRgb Fill = 0;        // 0: none, or the grey of a title
        bool IsWrapped = false;
    };

    void AddSheet(const QString& Name);
    void SetWidth(int Column, double Characters);
    void SetHeight(int Row, double Points);
    void Write(int Row, int Column, const QVariant& Value) { Write(Row, Column, Value, TStyle()); }
    void Write(int Row, int Column, const QVariant& Value, const TStyle& Style);
    void Merge(int Row, int Column, int Rows, int Columns);
    void FreezeRows(int Rows) { Freeze(Rows, 0); }
    void Freeze(int Rows, int Columns); // the first ones stay in sight

    QByteArray Finish();

private:
    struct TSheet {
        QString Name;
        QByteArray Widths, Heights, Cells, Merged;
        int Rows = 0, Columns = 0, FrozenRows = 0, FrozenColumns = 0;
    };

    int StyleIndex(const TStyle& Style, const QString& Mask);
    int ColourIndex(QRgb Colour);
    QByteArray Globals(const std::vector<quint32>& Places) const;
    QByteArray SheetRecords(const TSheet& Sheet, bool IsFirst) const;
    QByteArray Texts() const;

    std::vector<TSheet> FSheets;
    QStringList FTexts;
    QHash<QString, int> FTextIndexes;
    quint32 FTextCells = 0;
    QStringList FMasks;
    QList<QRgb> FColours;
    QByteArray FStyles;
    QHash<QByteArray, int> FStyleIndexes;
};
