#include "Src/chain/orders/ChainOrdersForm.h"

#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/Today.h"

namespace {

constexpr int RejectedOrder = 3;

TFieldDefs OrderFields(const TChainOrdersInfo& Info)
{
    TFieldDefs Fields{{"ORDER_STATUS_ID", TFieldType::Integer}};
    for (const TChainOrderColumn& Each : Info.Columns)
        Fields.push_back({Each.Column.Field, Each.Type});
    return Fields;
}

bool IsKnown(EOrderState Since, int Status)
{
    switch (Since) {
    case EOrderState::Any:
        return true;
    case EOrderState::Handled:
        return Status > 1;
    case EOrderState::Served:
        return Status > 1 && Status != RejectedOrder;
    default:
        return false;
    }
}

QVariant OrderValue(const TChainOrdersInfo& Info, const TChainValues& Order, const TChainOrderColumn& Column,
                    int Status)
{
    if (!IsKnown(Column.Since, Status))
        return {};
    const QString Name = Column.Column.Field.toLower();
    switch (Column.Type) {
    case TFieldType::Integer:
        return Order.Integer(Name);
    case TFieldType::Currency:
        return Order.Amount(Name);
    case TFieldType::DateTime:
        return (Order.*Info.ReadDate)(Name);
    default:
        return Order.Text(Name);
    }
}

} // namespace

TChainOrdersForm::TChainOrdersForm(const TChainOrdersInfo& Info)
    : TGridForm(Info.Caption), FInfo(Info), FOrders(OrderFields(Info))
{
    FormStore.Key = "Software\\Dravik\\Tavorin\\" + Info.Name;
    for (const TChainOrderColumn& Each : Info.Columns)
        dgrOrders->AddColumn(Each.Column);
    ShowToday({dtpFrom, dtpTo});
    Lay({{"от:", dtpFrom, "до:", dtpTo, acRefresh}, {dgrOrders}, {acPreview, acClose}});
    FOrders.Open();
    dgrOrders->SetDataSet(&FOrders);
    dgrOrders->OnCell = [this](TGridCell& Cell) { PaintStatus(Cell); };
    ServeGrid(dgrOrders);
    EnableWhen({acPreview}, [this] { return !FOrders.IsEmpty() && FInfo.MayOpen(FOrders); });
    FitToColumns();
    FormStore.RestorePlacement();
}

// The form shows again whenever another window opens over it. That one shall not wait for the service.
void TChainOrdersForm::DoAfterShow()
{
    if (!std::exchange(FIsAsked, true))
        acRefresh->Execute();
}

void TChainOrdersForm::PaintStatus(TGridCell& Cell) const
{
    const TOrderColours Colours = FInfo.Colours.value(Cell["ORDER_STATUS_ID"].toInt());
    if (Colours.Background.isValid())
        Cell.Background = Colours.Background;
    if (Colours.Text.isValid())
        Cell.Colour = Colours.Text;
}

void TChainOrdersForm::acRefreshExecute()
{
    const QVariant Current = FOrders.IsEmpty() ? QVariant() : FOrders["ORDER_ID"].Value();
    FOrders.Clear();
    const TChainReply Reply =
        FInfo.Ask(dtpFrom->Value().date().startOfDay(), dtpTo->Value().date().endOfDay(), -1);
    const THeldStill Still(FOrders);
    for (const TChainValues& Order : Reply.List(FInfo.Container, FInfo.Element)) {
        const int Status = Order.Integer(FInfo.StatusAttribute);
        QVariantList Row{Status};
        for (const TChainOrderColumn& Column : FInfo.Columns)
            Row.append(OrderValue(FInfo, Order, Column, Status));
        FOrders.AppendRow(Row);
    }
    FInfo.Complete(FOrders);
    dgrOrders->SortBy("ORDER_ID desc");
    if (Current.isNull() || !FOrders.Locate("ORDER_ID", Current))
        FOrders.First();
    dgrOrders->setFocus();
}

void TChainOrdersForm::acPreviewExecute()
{
    FInfo.Open(FOrders);
    acRefreshExecute();
}
