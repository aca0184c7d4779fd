#include "Src/orders/dividing/DividedOrder.h"

#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/nomenclatures/lookups/RecordLookups.h"
#include "Src/nomenclatures/lookups/SupplierLookups.h"
#include "Src/orders/catalogues/RefreshCatalogue.h"
#include "Src/orders/dividing/OrderSuppliersSelectForm.h"
#include "Src/orders/dividing/SupplierArticleActionInfoForm.h"
#include "Src/shared-ui/choosing/CheckedList.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"
#include "Src/shared-ui/forms/ActionStates.h"

namespace {

QString StoreName(TDeliveryKind Store)
{
    return Store == dkNZOK ? "НЗОК" : "своб. прод.";
}

// A column for what the line's supplier says.
template <typename TFunction>
auto OfChosen(TFunction Read)
{
    return [=](const TOrderLine& Line) {
        return Line.Offer.SupplierID > 0 ? std::optional(Read(Line.Offer)) : std::nullopt;
    };
}

// The supplier of a column: 17 for "SPL_17_BUY_PRICE", 0 for columns that are no supplier's.
int SupplierOf(const QString& Column)
{
    return Column.startsWith("SPL_") ? Column.section('_', 1, 1).toInt() : 0;
}

std::vector<TOrderWindow::TAddedColumn> ChosenColumns(const TOrderSuppliers& Suppliers, TDeliveryKind Store,
                                                      bool ComparesStores)
{
    const auto Name = [&Suppliers](const TOffer& Offer) {
        const TOrderSupplier* Supplier = FindSupplier(Suppliers, Offer.SupplierID);
        return Supplier ? Supplier->Name : QString();
    };
    std::vector<TOrderWindow::TAddedColumn> Columns{
        {{{"SRC_SUPPLIER_NAME", OfChosen(Name), 200}}, {"SRC_SUPPLIER_NAME", "Доставчик|Наименование", 18}},
        {{{"SRC_SUPPLIER_BUY_PRICE", OfChosen([](const TOffer& Offer) { return Offer.Price.value_or(0); })}},
         {"SRC_SUPPLIER_BUY_PRICE", "Доставчик|Цена", 8, "0.00"}}};
    if (ComparesStores) {
        Columns.push_back({{{"SRC_SUPPLIER_DEL_TYPE_ID",
                             OfChosen([](const TOffer& Offer) { return StoreName(Offer.Store); }), 20}},
                           {"SRC_SUPPLIER_DEL_TYPE_ID", "Доставчик|Тип", 9}});
        Columns.push_back(
            {{{StaysInStore, [](const TOrderLine& Line) { return Line.More[StaysInStore].toBool(); }}},
             {StaysInStore, "Доставчик|Изп. тип " + StoreName(Store), 9, CheckBox()}});
    }
    Columns.push_back({{}, {"ARTICLE_HAS_AKCIQ", "Акция", 6, CheckBox()}});
    if (QueryHasRows("SELECT FIRST 1 1 FROM ARTICLE_ORVEL WHERE ZEMMY_TYPE > 0"))
        Columns.push_back({{}, {"ZEMMY_TYPE", "ZEMMY", 7, CheckBox()}});
    return Columns;
}

std::vector<TOrderWindow::TAddedColumn> SupplierColumns(const TOrderSupplier& Supplier)
{
    const int ID = Supplier.ID;
    const QDateTime Listed = PriceListDate(Supplier);
    const QString Title =
        Supplier.Name + (Listed.isValid() ? Listed.toString("   (dd.MM.yyyy)") : QString()) + '|';
    const auto Text = [=](QString TOffer::*Part) {
        return [=](const TOrderLine& Line) {
            const TOffer* Offer = OfferOf(Line, ID);
            return Offer && !(Offer->*Part).isEmpty() ? std::optional(Offer->*Part) : std::nullopt;
        };
    };
    const auto Price = [=](const TOrderLine& Line) {
        const TOffer* Offer = OfferOf(Line, ID);
        return Offer ? Offer->Price : std::nullopt;
    };
    const auto Field = [=](const char* Part) { return QString("SPL_%1_%2").arg(ID).arg(Part); };
    return {
        {{{Field("ART_ID"), Text(&TOffer::Code), 50}}, {Field("ART_ID"), Title + "Код", 8}},
        {{{Field("ART_NAME"), Text(&TOffer::Name), 255}}, {Field("ART_NAME"), Title + "Наименование", 24}},
        {{{Field("BUY_PRICE"), Price}}, {Field("BUY_PRICE"), Title + "Цена с ТО", 8, "0.00"}}};
}

} // namespace

TDividedOrder::TDividedOrder(TOrderForm& Window)
    : FWindow(Window),
      FComparesStores(AppOptions->UseExtOrderPriceComparison()),
      FSuppliers(ReadOrderSuppliers()),
      cbxRemoveItemsAfterSending(new QCheckBox("Изтрий след изпращане")),
      cbxCreateNewOrderAfterRemoving(new QCheckBox("Създай заявка с дост. след изтриването"))
{
    const auto HasLines = [this] { return FWindow.Lines().Count() > 0; };
    TAction* Suppliers =
        Window.MakeAction("acSupplierPriceLists", "Доставчици", "", [this] { EditSuppliers(); });
    TAction* Choose =
        Window.MakeAction("acSelectSupplier", "Избери доставчик", "F1", [this] { SelectSupplierOfLine(); });
    TAction* Refresh = Window.MakeAction("acRefreshPricesData", "Опресни данни от доставчици", "F11",
                                         [this] { RefreshPrices(); });
    TAction* Link =
        Window.MakeAction("acSetArticleSupplierCode", "Код на съотв.", "F6", [this] { LinkCode(false); });
    TAction* QuickLink = Window.MakeAction("acSetSpecialArticleSupplierCode", "Бърз код на съотв.",
                                           "Shift+F6", [this] { LinkCode(true); });
    TAction* Catalogues =
        Window.MakeAction("acUpdateArticleSupplierNom", "&Номенклатури", "", [this] { UpdateCatalogues(); });
    TAction* Preferred =
        Window.MakeAction("acArticlePreferredSuppliers", "Стоки - Дост.", "", ShowArticlePreferredSuppliers);
    TAction* Advice = Window.MakeAction("acViewDesAdvXML", "&Виж XML EDI Despach", "", ShowDespatchAdvice);
    EnableWhen({Refresh}, HasLines);
    EnableWhen({Choose}, [this] { return FWindow.CurrentLine() != nullptr; });
    EnableWhen({Link, QuickLink}, [this] {
        const TOrderLine* Line = FWindow.CurrentLine();
        return Line && Line->Article.ID > 0 && SupplierOf(FWindow.dgrOrder->CurrentField()) > 0;
    });
    Catalogues->setToolTip("Актуализиране на номенклатурата на доставчиците за автоматични заявки");
    Preferred->setToolTip("Стоки с предпочитан доставчик");
    Advice->setToolTip("Отваряне на DESADV XML-файл");

    cbxRemoveItemsAfterSending->setObjectName("cbxRemoveItemsAfterSending");
    cbxCreateNewOrderAfterRemoving->setObjectName("cbxCreateNewOrderAfterRemoving");
    cbxCreateNewOrderAfterRemoving->setToolTip("Създай заявка с доставчик след изтриването");
    cbxCreateNewOrderAfterRemoving->setEnabled(false);
    connect(cbxRemoveItemsAfterSending, &QCheckBox::toggled, cbxCreateNewOrderAfterRemoving,
            &QWidget::setEnabled);
    Window.AddTools(Panel({{Toolbar({Suppliers, Catalogues, Preferred, Advice}), cbxRemoveItemsAfterSending,
                            cbxCreateNewOrderAfterRemoving}}),
                    {cbxRemoveItemsAfterSending, cbxCreateNewOrderAfterRemoving});
    for (QAction* Action : std::initializer_list<QAction*>{Choose, Link, QuickLink, Refresh})
        Window.dgrOrder->addAction(Action);

    const auto Chosen = ChosenColumns(FSuppliers, Window.Params().Store, FComparesStores);
    FLastOfChosen = Chosen.back().Column.Field;
    Window.AddColumns(Chosen, "AUTO_DELIVERY_MEASURE_NAME");
    ShowSuppliers();
    Window.acSend->setVisible(true);
    connect(Window.dgrOrder, &QAbstractItemView::clicked, this, [this] {
        if (FWindow.dgrOrder->CurrentField() == StaysInStore)
            Guarded([this] { OpenCell(StaysInStore); });
    });
}

void TDividedOrder::ShowSuppliers()
{
    TGrid& Grid = *FWindow.dgrOrder;
    const QString Layout = FShownColumns.isEmpty() ? QString() : Grid.SaveLayout();
    for (const QString& Column : std::exchange(FShownColumns, {}))
        Grid.RemoveColumn(Column);
    std::vector<TOrderWindow::TAddedColumn> Columns;
    for (const TOrderSupplier& Each : FSuppliers)
        std::ranges::move(SupplierColumns(Each), std::back_inserter(Columns));
    for (const auto& Added : Columns)
        FShownColumns += Added.Column.Field;
    FWindow.AddColumns(Columns, FLastOfChosen);
    if (!Layout.isEmpty())
        Grid.RestoreLayout(Layout); // the user had arranged the columns so
}

void TDividedOrder::Opened()
{
    Compare(AllLines(), true);
}

std::vector<TOrderLine*> TDividedOrder::AllLines() const
{
    std::vector<TOrderLine*> Lines;
    for (TOrderLine& Line : FWindow.Lines())
        Lines.push_back(&Line);
    return Lines;
}

void TDividedOrder::Compare(const std::vector<TOrderLine*>& Lines, bool ChoosesAnew)
{
    CompareSuppliers(
        Lines, FSuppliers,
        {.Store = FWindow.Params().Store, .ComparesStores = FComparesStores, .ChoosesAnew = ChoosesAnew});
    FWindow.LinesChanged();
}

void TDividedOrder::RefreshPrices()
{
    Compare(AllLines(), Confirm("Желаете ли да бъдат автоматично преизбрани доставчиците?"));
    ShowSuppliers(); // the lists of the suppliers may have another date now
}

void TDividedOrder::ColourCell(TGridCell& Cell, const TOrderLine& Line)
{
    const QString& Field = Cell.Column.Field;
    const int SupplierID = SupplierOf(Field);
    if (SupplierID == 0 && !Field.startsWith("SRC_"))
        return;
    if (Cell.Text.isEmpty() && Field != StaysInStore)
        Cell.Background = NothingThere;
    else if (SupplierID > 0 && SupplierID == Line.Offer.SupplierID)
        Cell.Background = IsReached;
    const TOffer* Offer = OfferOf(Line, SupplierID);
    if (Offer && Field.endsWith("_BUY_PRICE") && Offer->Store != FWindow.Params().Store)
        Cell.Font.setBold(true);
}

bool TDividedOrder::OpenCell(const QString& Column)
{
    TOrderLine* Line = FWindow.CurrentLine();
    if (Column != StaysInStore || !Line)
        return false;
    const bool Is = !Line->More[StaysInStore].toBool();
    Line->More[StaysInStore] = Is;
    if (Is)
        Line->Offer = {};
    Compare({Line}, true);
    return true;
}

bool TDividedOrder::DoubleClick(const QString& Column)
{
    const TOrderLine* Line = FWindow.CurrentLine();
    if (Column == "ARTICLE_HAS_AKCIQ" && Line && Line->HasPromotion())
        return ShowPromotions(), true;
    if (AppOptions->AdvancedOptions()->TransferArticlesToInternetOrderOnDBClickInOrders())
        return false;
    if (SupplierOf(Column) > 0)
        return LinkCode(false), true;
    if (Column.startsWith("SRC_") && Column != StaysInStore)
        return SelectSupplierOfLine(), true;
    return false;
}

void TDividedOrder::SelectSupplierOfLine()
{
    TOrderLine& Line = *FWindow.CurrentLine();
    QStringList Selects;
    TParams Params;
    for (const TOffer& Each : Line.Others) {
        const TOrderSupplier* Supplier = FindSupplier(FSuppliers, Each.SupplierID);
        if (!Each.Price || !Supplier)
            continue;
        const QString No = QString::number(Selects.size());
        Selects += "SELECT CAST(:ID" + No + " AS INTEGER) SUPPLIER_ID, CAST(:NAME" + No +
                   " AS VARCHAR(200)) SUPPLIER_NAME, CAST(:PRICE" + No +
                   " AS NUMERIC(18,4)) PRICE FROM DUMMY";
        Params += {{"ID" + No, Each.SupplierID}, {"NAME" + No, Supplier->Name}, {"PRICE" + No, *Each.Price}};
    }
    if (Selects.isEmpty())
        return;
    const TPickedRow Chosen = ExecuteDocumentLookup({
        .Caption = "Изберете доставчик",
        .Key = "SelectSupplier1",
        .Sql = Selects.join("\nUNION ALL\n"),
        .Params = Params,
        .Columns = {{"SUPPLIER_NAME", "Доставчик", 36}, {"PRICE", "Цена", 9, "0.00"}},
        .Current = Line.Offer.SupplierID,
        .KeyField = "SUPPLIER_ID",
    });
    if (!Chosen)
        return;
    Line.Offer = *OfferOf(Line, Chosen["SUPPLIER_ID"].toInt());
    FWindow.LinesChanged();
}

void TDividedOrder::LinkCode(bool ByName)
{
    TOrderLine& Line = *FWindow.CurrentLine();
    const TOrderSupplier* Supplier = FindSupplier(FSuppliers, SupplierOf(FWindow.dgrOrder->CurrentField()));
    const TOffer* Offer = Supplier ? OfferOf(Line, Supplier->ID) : nullptr;
    if (!Offer || Line.Article.ID < 1)
        return;
    QString Code = Offer->Code;
    if (!SelectSupplierArticle(Code, {.SupplierID = Supplier->ID,
                                      .IsChainList = Supplier->IsDistributor,
                                      .Name = ByName ? Line.Article.Name : QString()}))
        return;
    LinkSupplierCode(Supplier->ID, Line.Article.ID, Code);
    Compare({&Line}, true);
}

void TDividedOrder::ShowPromotions()
{
    const TOrderLine& Line = *FWindow.CurrentLine();
    std::vector<TSupplierPromotion> Promotions;
    for (const TOffer& Each : Line.Others)
        if (const TOrderSupplier* Supplier = FindSupplier(FSuppliers, Each.SupplierID);
            Supplier && Each.IsPromoted)
            Promotions.push_back({Supplier->ID, Supplier->Name,
                                  ReadPromotionText(*Supplier, Each.Code, FWindow.Params().Store)});
    TSupplierArticleActionInfoForm(Line.Article.Name, std::move(Promotions), &FWindow).ShowModal();
}

// Lets the user change the list of suppliers. A new one gets his columns at once.
void TDividedOrder::EditSuppliers()
{
    TOrderSuppliersSelectForm Form(FSuppliers, &FWindow);
    if (Form.ShowModal() != mrOk)
        return;
    const TOrderSuppliers Before = std::exchange(FSuppliers, Form.Suppliers());
    WriteOrderSuppliers(FSuppliers);
    StoreGLNs(FSuppliers, Before);
    ShowSuppliers();
    if (FWindow.Lines().Count() > 0)
        RefreshPrices();
}

void TDividedOrder::UpdateCatalogues()
{
    std::vector<TCheckedItem> Items;
    for (const TOrderSupplier& Each : FSuppliers)
        if (Each.HasService)
            Items.push_back({Each.Name, Each.ID});
    if (!SelectChecked("Избор на доставчик за актуализиране", Items, &FWindow) ||
        std::ranges::none_of(Items, &TCheckedItem::Checked))
        return;
    for (const TCheckedItem& Item : Items) {
        if (!Item.Checked)
            continue;
        const TOrderSupplier& Supplier = *FindSupplier(FSuppliers, Item.Key.toInt());
        try {
            if (Supplier.IsDistributor)
                RefreshDistributorCatalogue();
            else
                RefreshSupplierCatalogue(Supplier.ID);
        } catch (const EAbort&) {
        } catch (const EError& Error) {
            ShowError("Доставчик: " + Supplier.Name + "\r\n" + Error.Message());
        }
    }
    if (FWindow.Lines().Count() > 0)
        RefreshPrices();
}
