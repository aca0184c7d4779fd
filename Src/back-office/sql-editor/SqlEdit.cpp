#include "Src/back-office/sql-editor/SqlEdit.h"

#include <QAbstractItemView>
#include <QCompleter>
#include <QFontDatabase>
#include <QRegularExpression>
#include <QSyntaxHighlighter>

namespace {

const QStringList SqlWords =
    QString(
        "ALTER AND AS ASC BEGIN BETWEEN BY CASE CAST COALESCE CONTAINING COUNT CREATE DECLARE DELETE DESC "
        "DISTINCT DO DROP ELSE END EXECUTE EXISTS FIRST FOR FROM GROUP HAVING IF IN INNER INSERT INTO IS "
        "JOIN LEFT LIKE MAX MIN NOT NULL ON OR ORDER OUTER PROCEDURE SELECT SET SUM TABLE THEN UNION "
        "UPDATE VALUES WHEN WHERE WITH")
        .split(' ');

class TSqlHighlighter : public QSyntaxHighlighter {
public:
    using QSyntaxHighlighter::QSyntaxHighlighter;

protected:
    void highlightBlock(const QString& Line) override
    {
        enum { Plain, InRemark };
        static const QRegularExpression Pieces(R"((--.*|/\*.*?(?:\*/|($)))|('[^']*'?)|\w+)");
        const QString Opening = previousBlockState() == InRemark ? "/*" : "";
        setCurrentBlockState(Plain);
        for (const QRegularExpressionMatch& Piece : Pieces.globalMatch(Opening + Line)) {
            QTextCharFormat Look;
            if (Piece.hasCaptured(1))
                Look.setForeground(Qt::darkGreen);
            else if (Piece.hasCaptured(3))
                Look.setForeground(Qt::darkRed);
            else if (SqlWords.contains(Piece.captured(), Qt::CaseInsensitive))
                Look.setFontWeight(QFont::Bold);
            const int From = std::max<int>(Piece.capturedStart() - Opening.size(), 0);
            setFormat(From, static_cast<int>(Piece.capturedEnd() - Opening.size()) - From, Look);
            if (Piece.hasCaptured(2))
                setCurrentBlockState(InRemark);
        }
    }
};

} // namespace

TSqlEdit::TSqlEdit()
{
    setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    setTabChangesFocus(true);
    new TSqlHighlighter(document());
}

void TSqlEdit::SetNames(const QStringList& Names)
{
    FCompleter = new QCompleter(SqlWords + Names, this);
    FCompleter->setCaseSensitivity(Qt::CaseInsensitive);
    FCompleter->setWidget(this);
    connect(FCompleter, qOverload<const QString&>(&QCompleter::activated), this,
            [this](const QString& Word) { WordAtCursor().insertText(Word); });
}

QTextCursor TSqlEdit::WordAtCursor() const
{
    static const QRegularExpression LastWord(R"([\w$]*$)");
    QTextCursor Word = textCursor();
    const QString Before = toPlainText().left(Word.position());
    Word.setPosition(static_cast<int>(LastWord.match(Before).capturedStart()), QTextCursor::KeepAnchor);
    return Word;
}

void TSqlEdit::keyPressEvent(QKeyEvent* Event)
{
    if (!FCompleter)
        return QPlainTextEdit::keyPressEvent(Event);
    const bool IsOffering = FCompleter->popup()->isVisible();
    if (IsOffering &&
        QList<int>{Qt::Key_Return, Qt::Key_Enter, Qt::Key_Escape, Qt::Key_Tab}.contains(Event->key()))
        return Event->ignore(); // the list takes these keys
    const QString Begun = WordAtCursor().selectedText();
    if (Event->keyCombination() == (Qt::ShiftModifier | Qt::Key_Space) && !Begun.isEmpty()) {
        // Who types capitals holds Shift at the blank, too: a whole word stays as it is.
        FCompleter->setCompletionPrefix(Begun);
        const bool IsWhole =
            !FCompleter->model()
                 ->match(FCompleter->model()->index(0, 0), Qt::DisplayRole, Begun, 1, Qt::MatchFixedString)
                 .isEmpty();
        if (!IsWhole && FCompleter->completionCount() > 0)
            return WordAtCursor().insertText(FCompleter->currentCompletion());
    }
    const bool AsksForList = Event->keyCombination() == (Qt::ControlModifier | Qt::Key_Space);
    if (!AsksForList)
        QPlainTextEdit::keyPressEvent(Event);
    if (AsksForList || IsOffering) {
        FCompleter->setCompletionPrefix(WordAtCursor().selectedText());
        FCompleter->complete(cursorRect().adjusted(0, 0, fontMetrics().horizontalAdvance('0') * 34, 0));
        FCompleter->popup()->setCurrentIndex(FCompleter->completionModel()->index(0, 0));
    }
}
