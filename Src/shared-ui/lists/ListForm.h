#pragma once

#include "Platform/db/Routines.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/shared-ui/lists/GridForm.h"

// A window that lists records and opens them: a grid over a query with adding, editing and deleting,
// searching by typing, sorting by title, and all that TGridForm brings. It follows what other workstations
// change. A list says what it shows and what happens to one record:
//
//     class TShelfNomForm : public TListForm {
//         Q_OBJECT
//         CONTROL(TGrid, dgrShelves, {{"NAME", "Наименование", 40}});
//
//     public:
//         explicit TShelfNomForm(QWidget* Owner = nullptr) : TListForm("Рафтове", Owner)
//         {
//             List(dgrShelves, "SELECT ID, NAME FROM SHELF", "NAME");
//         }
//
//     protected:
//         int EditRecord(int ID) override;         // -1 for a new one; the record's ID, 0 when cancelled
//         void DeleteRecord(int ID) override;
//         QString DeleteQuestion() const override;
//     };
class TListForm : public TGridForm {
    Q_OBJECT

public:
    ACTION(acAdd, "&Добави", "F5");
    ACTION(acEdit, "&Редактирай", "F6");
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acRefresh, "&Опресни", "F11");
    ACTION(acClose, "&Затвори", "Esc");

    explicit TListForm(const QString& Caption, QWidget* Owner = nullptr);

    // Reads the list again and stands on that record.
    void ShowRecord(int ID);

protected:
    // Lists the rows of a query with a column ID and no ORDER BY: OrderBy stands there until the user sorts.
    // More are actions of the list's own, for its toolbar; they need a record, unless their OnUpdate says
    // otherwise. The two members below, and what else the form store keeps, are set before this call.
    void List(TGrid* Grid, const QString& Sql, const QString& OrderBy,
              const std::vector<TAction*>& More = {});
    TParams ListParams;   // parameters of the query
    TLayoutRow AboveList; // controls that narrow the list
    TQuery& Records() const { return *FRecords; }

    void DatabaseChanged() override { FRecords->Refresh(); }
    virtual int EditRecord(int ID) = 0;
    virtual void DeleteRecord(int ID) = 0;
    virtual QString DeleteQuestion() const = 0;

    void OpenRow() override { acEdit->Execute(); }

private:
    void NeedRecord(const std::vector<TAction*>& Actions);
    void acAddExecute() { ShowRecord(EditRecord(-1)); }
    void acEditExecute();
    void acDeleteExecute();
    void acRefreshExecute() { FRecords->Refresh(); }
    void acCloseExecute() { CloseWith(mrCancel); }

    std::unique_ptr<TQuery> FRecords;
};
