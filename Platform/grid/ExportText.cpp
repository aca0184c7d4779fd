// Text with tabs, and values separated by semicolons. Both begin with a byte
// order mark: by it spreadsheets and editors know the Cyrillic letters. The
// semicolon is the list separator wherever the comma is the decimal sign.
#include "Platform/grid/Export.h"

#include <QRegularExpression>

#include <functional>

namespace {

using TCellText = std::function<QString(QString Text)>;

QString Tabless(QString Text)
{
    return Text.replace('\t', ' ');
}

// A spreadsheet would reckon such a text, or run what it names.
bool LooksLikeFormula(const QString& Text)
{
    static const QRegularExpression Number("^[-+][\\d\\s.,]+%?$");
    return Text.startsWith('=') || Text.startsWith('@') ||
           ((Text.startsWith('-') || Text.startsWith('+')) && Text.size() > 1 &&
            !Number.match(Text).hasMatch());
}

QString QuotedIfNeeded(QString Text)
{
    if (LooksLikeFormula(Text))
        Text.prepend('\'');
    const bool IsPlain =
        !Text.contains(';') && !Text.contains('"') && !Text.contains('\n') && Text == Text.trimmed();
    return IsPlain ? Text : '"' + Text.replace('"', "\"\"") + '"';
}

QString Line(const TGridTable& Table, QChar Separator, const std::function<QString(int Column)>& Text)
{
    QString Line;
    for (int Column = 0; Column < Table.ColumnCount(); ++Column) {
        if (Column > 0)
            Line += Separator;
        Line += Text(Column);
    }
    return Line;
}

QString Rows(const TGridTable& Table, QChar Separator, const TCellText& Cell, const QString& LineEnd)
{
    QString Rows;
    for (int Row = 0; Row < Table.RowCount(); ++Row)
        Rows += (Row > 0 ? LineEnd : QString()) +
                Line(Table, Separator, [&](int Column) { return Cell(Table.Text(Row, Column)); });
    return Rows;
}

QByteArray Whole(const TGridTable& Table, QChar Separator, const TCellText& Cell)
{
    QString Text = Line(Table, Separator, [&](int Column) {
        return Cell(QString(Table.Columns()[Column].Title).replace('|', ' '));
    });
    Text += "\r\n" + Rows(Table, Separator, Cell, "\r\n") + "\r\n";
    return "\xEF\xBB\xBF" + Text.toUtf8();
}

} // namespace

QByteArray ToTxt(const TGridTable& Table)
{
    return Whole(Table, '\t', Tabless);
}
QByteArray ToCsv(const TGridTable& Table)
{
    return Whole(Table, ';', QuotedIfNeeded);
}
QString TabbedText(const TGridTable& Table)
{
    return Rows(Table, '\t', Tabless, "\n");
}
