#include "Platform/tables/RtfText.h"

#include <QTextBlock>
#include <QTextDocument>

QByteArray RtfText(const QString& Text)
{
    QByteArray Result;
    for (const QChar Char : Text)
        if (Char == '\\' || Char == '{' || Char == '}')
            Result += '\\' + QByteArray(1, Char.toLatin1());
        else if (Char == '\n' || Char == QChar::LineSeparator)
            Result += "\\line ";
        else if (Char.unicode() < 128)
            Result += Char.toLatin1();
        else
            Result += "\\u" + QByteArray::number(static_cast<short>(Char.unicode())) + '?';
    return Result;
}

QByteArray ToRtf(const QTextDocument& Document)
{
    QList<QColor> Colours;
    QByteArray Lines;
    for (QTextBlock Block = Document.begin(); Block.isValid(); Block = Block.next()) {
        for (auto At = Block.begin(); !At.atEnd(); ++At) {
            const QTextCharFormat Letters = At.fragment().charFormat();
            const QColor Colour = Letters.foreground().color();
            if (!Colours.contains(Colour))
                Colours << Colour;
            Lines += "{\\cf" + QByteArray::number(Colours.indexOf(Colour) + 1) +
                     (Letters.fontWeight() >= QFont::Bold ? "\\b " : " ") + RtfText(At.fragment().text()) +
                     '}';
        }
        Lines += "\\par\n";
    }
    QByteArray Table;
    for (const QColor& Colour : Colours)
        Table += "\\red" + QByteArray::number(Colour.red()) + "\\green" + QByteArray::number(Colour.green()) +
                 "\\blue" + QByteArray::number(Colour.blue()) + ';';
    return "{\\rtf1\\ansi\\ansicpg1251\\deff0{\\fonttbl{\\f0\\fswiss\\fcharset204 Arial;}}{\\colortbl;" +
           Table + "}\n" + Lines + '}';
}
