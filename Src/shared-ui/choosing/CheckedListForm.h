#pragma once

#include "Src/shared-ui/choosing/CheckedList.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QListWidget>

class TCheckedListForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QListWidget, lbItems);

protected:
    ACTION(acAll, "&Всички", "Ctrl+A");
    ACTION(acNone, "&Никои", "Ctrl+Shift+A");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TCheckedListForm(const QString& Title, const std::vector<TCheckedItem>& Items, QWidget* Owner);

    bool IsChecked(int Item) const { return lbItems->item(Item)->checkState() == Qt::Checked; }

private:
    void acAllExecute() { CheckAll(Qt::Checked); }
    void acNoneExecute() { CheckAll(Qt::Unchecked); }
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }
    void CheckAll(Qt::CheckState State);
};
