#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QTreeWidget>

// A tree whose owner decides what a drop means. Its items carry an ID; the root's is 0.
class TExpenseTypeTree : public QTreeWidget {
public:
    TExpenseTypeTree();

    static int IDOf(const QTreeWidgetItem* Item) { return Item ? Item->data(0, Qt::UserRole).toInt() : -1; }
    std::function<void(int ID, int ParentID)> OnMove;

protected:
    void dropEvent(QDropEvent* Event) override;
};

// The types of expenses. Those at the ends of the branches take expenses, the others sum them up in reports.
// A type is moved by dragging it onto its new parent.
class TExpenseTypeNomForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TExpenseTypeTree, tvTypes);
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acEdit, "&Редактирай", "F6");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TExpenseTypeNomForm();

    void Move(int ID, int ParentID);

private:
    void ShowTree(int SelectedID);
    int CurrentID() const { return TExpenseTypeTree::IDOf(tvTypes->currentItem()); }

    void acAddExecute();
    void acEditExecute();
    void acDeleteExecute();
    void acCloseExecute() { CloseWith(mrCancel); }
};
