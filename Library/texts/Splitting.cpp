#include "Library/texts/Splitting.h"

bool SplitAtChar(const QString& Text, QChar Char, QString& Left, QString& Right)
{
    const QString Whole = Text; // Left or Right may be the text itself
    const qsizetype At = Whole.indexOf(Char);
    Left = At < 0 ? QString() : Whole.left(At);
    Right = Whole.mid(At + 1);
    return At >= 0;
}

QStringList SplitBySeparators(const QString& Text, const QString& Separators, bool KeepEmpty)
{
    QStringList Result;
    QString Item;
    for (qsizetype At = 0; At < Text.size(); ++At) {
        const bool Separates = Separators.contains(Text[At]);
        if (!Separates)
            Item += Text[At];
        if (Separates || At == Text.size() - 1) {
            if (KeepEmpty || !Item.isEmpty())
                Result += Item;
            Item.clear();
        }
    }
    return Result;
}

QStringList SplitQuotedTextToList(const QString& Text, const QString& Delimiters)
{
    QStringList Result;
    QString Field;
    bool Quoted = false;
    for (qsizetype At = 0; At < Text.size(); ++At) {
        const QChar Char = Text[At];
        const QChar Next = At + 1 < Text.size() ? Text[At + 1] : QChar();
        if (Char == '"') {
            if (Quoted && Next == '"') {
                Field += Char;
                ++At;
            } else {
                Quoted = !Quoted;
            }
        } else if (Quoted || !Delimiters.contains(Char)) {
            Field += Char;
        } else {
            Result += Field;
            Field.clear();
            if (Char == '\r' && Next == '\n')
                ++At;
        }
    }
    if (!Field.isEmpty())
        Result += Field;
    return Result;
}

void SplitQuotedText(const QString& Text, QStringList& List, const QString& Delimiters, bool ClearFirst)
{
    if (ClearFirst)
        List.clear();
    List += SplitQuotedTextToList(Text, Delimiters);
}

QString JoinQuotedText(QStringList List, const QString& Delimiter)
{
    for (QString& Item : List)
        if (Item.contains('"'))
            Item = '"' + Item.replace("\"", "\"\"") + '"';
    return List.join(Delimiter);
}
