#include "Platform/grid/Export.h"

namespace {

QString Cell(const QString& Tag, const QString& Text, Qt::Alignment Alignment)
{
    const QString Side = Alignment & Qt::AlignRight     ? " class=\"r\""
                         : Alignment & Qt::AlignHCenter ? " class=\"c\""
                                                        : "";
    return '<' + Tag + Side + '>' + Text.toHtmlEscaped() + "</" + Tag + '>';
}

} // namespace

QByteArray ToHtml(const TGridTable& Table)
{
    QString Html = "<!DOCTYPE html>\n<html lang=\"bg\"><head><meta charset=\"utf-8\"><style>\n"
                   "table { border-collapse: collapse; font: 10pt sans-serif }\n"
                   "th, td { border: 1px solid #999; padding: 2px 5px }\n"
                   "th, tfoot td { background: #eee; font-weight: bold }\n"
                   ".r { text-align: right } .c { text-align: center }\n"
                   "</style></head><body>\n<table>\n<thead>";
    int Level = -1;
    for (const TTitleCell& Title : Table.Titles()) {
        if (Title.Level != Level)
            Html += Level < 0 ? "<tr>" : "</tr>\n<tr>";
        Level = Title.Level;
        Html += QString("<th colspan=\"%1\" rowspan=\"%2\">").arg(Title.Columns).arg(Title.Levels) +
                Title.Text.toHtmlEscaped() + "</th>";
    }
    Html += "</tr></thead>\n<tbody>\n";
    for (int Row = 0; Row < Table.RowCount(); ++Row) {
        Html += "<tr>";
        for (int Column = 0; Column < Table.ColumnCount(); ++Column)
            Html += Cell("td", Table.Text(Row, Column), Table.Columns()[Column].Alignment);
        Html += "</tr>\n";
    }
    Html += "</tbody>\n";
    if (Table.HasFooter()) {
        Html += "<tfoot><tr>";
        for (const TGridTable::TColumn& Column : Table.Columns())
            Html += Cell("td", Column.Footer, Column.Alignment);
        Html += "</tr></tfoot>\n";
    }
    return (Html + "</table>\n</body></html>\n").toUtf8();
}
