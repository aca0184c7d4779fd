#include "Src/nomenclatures/records/RecordEditForm.h"

void TRecordEditForm::LayRecord(TLayoutRows Rows)
{
    Rows.push_back({acConfirm, acCancel});
    Lay(Rows);
}

void TRecordEditForm::acConfirmExecute()
{
    if (!FRecord.IsModified())
        return CloseUnchanged();
    if (const QString Faulty = FRecord.Validate(); !Faulty.isEmpty())
        return FocusDataProperty(*this, Faulty);
    FRecord.Save();
    CloseWith(mrOk);
}
