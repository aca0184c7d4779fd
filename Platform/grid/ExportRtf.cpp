#include "Platform/grid/Export.h"

#include <functional>

namespace {

const int PageWidth = 15400; // twips, between the margins of a landscape A4

QByteArray Escaped(const QString& Text)
{
    QByteArray Result;
    for (const QChar Char : Text)
        if (Char == '\\' || Char == '{' || Char == '}')
            Result += '\\' + QByteArray(1, Char.toLatin1());
        else if (Char.unicode() < 128)
            Result += Char.toLatin1();
        else
            Result += "\\u" + QByteArray::number(static_cast<short>(Char.unicode())) + '?';
    return Result;
}

struct TRtfCell {
    QString Text;
    Qt::Alignment Alignment;
};

QByteArray Row(const TGridTable& Table, const QByteArray& Kind,
               const std::function<TRtfCell(int Column)>& Cell)
{
    int Whole = 0;
    for (const TGridTable::TColumn& Column : Table.Columns())
        Whole += Column.Width;
    QByteArray Borders, Texts;
    qint64 Right = 0;
    for (int Column = 0; Column < Table.ColumnCount(); ++Column) {
        Right += Table.Columns()[Column].Width;
        for (const char* Side : {"t", "l", "b", "r"})
            Borders += QByteArray("\\clbrdr") + Side + "\\brdrs\\brdrw5";
        Borders += "\\cellx" + QByteArray::number(Right * PageWidth / qMax(Whole, 1));
        const auto [Text, Alignment] = Cell(Column);
        Texts += Alignment & Qt::AlignRight ? "\\qr " : Alignment & Qt::AlignHCenter ? "\\qc " : "\\ql ";
        Texts += Escaped(Text) + "\\cell";
    }
    return "\\trowd\\trgaph60" + Kind + Borders + "\n\\pard\\intbl" + Texts + "\\row\n";
}

} // namespace

QByteArray ToRtf(const TGridTable& Table)
{
    const auto& Columns = Table.Columns();
    QByteArray Rtf = "{\\rtf1\\ansi\\ansicpg1251\\deff0{\\fonttbl{\\f0\\fswiss\\fcharset204 Arial;}}\n"
                     "\\paperw16838\\paperh11906\\margl720\\margr720\\margt720\\margb720\\landscape\\fs16\n";
    Rtf += "{\\b " +
           Row(Table, "\\trhdr",
               [&](int Column) {
                   return TRtfCell{QString(Columns[Column].Title).replace('|', ' '), Qt::AlignHCenter};
               }) +
           "}";
    for (int At = 0; At < Table.RowCount(); ++At)
        Rtf += Row(Table, "", [&](int Column) {
            return TRtfCell{Table.Text(At, Column), Columns[Column].Alignment};
        });
    if (Table.HasFooter())
        Rtf += "{\\b " +
               Row(Table, "",
                   [&](int Column) {
                       return TRtfCell{Columns[Column].Footer, Columns[Column].Alignment};
                   }) +
               "}";
    return Rtf + "}";
}
