#include "Src/orders/catalogues/TargetActionForms.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Platform/forms/EnterKey.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/orders/lines/OrderLine.h"
#include "Src/shared-ui/forms/ActionStates.h"

namespace {

const QColor Unmet(255, 205, 205), Met(205, 255, 212), HeadingColour(255, 255, 225);

} // namespace

int ChooseTargetAction(TDeliveryKind Store, QWidget* Owner)
{
    TDisplayActiveTADlg Form(Store, Owner);
    return Form.ShowModal() == mrOk ? Form.Chosen() : 0;
}

std::vector<TWanted> OrderTargetAction(int ID, TDeliveryKind Store, QWidget* Owner)
{
    TTargetAction Action(ID, Store);
    return TSaleTargetActionForm(Action, Owner).ShowModal() == mrOk ? Action.Wanted()
                                                                    : std::vector<TWanted>();
}

TDisplayActiveTADlg::TDisplayActiveTADlg(TDeliveryKind Store, QWidget* Owner)
    : TGridForm("Активни пакетни промоции", Owner),
      FActions(
          CreateQuery("SELECT * FROM SP_GET_ACTIVE_TARGET_ACTIONS(:TYPE_ID)", {{"TYPE_ID", StoreID(Store)}})),
      FItems(CreateQuery("SELECT * FROM SP_GET_ACTIVE_TA_ITEM_DESCR(:TA_ID)"))
{
    setObjectName("DisplayActiveTADlg");
    dbgrdActiveTA->SetDataSet(FActions.get());
    dgrdItems->SetDataSet(FItems.get());
    ServeGrid(dbgrdActiveTA);
    EnableWhen({acOK}, [this] { return !FActions->IsEmpty(); });
    Lay({{dbgrdActiveTA}, {"Позиции по избраната пакетна промоция :"}, {dgrdItems}, {acOK, acCancel}});
    FitToColumns();
    FormStore.RestorePlacement();
    FActions->Open();
    FRest.setSingleShot(true);
    FRest.callOnTimeout(this, &TDisplayActiveTADlg::ShowItems);
    connect(FActions.get(), &TDataSet::Scrolled, this, [this] { FRest.start(500); });
    ShowItems();
    dbgrdActiveTA->setFocus();
}

void TDisplayActiveTADlg::ShowItems()
{
    FItems->Close();
    FItems->SetParam("TA_ID", FActions->IsEmpty() ? QVariant() : Chosen());
    FItems->Open();
}

TSaleTargetActionForm::TSaleTargetActionForm(TTargetAction& Action, QWidget* Owner)
    : TGridForm("Акция", Owner), FAction(Action)
{
    setObjectName("SaleTargetActionForm");
    const auto Limit = [](const std::optional<int>& Quantity) {
        return FooterText(Quantity ? QString::number(*Quantity) : QString());
    };
    for (const TGridColumn& Column : TGridColumns{
             {"ARTICLE_NAME", "Наименование", 44, Sorted(false)},
             {"DISCOUNT_PERCENT", "% TO", 6, "0.##", Sorted(false)},
             {"TARGET_AMOUNT", "Целева сума", 9, "0.00", Sorted(false)},
             {"EXPIRY_DATE", "Срок на годност", 9, "mm.yy", Sorted(false)},
             {"SALE_PRICE_NETO", "Нето|Ед. цена", 9, ",0.00", Sorted(false)},
             {"MIN_QTY", "Количество|Мин.", 7, Sorted(false), Limit(Action.Min)},
             {"MAX_QTY", "Количество|Макс.", 7, Sorted(false), Limit(Action.Max)},
             {"ORDER_QTY", "Количество|Изписвано", 10, Editable(), Sorted(false),
              FooterBy([this] { return QString::number(FAction.Ordered); })},
             {"SALE_PRICE", "Бруто|Ед.цена", 9, ",0.00", Sorted(false)},
             {"SALE_VALUE", "Бруто|Стойност", 10, ",0.00", Sorted(false),
              FooterBy([this] { return Format("%.2f", {FAction.Value}); })},
         })
        dgrItems->AddColumn(Column);
    dgrItems->OnCell = [this](TGridCell& Cell) {
        const TTargetItem& Item = *ObjectAt(FAction.Items, FView, Cell.Row);
        if (Item.IsHeading) {
            Cell.Background = HeadingColour;
            Cell.Font.setBold(true);
        }
        if (Cell.Is("ORDER_QTY"))
            Cell.Background = Item.IsOutside() ? Unmet : Met;
    };
    dgrItems->OnFooterCell = [this](TGridCell& Cell) {
        if (Cell.Is("ORDER_QTY"))
            Cell.Background = FAction.IsTooFew() || FAction.IsTooMany() ? Unmet : Met;
        if (Cell.Is("SALE_VALUE"))
            Cell.Background = FAction.IsTooCheap() ? Unmet : Met;
    };
    FView.BeforeEdit = [this] {
        if (CurrentObject(FAction.Items, FView)->IsFixed())
            throw EAbort();
    };
    FView.BeforePost = [this] {
        const int Quantity = FView["ORDER_QTY"].AsInteger();
        if (Quantity < 0 || Quantity > MaxOrdered)
            throw EError(QString("Количеството трябва да е между 0 и %1.").arg(MaxOrdered));
    };
    connect(&FView, &TDataSet::Posted, this, [this] {
        FIsTyped = true;
        FAction.Total();
        dgrItems->RenewFooter();
        dgrItems->viewport()->update();
    });
    FView.Open(Action.Items);
    dgrItems->SetDataSet(&FView);
    ServeGrid(dgrItems);
    Lay({{Action.Description}, {dgrItems}, {acContinue, acExit}});
    FitToColumns();
    FormStore.RestorePlacement();
    dgrItems->SetCurrentField("ORDER_QTY");
    GoToNext();
    dgrItems->setFocus();
}

// Goes to the next quantity that can be typed. Behind the last one that is the button that goes on.
void TSaleTargetActionForm::GoToNext()
{
    const TDataSet::TBookmark Last = FView.Bookmark();
    {
        const THeldStill Still(FView);
        for (int Row = FView.Row() + 1; Row < FView.KnownRows(); ++Row) {
            FView.MoveTo(Row);
            if (!CurrentObject(FAction.Items, FView)->IsFixed())
                return;
        }
        FView.GoTo(Last);
    }
    if (QPushButton* Button = ButtonOf(*acContinue))
        Button->setFocus();
}

bool TSaleTargetActionForm::KeyPreview(QKeyEvent& Key)
{
    if (Key.key() == Qt::Key_Escape && !FView.IsEditing()) { // goes on once something is ordered
        (FIsTyped && FAction.Ordered > 0 ? acContinue : acExit)->Execute();
        return true;
    }
    if (!IsPlainEnter(Key) || !(focusWidget() == dgrItems || dgrItems->isAncestorOf(focusWidget())))
        return TGridForm::KeyPreview(Key);
    if (dgrItems->CommitEntry()) {
        FView.CheckBrowse();
        dgrItems->SetCurrentField("ORDER_QTY");
        GoToNext();
    }
    return true;
}

void TSaleTargetActionForm::acContinueExecute()
{
    FView.CheckBrowse();
    FAction.Total();
    if (FAction.Ordered == 0)
        return CloseWith(mrCancel);
    if (const QStringList Told = FAction.Unmet(); !Told.isEmpty()) {
        ShowError(Told.join("\r\n"));
        return dgrItems->setFocus();
    }
    CloseWith(mrOk);
}
