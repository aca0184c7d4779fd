#pragma once

#include "Library/freeform/FreeFormObject.h"
#include "Src/shared-ui/lists/ListForm.h"

// Something else to do with the record that the list stands on.
struct TFreeFormListAction {
    const char* Name;
    const char* Caption;
    const char* Shortcut;
    std::function<void(int ID)> Handler;
};

// What a list window of free-form objects shows and says.
struct TFreeFormListInfo {
    QString Name; // of the window, which the main frame and its settings know it by
    QString Caption;
    QString Sql; // as for TListForm::List: with a column ID, without an order
    QString OrderBy;
    TGridColumns Columns;
    QString DeleteQuestion = "Сигурни ли сте, че желаете да изтриете позицията?";
    QString CannotDelete = "Позицията се използва и не може да бъде изтрита!";
    bool ReadOnly = false; // records can only be looked at
    std::vector<TFreeFormListAction> Actions = {};
};

// The list window of small master data: the object that describes its own dialog (TFreeFormObject) also
// loads, saves and deletes the rows of the list, so that no window is written for them.
//
//     const TFreeFormListInfo WorkStations{
//         .Name = "WorkStationsForm",
//         .Caption = "Работни места",
//         .Sql = "SELECT ID, NAME, IS_ACTIVE FROM N18_WORKSTATION",
//         .OrderBy = "ID",
//         .Columns = {{"NAME", "Наименование", 40}, {"IS_ACTIVE", "Активно", 8, CheckBox()}},
//     };
//     Main.ShowChild(new TFreeFormList(std::make_unique<TWorkStation>(), WorkStations));
class TFreeFormList : public TListForm {
    Q_OBJECT

public:
    TFreeFormList(std::unique_ptr<TFreeFormObject> Object, const TFreeFormListInfo& Info);

protected:
    int EditRecord(int ID) override;
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override { return FInfo.DeleteQuestion; }

private:
    const std::unique_ptr<TFreeFormObject> FObject;
    const TFreeFormListInfo FInfo;
};
