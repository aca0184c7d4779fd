#include "Src/deliveries/supplier-files/AutomaticDeliveryConfirmForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Library/messages/WaitForm.h"
#include "Platform/grid/GridCell.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Inventorisation.h"
#include "Src/core/Messages.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/editor/LineColours.h"
#include "Src/nomenclatures/articles/ArticleMarks.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/lists/DownOnEnter.h"
#include "Src/shared-ui/lists/QueryPickList.h"

TAutomaticDeliveryConfirmForm::TAutomaticDeliveryConfirmForm(TADelivery& Delivery, QWidget* Owner)
    : TAutomaticDeliveryConfirmForm(Delivery, TBare(), Owner)
{
    SetUp({acLink, acQuickLink, acNewArticle, acEditArticle, acDelete, nullptr, acInfo, acPrint, acColumns});
}

TAutomaticDeliveryConfirmForm::TAutomaticDeliveryConfirmForm(TADelivery& Delivery, TBare, QWidget* Owner)
    : TGridForm(
          Delivery.SupplierName.toUpper() + " - фактура " + Delivery.INVOICE_NO() +
              QStringList{"", " за свободна продажба", " по НЗОК", " консигнация"}[Delivery.DEL_TYPE_ID()] +
              (Delivery.Lines.TotalBuyPrice().IsZero() ? " - Доставка с рабат" : ""),
          Owner),
      FDelivery(Delivery)
{}

void TAutomaticDeliveryConfirmForm::SetUp(const std::vector<TAction*>& Tools,
                                          const std::vector<TAction*>& MoreTools)
{
    QWidget* SecondRow = Toolbar(MoreTools);
    Lay({
        {lblSupplier},
        {lblFaults},
        {Toolbar(Tools)},
        {SecondRow},
        {dgrDeliveryItems},
        {lblTotal},
        {acMenu, acChangeSalePricesAsModal, acChangeSalePricesForPrevDeliveries, acImport, acCancel},
    });
    SecondRow->setHidden(MoreTools.empty());
    lblSupplier->SetText(FDelivery.SupplierName.toUpper());
    lblFaults->setWordWrap(true);
    lblFaults->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Maximum);
    lblFaults->setStyleSheet("color: " + FullyPaidText.name());
    lblFaults->setText(FDelivery.FormatFaults().join('\n'));
    lblFaults->setHidden(lblFaults->text().isEmpty());
    for (TADeliveryItem& Line : FDelivery.Lines)
        FDelivery.ShowSalePrice(Line);
    SetUpGrid();
    SetUpActions();
    ShowLines();
    FitToColumns();
    dgrDeliveryItems->setFocus();
}

void TAutomaticDeliveryConfirmForm::SetUpGrid()
{
    TGrid& Grid = *dgrDeliveryItems;
    Grid.Change("SHELF_ID", QueryPickList("SELECT ID, NAME FROM SHELF ORDER BY NAME"));
    if (AppOptions->UseAutoDelExtPricingInfo() && !FDelivery.File.IsCentral()) {
        TPickList Sources;
        for (const char* Label :
             {"", "файл", "стока", "група", "доставчик", "производител", "посл. цена", "ценови групи",
              "огр. прод. цена", "редактирана", "цена по подр.", "твърда надценка", "доп. настройки"})
            Sources.emplace_back(int(Sources.size()), Label);
        constexpr int BehindSalePrice = 13;
        Grid.AddColumn({"INITIAL_SALE_PRICE", "Прод. цена от файла", 9, "0.00"}, BehindSalePrice);
        Grid.AddColumn({"PRICE_SOURCE_TYPE", "Изт. за ценообр.", 14, PickList(Sources)}, BehindSalePrice);
        Grid.AddColumn({"OVERRATE", "ТН %", 7, "0.00"}, BehindSalePrice);
    }
    if (FDelivery.File.Format == EDeliveryFormat::Text)
        Grid.RemoveColumn("SUPPLIER_DISCOUNT");
    if (!AppOptions->AdvancedOptions()->ShowArtQLeftInAutoDelConfirmDlg())
        Grid.RemoveColumn("QUANTITY_LEFT");
    if (HasLine(&TADeliveryItem::HasBadBuyPrice))
        Grid.Change("SUPPLIER_UNIT_DPRICE", Editable());
    Grid.OnCell = [this](TGridCell& Cell) { Colour(Cell); };
    Grid.SetDataSet(&FView);
    Grid.setContextMenuPolicy(Qt::ActionsContextMenu);
    Grid.addActions({acLink, acQuickLink, acNewArticle, acImport});
    FView.Open(FDelivery.Lines);
    FView.BeforeEdit = [this] { FPriceBeforeEdit = FView["SALE_PRICE"].AsCurrency(); };
    FView.BeforePost = [this] { TakeTypedPrice(); };
    ServeGrid(&Grid);
    DownOnEnter(Grid);
}

void TAutomaticDeliveryConfirmForm::SetUpActions()
{
    acPrint->setText("&Разпечатай");
    acLink->setToolTip("Бързо съответствие - Ctrl +");
    acChangeSalePricesForPrevDeliveries->setToolTip(
        "Промени прод. цени на предишни доставки спрямо определената в момента прод. цена");
    acChangeSalePricesForPrevDeliveries->setVisible(AppOptions->EnableAutoDeliverySalePriceChanges());
    acDelete->Right = raEditDeliveries;
    EnableWhen({acDelete}, [this] { return !FView.IsEmpty() && FDelivery.Lines.Count() > 1; });
    EnableWhen({acQuickLink, acNewArticle}, [this] { return !FView.IsEmpty(); });
    EnableWhen({acEditArticle}, [this] { return !FView.IsEmpty() && FView["ARTICLE_ID"].AsInteger() > 0; });
    EnableWhen({acChangeSalePricesAsModal, acChangeSalePricesForPrevDeliveries},
               [] { return HasRight(raDeliveries) && HasRight(raChangeSalePrices); });
    EnableWithKeyWhen(IsCtrlHeld, {acLink}, [this] { return !FView.IsEmpty(); });
}

void TAutomaticDeliveryConfirmForm::Colour(TGridCell& Cell) const
{
    const auto Money = [&](const char* Field) { return Cell[Field].value<Currency>(); };
    if (Cell["ARTICLE_ID"].toInt() < 0 || (FDelivery.IsNZOK() && Cell["NZOK_CODE"].toString().isEmpty()))
        Cell.Background = AlarmingCell;
    else if (AppOptions->MarkAutoDelBuyPriceDiff() &&
             qAbs(Money("LAST_BUY_PRICE") - Money("SUPPLIER_UNIT_DPRICE_WITH_VAT")) >
                 Currency(AppOptions->MinAutoDelBuyPriceDiff()))
        Cell.Background = QColor(170, 213, 255);
    else if (const QColor Form = DrugFormColour(Cell["DRUG_TYPE_ID"].toInt()); Form.isValid())
        Cell.Background = Form;

    if (Cell.Is("ARTICLE_NAME"))
        MarkArticleName(Cell);
    if (!Cell.Is("SALE_PRICE"))
        return;
    const Currency Rise = Money("SALE_PRICE") - Money("LAST_SALE_PRICE");
    if (Cell["OVERRIDE_PRICE"].toBool()) {
        Cell.Background = QColor(254, 209, 133);
        Cell.Font.setBold(true);
    } else if (AppOptions->MarkAutoDelSalePriceDiff() && qAbs(Rise) > Currency(0.001))
        Cell.Background = Rise > 0 ? QColor(165, 216, 110) : AlarmingCell;
}

void TAutomaticDeliveryConfirmForm::TakeTypedPrice()
{
    TADeliveryItem& Line = *CurrentObject(FDelivery.Lines, FView);
    if (Line.ShownSalePrice < 0)
        throw EError("Цената не може да е отрицателна!");
    if (Line.ShownSalePrice != FPriceBeforeEdit || (Line.OverridePrice && !Line.TypedSalePrice))
        Line.TypedSalePrice = Line.ShownSalePrice;
    else if (!Line.OverridePrice)
        Line.TypedSalePrice.reset();
    FDelivery.ShowSalePrice(Line);
}

void TAutomaticDeliveryConfirmForm::ShowLines()
{
    RefreshInPlace(FView);
    lblTotal->setText(
        Format("Сума по доставни цени с отстъпка: %.2f лв.", {FDelivery.Lines.TotalBuyPrice()}));
}

TADeliveryItem& TAutomaticDeliveryConfirmForm::CurrentLine()
{
    FView.CheckBrowse();
    return *CurrentObject(FDelivery.Lines, FView);
}

bool TAutomaticDeliveryConfirmForm::HasLine(
    const std::function<bool(const TADeliveryItem& Line)>& Holds) const
{
    return FDelivery.Lines.CountIf(
               [&](const TADeliveryItem& Line) { return !Line.IsMarkedForDeletion && Holds(Line); }) > 0;
}

// Goes to the next line without an article, from the current one on: F5 and F6 are meant for such lines.
// Without any it stays, since the user may want to type a price there.
void TAutomaticDeliveryConfirmForm::GoToUnknownLine()
{
    for (int Row = std::max(FView.Row(), 0); Row < FView.RowCount(); ++Row) // a filter may hide all lines
        if (const TADeliveryItem& Line = *ObjectAt(FDelivery.Lines, FView, Row);
            !Line.Article && !Line.IsMarkedForDeletion)
            return FView.MoveTo(Row);
}

bool TAutomaticDeliveryConfirmForm::MayImport()
{
    if (!HasLine([](const TADeliveryItem&) { return true; }))
        throw EError("Няма данни за позиции, които да бъдат заведени.");
    const TDeliveryKind Store = FDelivery.DeliveryKind();
    if (Inventorisation.IsActive(true) && IsStoreCounted(Store) && HasLine([&](const TADeliveryItem& Line) {
            return !Line.Article || Line.Article->IsBlockedByInventory(Store);
        }))
        throw EError("Доставката не може да бъде заведена поради стартиран процес на инвентаризация.");
    if (HasLine([](const TADeliveryItem& Line) { return IsArticleCentralLocked(Line.ARTICLE_ID); }))
        throw EError("Доставката не може да бъде заведена поради централно заключване на позиции.");
    if (HasLine([](const TADeliveryItem& Line) { return !Line.Article; })) {
        FView.First();
        GoToUnknownLine();
        throw EError("Съществуват позиции без съответствие на стоките в номенклатурата!\r\n"
                     "Трябва да въведете съответствие или да въведете като нова (с F5) всяка от тях!");
    }
    return !FDelivery.IsNZOK() ||
           !HasLine([](const TADeliveryItem& Line) { return Line.NZOK_CODE.isEmpty(); }) ||
           ConfirmWithCare(
               "Съществуват позиции с грешно съответствие - към стоки за свободна продажба, вместо към стоки по НЗОК.\r\n"
               "Така те ще бъдат погрешно заведени и няма да могат да се изписват на рецепти.\r\n"
               "За да избегнете това, изберете НЕ и после редактирайте всички червени позиции с бутон F6, за да ги насочите към правилната стока от номенклатурата.\r\n\r\n"
               "Сигурни ли сте, че желаете да продължите?");
}

void TAutomaticDeliveryConfirmForm::acImportExecute()
{
    if (FView.IsEditing())
        return FView.Post();
    if (!MayImport())
        return;
    TDVExecWaitForm Wait("Завеждане на доставката...");
    Wait.Show();
    FDelivery.MakeLots([&](int Done, int Total) { Wait.SetProgress(Done, 2 * Total); });
    Wait.Hide();
    if (const QString Others = FDelivery.OtherExpiries();
        !Others.isEmpty() &&
        ConfirmWithCare("От тези партиди има наличност с друг срок на годност:\r\n" + Others +
                        "\r\n\r\nДа стане ли срокът им навсякъде този от файла? Иначе остава "
                        "записаният."))
        FDelivery.TakeFilesExpiries();
    Wait.Show();
    FDelivery.Store();
    Wait.Hide();
    CloseWith(mrOk);
}

bool TAutomaticDeliveryConfirmForm::CloseQuery(int& Result)
{
    const bool LosesPrices =
        Result != mrOk && HasLine([](const TADeliveryItem& Line) { return Line.TypedSalePrice.has_value(); });
    return (!LosesPrices ||
            ConfirmWithCare("Въвели сте продажни цени. Ако излезете, без да заведете доставката, "
                            "ще ги загубите.\r\n\r\nСигурни ли сте, че желаете да излезете?")) &&
           TGridForm::CloseQuery(Result);
}

void TAutomaticDeliveryConfirmForm::acLeaveExecute()
{
    if (!FHasEnteredCodes ||
        Confirm("Въвели сте кодове на съответствие! Те остават и за следващите файлове на "
                "доставчика.\r\n\r\n"
                "Сигурни ли сте, че желаете да излезете без да заведете доставката?"))
        CloseWith(mrCancel);
}
