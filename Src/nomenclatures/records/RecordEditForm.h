#pragma once

#include "Library/Controls/DVEdit.h"
#include "Src/nomenclatures/records/NomenklatureObject.h"
#include "Src/shared-ui/forms/TVNForm.h"

// The window of one record: its controls, with "Потвърди" and "Откажи" below. Confirming checks the record,
// leads the user to what is wrong, and saves it. Nothing is saved when nothing was changed.
//
//     class TShelfEditForm : public TRecordEditForm {
//         Q_OBJECT
//         CONTROL(TDVObjectEdit, edName, "NAME");
//
//     public:
//         explicit TShelfEditForm(TShelf& Shelf, QWidget* Owner = nullptr)
//             : TRecordEditForm("Рафт", Shelf, Owner)
//         {
//             Edit(Shelf);
//             LayRecord({{"Наименование:", edName}});
//         }
//     };
class TRecordEditForm : public TTVNForm {
    Q_OBJECT

public:
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

protected:
    TRecordEditForm(const QString& Caption, TNomenklatureObject& Record, QWidget* Owner)
        : TTVNForm(Caption, Owner), FRecord(Record)
    {}
    void LayRecord(TLayoutRows Rows); // adds the buttons

private:
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TNomenklatureObject& FRecord;
};
