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
    const QString Prefix = FRows["BARCODE_PREFIX"].AsString();
    const auto IsSame = [&](const auto& Type) { return Type["BARCODE_PREFIX"].toString() == Prefix; };
    if (std::ranges::count_if(FRows.Rows(), IsSame) > 1)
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
        FRows.Cancel(); // an untouched new row would be stored as a kind that fits every card
    FRows.CheckBrowse();
    QList<TCustomerCardType> Types;
    for (const auto& Type : FRows.Rows())
        Types.append(
            {Type["ID"].toInt(), Type["BARCODE_PREFIX"].toString(), Type["DISPLAY_NAME"].toString()});
    SaveCardTypes(FLoaded, Types);
    CloseWith(mrOk);
}
