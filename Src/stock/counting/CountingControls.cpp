#include "Src/stock/counting/CountingControls.h"

#include "Platform/forms/EnterKey.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"

TScanField::TScanField()
{
    if (ReadScannedCodes)
        ReadScannedCodes(*this);
}

void TScanField::keyPressEvent(QKeyEvent* Event)
{
    if (!IsEnter(*Event))
        return QLineEdit::keyPressEvent(Event);
    const QString Text = text().trimmed();
    if (Text.isEmpty())
        return;
    if (Guarded([&] { OnEntered(Text); }))
        clear();
    selectAll();
    setFocus();
}

void TKeyCheckList::Add(const TKeyItems& Items, bool Checked)
{
    for (const auto& [Text, Key] : Items) {
        auto* Item = new QListWidgetItem(Text);
        Item->setData(Qt::UserRole, Key);
        Item->setCheckState(Checked ? Qt::Checked : Qt::Unchecked);
        addItem(Item);
    }
    setCurrentRow(0);
}

void TKeyCheckList::AddWithAll(int KeyOfAll, const TKeyItems& Items)
{
    FHasAll = true;
    Add({{"Всички", KeyOfAll}}, true);
    Add(Items, false);
    connect(this, &QListWidget::itemChanged, this, [this](const QListWidgetItem* Ticked) {
        if (Ticked != item(0) && Ticked->checkState() == Qt::Checked)
            item(0)->setCheckState(Qt::Unchecked);
    });
}

void TKeyCheckList::CheckAll(bool Checked)
{
    for (int Row = 0; Row < count(); ++Row)
        item(Row)->setCheckState(Checked ? Qt::Checked : Qt::Unchecked);
}

QStringList TKeyCheckList::CheckedKeys() const
{
    QStringList Keys;
    for (int Row = 0; Row < count(); ++Row)
        if (IsChecked(Row))
            Keys += item(Row)->data(Qt::UserRole).toString();
    return Keys;
}

QStringList TKeyCheckList::CheckedWithoutAll() const
{
    return IsChecked(0) ? QStringList() : CheckedKeys();
}

void TKeyCheckList::Leaving()
{
    if (FHasAll && CheckedKeys().isEmpty())
        item(0)->setCheckState(Qt::Checked);
}

TKeyItems ShelfChoices()
{
    return FillKeyedListsFromQuery(
        "SELECT ID, COALESCE(NULLIF(NAME, ''), '(без рафт)') NAME FROM SHELF ORDER BY SHELF.NAME", "ID",
        "NAME");
}

TKeyItems ArticleGroupChoices()
{
    return FillKeyedListsFromQuery("SELECT ID, NAME FROM ARTICLE_GROUP ORDER BY NAME", "ID", "NAME");
}
