#pragma once

#include "Library/Controls/EntryControl.h"
#include "Library/Controls/KeyedItems.h"

#include <QLineEdit>
#include <QListWidget>

// A field that takes one scanned or typed article after the other. Enter hands the text over, and the field
// keeps the focus.
class TScanField : public QLineEdit {
public:
    TScanField();
    std::function<void(const QString& Text)> OnEntered; // when this raises, the text stays to be typed over

protected:
    void keyPressEvent(QKeyEvent* Event) override;
};

// A list of shelves or groups of articles, in which the user ticks some.
class TKeyCheckList : public TEntryControl<QListWidget> {
public:
    void Add(const TKeyItems& Items, bool Checked);
    // Adds "Всички" as well, which is ticked until the user ticks another item.
    void AddWithAll(int KeyOfAll, const TKeyItems& Items);
    void CheckAll(bool Checked);
    bool IsChecked(int Row) const { return item(Row)->checkState() == Qt::Checked; }
    bool AreAllChecked() const { return CheckedKeys().size() == count(); }
    QStringList CheckedKeys() const;
    QStringList CheckedWithoutAll() const; // empty for all

protected:
    void Leaving() override;

private:
    bool FHasAll = false;
};

TKeyItems ShelfChoices();
TKeyItems ArticleGroupChoices();
