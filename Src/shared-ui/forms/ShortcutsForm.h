#pragma once

#include "Platform/data/MemTable.h"
#include "Src/shared-ui/choosing/PickForm.h"

// Quick access: everything the main window can do for this user now, found by typing, with his favourites
// first. They are kept for each user.
class TShortcutsForm : public TPickForm {
    Q_OBJECT
    ACTION(acFavourite, "&Любимо", "F5");

public:
    explicit TShortcutsForm(const QList<TAction*>& Actions, QWidget* Owner = nullptr);

    TAction* Chosen() const;

private:
    void acFavouriteExecute();

    QList<TAction*> FActions;
    QStringList FFavourites;
    TMemTable FRows;
};

// From now on the key of AddShortcutsAction opens this window over the actions of that one.
void InstallShortcuts(QWidget& MainWindow);
