#pragma once

#include "Src/shared-ui/lists/ListForm.h"

// A list of records that are edited in a window of their own. Record and window are named once:
//
//     class TShelfNomForm : public TRecordsForm<TShelf, TShelfEditForm> {
template <typename TRecord, typename TEditForm>
class TRecordsForm : public TListForm {
protected:
    using TListForm::TListForm;

    int EditRecord(int ID) override
    {
        TRecord Record;
        if (ID > 0 && !Record.Load(ID))
            throw EError("Записът вече е изтрит от друго работно място.");
        return TEditForm(Record, this).ShowModal() == mrOk ? Record.ID() : 0;
    }

    void DeleteRecord(int ID) override
    {
        TRecord Record;
        if (Record.Load(ID))
            Record.Delete();
    }

    QString DeleteQuestion() const override
    {
        return QString("Да се изтрие ли „%1“?").arg(Records()["NAME"].AsString());
    }
};
