#include "Src/reports/layouts/LayoutHighlighter.h"

#include <QRegularExpression>

void TLayoutHighlighter::highlightBlock(const QString& Text)
{
    static const struct {
        QRegularExpression Pattern;
        QColor Colour;
        bool IsBold;
    } Rules[] = {
        {QRegularExpression("^\\s*[a-z]+\\b"), QColor(0, 80, 160), true},
        {QRegularExpression("\\s[a-z]+(?=\\s|$)"), QColor(0, 80, 160), false},
        {QRegularExpression("\"[^\"]*\""), QColor(20, 110, 40), false},
        {QRegularExpression("\\{[^}]*\\}"), QColor(160, 60, 0), false},
        {QRegularExpression("^\\s*#.*$"), QColor(120, 120, 120), false},
    };
    for (const auto& [Pattern, Colour, IsBold] : Rules)
        for (auto Found = Pattern.globalMatch(Text); Found.hasNext();) {
            const auto Part = Found.next();
            QTextCharFormat Format;
            Format.setForeground(Colour);
            Format.setFontWeight(IsBold ? QFont::Bold : QFont::Normal);
            setFormat(static_cast<int>(Part.capturedStart()), static_cast<int>(Part.capturedLength()),
                      Format);
        }
}
