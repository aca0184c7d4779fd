#include "Src/customers/discounts/CustomerCardTypesForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/customers/discounts/CardTypes.h"

TCustomerCardTypesForm::TCustomerCardTypesForm(QWidget* Owner) : TGridForm("Типове карти", Owner)
{
    FRows.Open();
    FRows.CopyFrom(*OpenQuery("SELECT * FROM CUSTOMER_CARD_TYPE ORDER BY ID"));
    FRows.First();
    FRows.OnNewRow = [this] { FRows["ID"] = -1; };
    FRows.BeforePost = [this] { CheckPrefix(); };
    dgrCardTypes->SetDataSet(&FRows);
    dgrCardTypes->MayInsert = true;
    ServeGrid(dgrCardTypes);
    acDelete->OnUpdate = [this] { acDelete->setEnabled(!FRows.IsEmpty()); };
    Lay({{Toolbar({acAdd, acDelete})}, {dgrCardTypes}, {acOk, acCancel}});
    dgrCardTypes->setFocus();
    FitToColumns();
}

void TCustomerCardTypesForm::CheckPrefix()
{
    for (int Row = 0; Row < FRows.KnownRows(); ++Row)
        if (Row != FRows.Row() &&
            FRows.Value(Row, "BARCODE_PREFIX").toString() == FRows["BARCODE_PREFIX"].AsString())
            throw EError("Префиксът вече се използва!");
}

void TCustomerCardTypesForm::acDeleteExecute()
{
    if (FRows.State() == TDataSet::EState::Insert)
        return FRows.Cancel();
    FRows.CheckBrowse();
    if (Confirm("Сигурни ли сте, че желаете да изтриете позицията?"))
        FRows.Delete();
}

void TCustomerCardTypesForm::acOkExecute()
{
    if (FRows.IsEditing() && FRows["BARCODE_PREFIX"].IsNull() && FRows["DISPLAY_NAME"].IsNull())
        FRows.Cancel(); // an untouched new row would be a kind that fits every card
    FRows.CheckBrowse();
    QList<TCustomerCardType> Types;
    for (int Row = 0; Row < FRows.KnownRows(); ++Row)
        Types.append({FRows.Value(Row, "ID").toInt(), FRows.Value(Row, "BARCODE_PREFIX").toString(),
                      FRows.Value(Row, "DISPLAY_NAME").toString()});
    SaveCardTypes(FLoaded, Types);
    CloseWith(mrOk);
}
