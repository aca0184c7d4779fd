#pragma once

#include <QPlainTextEdit>

class QCompleter;

// An edit that colours SQL. Ctrl+Space offers the words and names that begin like the one at the cursor;
// Shift+Space takes the first of them.
class TSqlEdit : public QPlainTextEdit {
public:
    TSqlEdit();
    void SetNames(const QStringList& Names); // the names that the database has

protected:
    void keyPressEvent(QKeyEvent* Event) override;

private:
    QTextCursor WordAtCursor() const;

    QCompleter* FCompleter = nullptr;
};
