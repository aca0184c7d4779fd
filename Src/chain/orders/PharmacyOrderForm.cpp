#include "Src/chain/orders/PharmacyOrderForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/Users.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QLabel>
#include <QScopedValueRollback>

TPharmacyOrderForm::TPharmacyOrderForm(const TCentralStorePharmacyOrder& Order)
    : TGridForm(Format("Заявка от аптека - %d / %s",
                       {Order.OrderID, Order.OrderDate.toString("dd.MM.yyyy HH:mm")})),
      FOrder(Order),
      FItems({{"IS_MARKED", TFieldType::String, 1},
              {"ARTICLE_ID", TFieldType::Integer},
              {"ARTICLE_NAME", TFieldType::String, 100},
              {"ORDERED_PACK_QUANTITY", TFieldType::String, 100},
              {"ORDERED_QUANTITY", TFieldType::Integer},
              {"PACK_QUANTITY_LEFT", TFieldType::String, 100},
              {"QUANTITY_LEFT", TFieldType::Integer},
              {"GIVEN_PACK_QUANTITY", TFieldType::String, 100},
              {"GIVEN_QUANTITY", TFieldType::Integer}})
{
    FItems.Open();
    LoadItems();
    dgrItems->SetDataSet(&FItems);
    dgrItems->SetReadOnly(!IsOpen());
    dgrItems->OnCell = [this](TGridCell& Cell) { PaintItem(Cell); };
    connect(&FItems, &TDataSet::FieldChanged, this, &TPharmacyOrderForm::FieldEntered);
    ServeGrid(dgrItems);
    Lay({{"Аптека :", new QLabel(Order.ClientPharmName)},
         {"Изготвил :", new QLabel(Order.UserName)},
         {"Забележка :", new QLabel(Order.Remark)},
         {dgrItems},
         {acSelectAll, acDeselectAll, acReject, acOk, acCancel}});
    EnableWhen({acSelectAll, acDeselectAll, acReject, acOk}, [this] { return IsOpen(); });
    FitToColumns();
    FormStore.RestorePlacement();
}

void TPharmacyOrderForm::DoAfterShow()
{
    if (!IsOpen())
        ShowWarning("Заявката е със статус \"" + FOrder.OrderStatus +
                    "\". \r\nНе може да бъде прехвърлена към трансфер!");
}

void TPharmacyOrderForm::LoadItems()
{
    const TDeliveryKind Store = FOrder.DelTypeID == FundDeliveryType ? dkNZOK : dkFreeSale;
    for (const TWSPharmacyOrder::TItem& Item : FOrder.Items) {
        const TArticleMeasures& Measures = FMeasures[Item.ArticleID] = LoadArticleMeasures(Item.ArticleID);
        const int Ordered = Item.Quantity * std::max(1, AtomicFactor(Measures));
        const int Left = GetArticleQuantityLeft(Item.ArticleID, Store);
        const QVariant Name =
            GetQueryValue("SELECT CYR_NAME FROM ARTICLE WHERE ID = :ID", {{"ID", Item.ArticleID}});
        FItems.AppendRow({"F", Item.ArticleID, Name, QuantityToMeasuresText(Ordered, 0, Measures), Ordered,
                          QuantityToMeasuresText(Left, 0, Measures), Left, "0", 0});
    }
    FItems.First();
}

void TPharmacyOrderForm::FieldEntered(int Field)
{
    if (FIsGiving)
        return;
    const QString Name = FItems.FieldDefs()[Field].Name;
    int Quantity = FItems["GIVEN_QUANTITY"].AsInteger();
    if (Name == "IS_MARKED")
        Quantity = FItems["IS_MARKED"].AsString() == "T" ? FItems["ORDERED_QUANTITY"].AsInteger() : 0;
    else if (Name == "GIVEN_PACK_QUANTITY") // what is no quantity leaves the earlier one
        ParseMeasuresQuantity(FItems["GIVEN_PACK_QUANTITY"].AsString(), Quantity, 0,
                              FMeasures[FItems["ARTICLE_ID"].AsInteger()]);
    else if (Name != "GIVEN_QUANTITY")
        return;
    Give(Quantity);
}

void TPharmacyOrderForm::Give(int Quantity)
{
    const QScopedValueRollback Giving(FIsGiving, true);
    const int Given = std::clamp(Quantity, 0, std::max(0, FItems["QUANTITY_LEFT"].AsInteger()));
    const auto Set = [this](const char* Field, const QVariant& Value) {
        FItems.SetValue(FItems.FieldIndex(Field), Value);
    };
    Set("GIVEN_QUANTITY", Given);
    Set("GIVEN_PACK_QUANTITY", QuantityToMeasuresText(Given, 0, FMeasures[FItems["ARTICLE_ID"].AsInteger()]));
    Set("IS_MARKED", Given > 0 ? "T" : "F");
}

void TPharmacyOrderForm::GiveAll(bool Wanted)
{
    FItems.CheckBrowse();
    const int Current = FItems.Row();
    for (int Row = 0; Row < FItems.KnownRows(); ++Row) {
        FItems.MoveTo(Row);
        if ((FItems["IS_MARKED"].AsString() == "T") == Wanted)
            continue;
        FItems.Edit();
        Give(Wanted ? FItems["ORDERED_QUANTITY"].AsInteger() : 0);
        FItems.Post();
    }
    FItems.MoveTo(Current);
}

void TPharmacyOrderForm::PaintItem(TGridCell& Cell) const
{
    const QColor Lacking(255, 170, 170);
    const int Given = Cell["GIVEN_QUANTITY"].toInt();
    if (Cell.Is("QUANTITY_LEFT") || Cell.Is("PACK_QUANTITY_LEFT")) {
        if (Cell["QUANTITY_LEFT"].toInt() == 0)
            Cell.Background = Lacking;
    } else if ((Cell.Is("ARTICLE_ID") || Cell.Is("ARTICLE_NAME")) && Given > 0) {
        const bool IsWhole = Given >= Cell["ORDERED_QUANTITY"].toInt();
        Cell.Background = IsWhole ? QColor(0, 164, 138) : QColor(255, 255, 225);
        Cell.Colour = IsWhole ? QColor(Qt::white) : Cell.Colour;
        Cell.Font.setBold(!IsWhole);
    }
}

QList<TPharmacyOrderInvCorInfo::TItem> TPharmacyOrderForm::Granted() const
{
    QList<TPharmacyOrderInvCorInfo::TItem> Items;
    for (int Row = 0; Row < FItems.KnownRows(); ++Row)
        if (const int Given = FItems.Value(Row, "GIVEN_QUANTITY").toInt(); Given > 0)
            Items.append({FItems.Value(Row, "ARTICLE_ID").toInt(), Given});
    return Items;
}

void TPharmacyOrderForm::acOkExecute()
{
    FItems.CheckBrowse();
    if (Granted().isEmpty())
        throw EError("Няма избрани позиции, които да бъдат включени в трансфер!");
    CloseWith(mrOk);
}

void TPharmacyOrderForm::acRejectExecute()
{
    QString Remark;
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да откажете заявката?") ||
        !InputQueryDlg("Въведете забележка", "Забележка", Remark))
        return;
    const TCentralTransferReply Reply =
        ProcessCentralTransfer(ETransferAction::Reject, {.DelTypeID = FOrder.DelTypeID,
                                                         .SrcPharmID = FOrder.StorePharmID,
                                                         .DestPharmID = FOrder.ClientPharmID,
                                                         .OrderID = FOrder.OrderID,
                                                         .StoreUserID = GetCurrentUserID(),
                                                         .StoreUserName = GetUserName(GetCurrentUserID()),
                                                         .Remark = Remark.left(2000)});
    if (!Reply.IsDone)
        throw EError(Reply.Messages.join("\r\n"));
    ShowInfo("Заявката е отказана!");
    CloseWith(mrCancel);
}
