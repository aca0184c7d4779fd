#include "Src/fiscal/documents/FiscalWords.h"

#include <QRegularExpression>

QString MaskFiscalWords(QString Text)
{
    static const QRegularExpression Word("ф *и *[сc] *к( *а *л *(е *н|н *[аои]))?",
                                         QRegularExpression::CaseInsensitiveOption |
                                             QRegularExpression::UseUnicodePropertiesOption);
    for (const QRegularExpressionMatch& Match : Word.globalMatch(QString(Text)))
        for (qsizetype At = Match.capturedStart(); At < Match.capturedEnd(); ++At)
            if (Text[At] != ' ')
                Text[At] = '*';
    return Text;
}
