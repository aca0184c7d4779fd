#pragma once

#include <QBasicTimer>
#include <QObject>

#include <functional>

class QKeyEvent;
class TGrid;

// Finding a row by typing: the first one whose text in the current column begins with what was typed becomes
// the current row, and the found part is marked in its cell. Ctrl+Enter goes to the next such row, Backspace
// takes the last letter back, Esc ends the search, and so does a pause, another row, or another window.
// Letters that fit no row are dropped.
class TGridSearch : public QObject {
    Q_OBJECT

public:
    explicit TGridSearch(TGrid* Grid);

    bool IsActive() const { return !Text().isEmpty(); }
    QString Text() const;
    bool GoTo(const QString& Text); // to the first row that begins so; false when there is none
    bool FindNext();                // false when there is no other
    void End();

    std::function<void()> ActionFor(const QKeyEvent& Key); // empty when the key is for somebody else

    static int TimeOut; // milliseconds, for all grids

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;
    void timerEvent(QTimerEvent* Event) override;

private:
    void Add(const QString& Typed);
    bool Find(const QString& Text, int From, int Before);
    bool Matches(int Row, const QString& Text) const;
    void SetText(const QString& Text);

    TGrid* FGrid;
    QString FText;
    QBasicTimer FTimer;
};
