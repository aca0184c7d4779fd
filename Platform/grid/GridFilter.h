#pragma once

#include "Platform/data/RowFilter.h"

#include <QBasicTimer>
#include <QHash>
#include <QWidget>

#include <functional>

class QLineEdit;
class TDataSet;
class TGrid;
class TGridModel;

// The row under a grid's titles in which the user narrows the list: an edit for each column, which takes what
// ReadFilter understands. The list follows after a short rest in the typing, or at once on Enter, which leads
// back to the rows; Esc shows all rows again.
//
// SetWords looks in all columns of texts and whole numbers at once, for windows that have a search field.
class TGridFilter : public QWidget {
    Q_OBJECT

public:
    TGridFilter(TGrid* Grid, TGridModel* Model);

    void SetActive(bool Active); // shows the row; hiding it shows all rows again
    bool IsActive() const { return FActive; }
    void FocusEdit(const QString& Field = {}); // of the current column, if none is named

    QString Text(const QString& Field) const;
    void SetText(const QString& Field, const QString& Text);
    void SetWords(const QString& Words) { FWords = Words, Wait(); }
    const QString& Words() const { return FWords; }
    void Clear(); // the words stay: they are the window's

    QString Description() const; // what the columns are narrowed by, for reports and labels

    // A window may open with the texts that it was closed with.
    bool IsKept = false;
    QString SaveTexts() const;
    void RestoreTexts(const QString& Saved);

    bool IsEmpty() const { return FWords.isEmpty() && !HasTexts(); } // nothing narrows the list
    bool IsWaiting() const;                                          // what was typed last doesn't show yet
    void Apply();                                                    // shows it now

    static constexpr int Rest = 200; // milliseconds

    QSize sizeHint() const override;

signals:
    void Applied();
    void EditMade(QLineEdit& Edit); // for what all edits of a program have in common

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;
    void timerEvent(QTimerEvent* Event) override;

private:
    void Wait() { FTyping.start(Rest, this); }
    void Place();
    QLineEdit* Edit(int Column);
    bool HasTexts() const;
    bool IsFiltered(int Column) const;
    std::optional<TRowFilter> ColumnFilter(int Column, const QString& Text) const;
    QStringList FoundFirst(const QString& Word) const;
    TRowFilter Conditions() const;
    void Apply(void (TDataSet::*Set)(const TRowFilter& Filter));
    std::function<void()> ActionFor(int Key);

    TGrid* FGrid;
    TGridModel* FModel;
    QHash<QString, QLineEdit*> FEdits;
    QString FWords;
    QBasicTimer FTyping;
    bool FActive = false;
};
