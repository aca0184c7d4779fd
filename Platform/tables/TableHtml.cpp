#include "Platform/tables/TextTable.h"

namespace {

void AddRow(QString& Html, const TTableRow& Row, const char* Tag)
{
    Html += "<tr>";
    for (const TTableCell& Cell : Row) {
        if (Cell.Rows == 0)
            continue;
        Html += QString("<") + Tag;
        if (Cell.Columns > 1)
            Html += QString(" colspan=\"%1\"").arg(Cell.Columns);
        if (Cell.Rows > 1)
            Html += QString(" rowspan=\"%1\"").arg(Cell.Rows);
        const QString Classes = QString(Cell.Alignment & Qt::AlignRight     ? "r"
                                        : Cell.Alignment & Qt::AlignHCenter ? "c"
                                                                            : "") +
                                (Cell.IsBold && Tag[1] == 'd' ? " b" : "");
        if (!Classes.isEmpty())
            Html += " class=\"" + Classes.trimmed() + '"';
        Html += '>' + Cell.Text.toHtmlEscaped().replace('\n', "<br>") + "</" + Tag + '>';
    }
    Html += "</tr>\n";
}

} // namespace

QByteArray ToHtml(const TTextTable& Table)
{
    QString Html = "<!DOCTYPE html>\n<html lang=\"bg\"><head><meta charset=\"utf-8\"><style>\n"
                   "table { border-collapse: collapse; font: 10pt sans-serif }\n"
                   "th, td { padding: 2px 5px; vertical-align: top }\n"
                   "th, tfoot td { background: #eee; font-weight: bold }\n"
                   ".r { text-align: right } .c { text-align: center } .b { font-weight: bold }\n";
    if (Table.HasFrames)
        Html += "th, td { border: 1px solid #999 }\n";
    Html += "</style></head><body>\n<table>\n";
    TTableFiller Filler(static_cast<int>(Table.Widths.size()));
    if (!Table.Titles.empty()) {
        Html += "<thead>\n";
        for (const TTableRow& Row : Table.Titles)
            AddRow(Html, Filler.Fill(Row), "th");
        Html += "</thead>\n";
    }
    Html += "<tbody>\n";
    for (int Row = 0; Row < Table.RowCount; ++Row)
        AddRow(Html, Filler.Fill(Table.Row(Row)), "td");
    Html += "</tbody>\n";
    if (!Table.Footer.empty()) {
        Html += "<tfoot>\n";
        AddRow(Html, Filler.Fill(Table.Footer), "td");
        Html += "</tfoot>\n";
    }
    return (Html + "</table>\n</body></html>\n").toUtf8();
}
