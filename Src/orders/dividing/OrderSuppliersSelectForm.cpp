#include "Src/orders/dividing/OrderSuppliersSelectForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/orders/chain/OrderSitesForm.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"
#include "Src/shared-ui/forms/ActionStates.h"

namespace {

template <typename TMember>
TObjectColumn<TOrderSupplier> Typed(const char* Name, TMember TOrderSupplier::*Member, int Size = 0)
{
    return {Name, [=](const TOrderSupplier& Row) { return Row.*Member; },
            [=](TOrderSupplier& Row, const QVariant& Value) { Row.*Member = Value.value<TMember>(); }, Size};
}

} // namespace

TOrderSuppliersSelectForm::TOrderSuppliersSelectForm(const TOrderSuppliers& Suppliers, QWidget* Owner)
    : TGridForm("Доставчици", Owner),
      FSuppliers({{"SUPPLIER_ID", &TOrderSupplier::ID},
                  {"SUPPLIER_NAME", &TOrderSupplier::Name, 100},
                  Typed("CORR_COEF", &TOrderSupplier::MayBeDearer),
                  Typed("CORR_AMOUNT", &TOrderSupplier::MayBeDearerBy),
                  Typed("REBATE_DISCOUNT", &TOrderSupplier::Rebate),
                  Typed("REBATE_DISCOUNT_NZOK", &TOrderSupplier::FundRebate),
                  Typed("USE_AUTO_ORDERS", &TOrderSupplier::HasService),
                  Typed("USE_EDI_XML", &TOrderSupplier::TakesEDI),
                  Typed("GLN", &TOrderSupplier::GLN, 35),
                  Typed("USE_XLS", &TOrderSupplier::TakesSheets),
                  Typed("AUTO_CREATE_SUPPL_CODE", &TOrderSupplier::LearnsCodes)}),
      FView(ShowObjects(*dgrOrderSuppliers, FSuppliers))
{
    for (const TOrderSupplier& Each : Suppliers)
        FSuppliers.Add(std::make_unique<TOrderSupplier>(Each));
    FView.BeforePost = [this] {
        const TOrderSupplier& Row = *CurrentObject(FSuppliers, FView);
        for (const double Percent : {Row.MayBeDearer, Row.Rebate, Row.FundRebate})
            if (Percent <= -100 || Percent > 100) // below 0 a supplier is dearer than his list
                throw EError("Въведете процент до 100. Надценка се въвежда с минус.");
        if (Row.MayBeDearerBy < 0)
            throw EError("Корекционната стойност не може да е отрицателна.");
    };
    const auto HasRows = [this] { return FSuppliers.Count() > 0; };
    EnableWhen({acDelete}, HasRows);
    EnableWhen({acMoveUp}, [this] { return FView.Row() > 0; });
    EnableWhen({acMoveDown}, [this] { return MayMoveDown(); });
    ServeGrid(dgrOrderSuppliers);
    Lay({{Toolbar(
             {acAdd, acDelete, nullptr, acMoveUp, acMoveDown, nullptr, acChainObjects, nullptr, acColumns})},
         {dgrOrderSuppliers},
         {acOk, acCancel}});
    FitToColumns();
    FView.Refresh();
    dgrOrderSuppliers->setFocus();
    TellWrongGLNs();
}

TOrderSuppliers TOrderSuppliersSelectForm::Suppliers() const
{
    TOrderSuppliers Listed;
    for (const TOrderSupplier& Each : FSuppliers)
        Listed.push_back(Each);
    return Listed;
}

void TOrderSuppliersSelectForm::TellWrongGLNs() const
{
    for (const TOrderSupplier& Each : FSuppliers)
        if (!Each.GLN.isEmpty() && !IsValidGLN(Each.GLN))
            ShowInfo("Въвели сте невалиден GLN за доставчик \"" + Each.Name + "\" !");
}

// The distributor stays first, unless the workstation lets him stand elsewhere.
bool TOrderSuppliersSelectForm::MayMoveDown() const
{
    const TOrderSupplier* Row = CurrentObject(FSuppliers, FView);
    return Row && FSuppliers.IndexOf(*Row) < FSuppliers.Count() - 1 &&
           (!Row->IsDistributor || AppOptions->AllowInnerSupplierReordering());
}

void TOrderSuppliersSelectForm::Move(int By)
{
    const TOrderSupplier& Row = *CurrentObject(FSuppliers, FView);
    const int At = FSuppliers.IndexOf(Row);
    if (At + By < 0 || At + By >= FSuppliers.Count())
        return;
    FSuppliers.Add(FSuppliers.Take(At), At + By);
    for (int Place = 1; Place < FSuppliers.Count() && !AppOptions->AllowInnerSupplierReordering(); ++Place)
        if (FSuppliers[Place].IsDistributor)
            FSuppliers.Add(FSuppliers.Take(Place), 0);
    FView.Refresh();
    FView.GoTo(FSuppliers.RowId(FSuppliers.IndexOf(Row)));
}

void TOrderSuppliersSelectForm::acAddExecute()
{
    const TPickedRow Chosen = ExecuteDocumentLookup({
        .Caption = "Доставчици",
        .Key = "Supplier",
        .Sql = "SELECT STICKER, NAME, IS_TAX_REGISTERED, ID FROM SUPPLIER WHERE ID > 0 ORDER BY NAME",
        .Columns = {{"STICKER", "Стикер", 7},
                    {"NAME", "Доставчик", 40},
                    {"IS_TAX_REGISTERED", "Рег. по ДДС", 7, CheckBox()}},
    });
    if (!Chosen)
        return;
    const int ID = Chosen["ID"].toInt();
    if (!FindSupplier(Suppliers(), ID))
        FSuppliers.Add(std::make_unique<TOrderSupplier>(NewOrderSupplier(ID)));
    FView.Refresh();
    FView.Locate("SUPPLIER_ID", ID);
    TellWrongGLNs();
}

void TOrderSuppliersSelectForm::acDeleteExecute()
{
    FView.Delete();
    TellWrongGLNs();
}

void TOrderSuppliersSelectForm::acChainObjectsExecute()
{
    TWSOrderChainObjectsForm().ShowModal();
}

void TOrderSuppliersSelectForm::acOkExecute()
{
    FView.CheckBrowse();
    TellWrongGLNs();
    CloseWith(mrOk);
}
