#include "Platform/tables/RtfText.h"
#include "Platform/tables/TextTable.h"

#include <numeric>

namespace {

constexpr int ShortSide = 11906, LongSide = 16838, SheetMargin = 720; // of an A4 sheet, in twips

class TRtfRows {
public:
    explicit TRtfRows(const TTextTable& Table)
        : FTable(Table),
          FFiller(static_cast<int>(Table.Widths.size())),
          FWhole(qMax(std::accumulate(Table.Widths.begin(), Table.Widths.end(), 0), 1)),
          FRoom((Table.IsLandscape ? LongSide : ShortSide) - 2 * SheetMargin)
    {}

    QByteArray Row(const TTableRow& Row, const QByteArray& Kind = {}, bool IsBold = false)
    {
        QByteArray Cells, Texts;
        int Next = 0;
        qint64 Right = 0;
        for (const TTableCell& Cell : FFiller.Fill(Row)) {
            for (; Next < Cell.Column + Cell.Columns; ++Next)
                Right += FTable.Widths[static_cast<size_t>(Next)];
            if (Cell.Rows != 1)
                Cells += Cell.Rows > 1 ? "\\clvmgf" : "\\clvmrg";
            if (FTable.HasFrames)
                for (const char* Side : {"t", "l", "b", "r"})
                    Cells += QByteArray("\\clbrdr") + Side + "\\brdrs\\brdrw5";
            Cells += "\\cellx" + QByteArray::number(Right * FRoom / FWhole);
            Texts += Cell.Alignment & Qt::AlignRight     ? "\\qr "
                     : Cell.Alignment & Qt::AlignHCenter ? "\\qc "
                                                         : "\\ql ";
            Texts += (Cell.IsBold || IsBold ? "{\\b " : "{") + RtfText(Cell.Text) + "}\\cell";
        }
        return "\\trowd\\trgaph60" + Kind + Cells + "\n\\pard\\intbl" + Texts + "\\row\n";
    }

private:
    const TTextTable& FTable;
    TTableFiller FFiller;
    qint64 FWhole, FRoom;
};

} // namespace

QByteArray ToRtf(const TTextTable& Table)
{
    const auto Number = [](int Value) { return QByteArray::number(Value); };
    QByteArray Rtf =
        "{\\rtf1\\ansi\\ansicpg1251\\deff0{\\fonttbl{\\f0\\fswiss\\fcharset204 Arial;}}\n\\paperw" +
        Number(Table.IsLandscape ? LongSide : ShortSide) + "\\paperh" +
        Number(Table.IsLandscape ? ShortSide : LongSide) + "\\margl720\\margr720\\margt720\\margb720" +
        (Table.IsLandscape ? "\\landscape" : "") + "\\fs16\n";
    TRtfRows Rows(Table);
    for (const TTableRow& Row : Table.Titles)
        Rtf += Rows.Row(Row, "\\trhdr", true);
    for (int Row = 0; Row < Table.RowCount; ++Row)
        Rtf += Rows.Row(Table.Row(Row));
    if (!Table.Footer.empty())
        Rtf += Rows.Row(Table.Footer, {}, true);
    return Rtf + "}";
}
