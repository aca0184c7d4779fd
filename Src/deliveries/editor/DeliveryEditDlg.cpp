#include "Src/deliveries/editor/DeliveryEditDlg.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/FormPart.h"
#include "Platform/forms/PopupMenu.h"
#include "Platform/grid/GridSearch.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/windows/Shortcuts.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/editor/DeliveryArticles.h"
#include "Src/deliveries/editor/LineColours.h"
#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QMenu>
#include <QScreen>

namespace {

QLabel* Emphasised(QLabel* Label, const QColor& Colour = {})
{
    QFont Font = Label->font();
    Font.setBold(true);
    Label->setFont(Font);
    if (Colour.isValid())
        Label->setStyleSheet("color: " + Colour.name());
    return Label;
}

// Lets a label have a longer text than its room, without making the window wider.
QLabel* Yielding(QLabel* Label)
{
    Label->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    Label->setMinimumWidth(1);
    Label->setToolTip(Label->text());
    return Label;
}

// As one of 1024 pixels is when everything on it is a quarter larger.
bool IsOnNarrowScreen(const QWidget& Window)
{
    return Window.screen()->availableSize().width() < 1000;
}

QWidget* DotsButton(TAction* Action)
{
    QWidget* Button = SideButton(Action);
    Button->setFixedWidth(Button->sizeHint().height());
    return Button;
}

// The formula of sale prices, when the settings put a sum on the supplier's price.
QString SalePriceFormula(bool IsNZOK)
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const bool IsUsed =
        G.PriceSource(IsNZOK) == EPriceSource::Supplier &&
        (IsNZOK ? G.UseSalePriceSourceForNZOKHandDelivery() : G.UseSalePriceSourceForFreeHandDelivery());
    const Currency Addition = IsNZOK ? G.AdditionalPriceToDeliverySalePriceNZOK()
                                     : G.AdditionalPriceToDeliverySalePriceDirectSale();
    return IsUsed ? Format("Прод Цена=ЦТЕ+ДДС %s %.2f", {Addition > 0 ? "+" : "-", qAbs(Addition)})
                  : QString();
}

} // namespace

TDeliveryEditDlgForm::TDeliveryEditDlgForm(TDelivery& Delivery, QWidget* Owner)
    : TTVNForm(DeliveryCaption(Delivery.DeliveryKind()), Owner),
      FDelivery(Delivery),
      FLines(Delivery.Items),
      FLinesChanged(Delivery.IsModified()),
      FCanChangeDefaultSalePrice(UserHasRight(GetCurrentUserID(), raEditDefaultPrices)),
      FPrices(Delivery)
{
    LayOut();
    SetUpGrid();
    FillLists();
    SetUpActions();
    SetUpArticleEntry();
    SetUpPriceEntry();
    SetUpPacks();
    ClearLine();
    ShowTotals();

    const QString BySupplierCode = QString("LookUpBySupplierCode%1").arg(Delivery.SUPPLIER_ID());
    FormStore.Keep({dgrDeliveryItems});
    FormStore.OnStoreSettings = [=, this](TSettings& R) {
        R.Write(BySupplierCode, cbxLookUpBySupplierCode->isChecked());
    };
    FormStore.OnRestoreSettings = [=, this](TSettings& R) {
        cbxLookUpBySupplierCode->setChecked(R.Read(BySupplierCode, false));
    };
}

bool TDeliveryEditDlgForm::Execute()
{
    const bool Confirmed = ShowModal() == mrOk;
    if (Confirmed) {
        FDelivery.Items = FLines.Items();
        FDelivery.SetModified(FLinesChanged);
    }
    return Confirmed;
}

void TDeliveryEditDlgForm::LayOut()
{
    FLinePanel = LinePanel();
    FPacksButton = SideButton(acGS1Barcodes);
    cbxLookUpBySupplierCode->setFocusPolicy(Qt::NoFocus);
    edArticle->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    edArticle->setMaximumWidth(fontMetrics().horizontalAdvance('0') * 18);
    Lay({
        {HeaderPanel()},
        {Panel({{"Стока:", edArticle, DotsButton(acSelectArticle), Yielding(Emphasised(lblArticleName)),
                 Emphasised(lblEdit, Qt::red), FPacksButton, cbxLookUpBySupplierCode}})},
        {FLinePanel},
        {Toolbar({acAdd, acEdit, acDelete, acConfirm, acCancel, nullptr, acBarcodeFind, acArticleInfo,
                  acNewArticle, acArticleHistory, acCheckAvailability})},
        {dgrDeliveryItems},
        {DeliveryLegend(FDelivery.IsNZOK())},
        {Yielding(lblTotals)},
        {acMenu, acAllowForSale, acSetOverrateForAllItems, acCheckItemsPrice, acBarcodes, acExport, acFinish},
    });
    const std::vector<QWidget*> Order{edArticle,          edQuantity,      edSupplierPrice, edDiscount,
                                      edBuyPrice,         edOverrate,      edSalePrice,     cbParcelNo,
                                      edeExpiryDate,      cbShelf,         cbSticker,       edCertificateNo,
                                      edeCertificateDate, dgrDeliveryItems};
    for (size_t At = 1; At < Order.size(); ++At)
        setTabOrder(Order[At - 1], Order[At]);
    cbMeasure->setFocusPolicy(Qt::ClickFocus); // the focus passes it by: F12 changes the measure
    if (!AppOptions->AdvancedOptions()->AutomaticallySelectCertificateFieldsInDelivery())
        for (QWidget* Each : QList<QWidget*>{edCertificateNo, edeCertificateDate})
            Each->setFocusPolicy(Qt::ClickFocus);
    resize(QSize(1260, 760).boundedTo(screen()->availableSize() - QSize(8, 40)));
}

QWidget* TDeliveryEditDlgForm::HeaderPanel()
{
    const auto Value = [](const QString& Text) { return Emphasised(new QLabel(Text)); };
    TLayoutRow Receipt{"Документ No:", Value(QString::number(FDelivery.DOCUMENT_NO())),
                       "Дата:",        Value(FormatDateTime("dd.mm.yyyy", FDelivery.DEL_DATE())),
                       "Доставчик:",   Yielding(Value(FDelivery.SupplierName))};
    const TLayoutRow Invoice{
        "Тип на документа:", Value(FDelivery.IS_TAXED() ? "Данъчна фактура" : "Опростена фактура"),
        "Фактура No:", Value(FDelivery.INVOICE_NO())};
    if (IsOnNarrowScreen(*this))
        return Panel({Receipt, Invoice});
    Receipt.insert(Receipt.end(), Invoice.begin(), Invoice.end());
    return Panel({Receipt});
}

QWidget* TDeliveryEditDlgForm::LinePanel()
{
    const TAppAdvancedOptions& Advanced = *AppOptions->AdvancedOptions();
    for (QWidget* Narrow :
         QList<QWidget*>{edQuantity, edSupplierPrice, edDiscount, edBuyPrice, edOverrate, edSalePrice})
        Narrow->setFixedWidth(fontMetrics().horizontalAdvance('0') * 11);
    for (QWidget* Text : QList<QWidget*>{cbParcelNo, cbShelf, edCertificateNo})
        Text->setFixedWidth(fontMetrics().horizontalAdvance('0') * (IsOnNarrowScreen(*this) ? 12 : 20));
    cbMeasure->setSizeAdjustPolicy(QComboBox::AdjustToContents);

    TLayoutRows Lot{{"Партида No:", cbParcelNo},
                    {"Срок на годност:", edeExpiryDate, "мм.гг"},
                    {"Рафт:", cbShelf},
                    {"Сертификат No:", edCertificateNo},
                    {"Дата на сертификата:", edeCertificateDate, "мм.гг"}};
    TLayoutRows Facts{
        {AppOptions->ShowArticleGroupInsteadOfBasePriceInDeliveryEdit() ? "Група стоки:" : "Базова цена:",
         Yielding(lblBasePrice)},
        {"ДДС:", lblVAT},
        {"Пределна цена:", lblMaxPrice},
        {"Реална надценка:", lblRealOverrate},
        {"Последни цени:", Yielding(lblLastSupplierPrice)},
        {Advanced.ShowReimbursementInDelivery() ? "Макс. цена / Реимб.:" : "Макс. цена по НЗОК:",
         lblNZOKPrice}};
    if (FDelivery.IsNZOK())
        Lot.insert(Lot.begin() + 3, {"Стикер:", cbSticker});
    cbSticker->setVisible(FDelivery.IsNZOK());
    if (AppOptions->ShowArticleQuantityLeftInDeliveryEdit())
        Facts.push_back({"Нал. кол.:", Yielding(lblArticleQLeft)});
    lblArticleQLeft->setVisible(AppOptions->ShowArticleQuantityLeftInDeliveryEdit());
    if (const QString Formula = SalePriceFormula(FDelivery.IsNZOK()); !Formula.isEmpty())
        Facts.push_back({Emphasised(new QLabel(Formula))});

    const TLayoutRows Prices{
        {"Количество:", edQuantity, cbMeasure},
        {"Цена ТЕ (опак.):", edSupplierPrice},
        {FDelivery.IS_REBATE() ? "Процент рабат:" : "Отстъпка ТЕ:", edDiscount, "%"},
        {"Пок. цена с ДДС:", edBuyPrice},
        {"Надценка аптека:", edOverrate, "%"},
        {"Продажна цена:", edSalePrice, DotsButton(acChangeArticleSalePrices)},
    };
    QWidget* Line = Beside({Prices, Lot, {{Group("Данни за стоката", Facts)}}});
    FOverrateLabel = LabelOf(*edOverrate);
    return Line;
}

void TDeliveryEditDlgForm::SetUpGrid()
{
    TGrid& Grid = *dgrDeliveryItems;
    Grid.RemoveColumn(FDelivery.IS_REBATE() ? "SUPPLIER_DISCOUNT" : "REBATE");
    Grid.SetDataSet(&FView);
    FView.Open(FLines);
    Grid.SetReadOnly(true);
    Grid.SetSelect(TGrid::ESelect::Rows);
    Grid.setTabKeyNavigation(false);
    Grid.OnCell = [this](TGridCell& Cell) {
        if (const TDeliveryLine* Line = ObjectAt(FLines, FView, Cell.Row))
            ColourDeliveryCell(Cell, *Line, FDelivery.IsNZOK());
    };
    // A field that has refused its text keeps the focus, and shows what nobody has confirmed yet.
    const auto MayLeaveLine = [this] {
        return !FEdited || (!FLinePanel->isAncestorOf(focusWidget()) && PostLine());
    };
    FView.BeforeScroll = [=] {
        if (!MayLeaveLine())
            throw EAbort();
    };
    Grid.OnSort = [=, this](QString Columns) {
        if (!MayLeaveLine())
            return;
        if (Columns.startsWith("QUANTITY"))
            Columns.prepend(Columns.startsWith("QUANTITY DESC") ? "MEASURE_NAME DESC, " : "MEASURE_NAME, ");
        FView.SortBy(Columns.replace(", ", ";"));
    };
    connect(&Grid, &TGrid::DoubleClicked, this,
            [this](const QString& Field) { Guarded([&] { OpenClickedLine(Field); }); });

    Grid.setContextMenuPolicy(Qt::CustomContextMenu);
    connect(&Grid, &QWidget::customContextMenuRequested, this, [this](QPoint At) {
        auto* Menu = NewPopupMenu(this);
        Menu->addActions(
            {acAdd, acEdit, acDelete, acAllowForSale, acChangeCheckedState, acBarcodeItem, acShowLastPrices});
        Menu->addSeparator();
        Menu->addAction(acAddGS1Barcode);
        Menu->popup(dgrDeliveryItems->viewport()->mapToGlobal(At));
    });
}

void TDeliveryEditDlgForm::FillLists()
{
    TPickList Shelves;
    for (const TKeyItem& Shelf :
         FillKeyedListsFromQuery("SELECT ID, NAME FROM SHELF ORDER BY NAME", "ID", "NAME")) {
        cbShelf->AddKeyItem(Shelf.Text, Shelf.Key);
        Shelves.emplace_back(Shelf.Key, Shelf.Text);
    }
    dgrDeliveryItems->Change("SHELF_ID", PickList(Shelves));

    cbSticker->addItems(FillStringsFromQuery(
        IsStickerRequired()
            ? "SELECT STICKER FROM SUPPLIER WHERE STICKER <> '' ORDER BY NAME"
            : "SELECT STICKER FROM SUPPLIER WHERE STICKER IS NOT NULL ORDER BY IIF(STICKER IN ('', '00'), STICKER, NAME)",
        "STICKER"));
    FSupplierSticker =
        GetQueryValue("SELECT STICKER FROM SUPPLIER WHERE ID = :ID", {{"ID", FDelivery.SUPPLIER_ID()}})
            .toString();
}

void TDeliveryEditDlgForm::SetUpActions()
{
    const auto IsBrowsing = [this] { return !FEdited && FLines.Count() > 0; };
    EnableWhen({acEdit, acDelete, acSetOverrateForAllItems, acBarcodeFind, acChangeCheckedState, acExport,
                acBarcodes, acBarcodeItem},
               IsBrowsing);
    EnableWhen({acAdd}, [this] { return HasArticle() && !FEdited; });
    EnableWhen({acConfirm, acCancel}, [this] { return FEdited != nullptr; });
    EnableWhen({acFinish}, [this] { return !FEdited; });
    EnableWhen(
        {acArticleInfo, acArticleHistory, acNextMeasure, acCheckAvailability, acChangeArticleSalePrices},
        [this] { return HasArticle(); });
    EnableWhen({acCheckItemsPrice}, [=, this] { return IsBrowsing() && !HasArticle(); });
    EnableWhen({acAllowForSale}, [=, this, May = MayRelease(FDelivery.DeliveryKind())] {
        return May && IsBrowsing() && CurrentLine()->IS_NOT_FOR_SALE;
    });
    EnableWhen({acAddGS1Barcode}, [this] {
        return HasArticle() ? FArticle->EMVS_PRODUCT() : FLines.Count() > 0 && CurrentLine()->EMVS_PRODUCT;
    });
    EnableWhen({acNewArticle}, [] { return HasRight(raNomenclatures) && HasRight(raEditArticles); });
    EnableWhen({acChangeSalePricesAsModal},
               [] { return HasRight(raDeliveries) && HasRight(raChangeSalePrices); });

    acSelectArticle->setToolTip("Избор на стока (F1)");
    acConfirm->setToolTip("Потвърди (Ctrl+Enter)");
    acCancel->setToolTip("Откажи (Esc)");
    acMenu->setToolTip("Главно меню");
    acFinish->setToolTip("Приключване (Ctrl+Enter)");
    acChangeArticleSalePrices->setToolTip(
        "Промени продажните цени на наличните позиции от доставки за стоката");
    acChangeArticleSalePrices->setVisible(
        AppOptions->AdvancedOptions()->ShowDeliveryEditDlgArticleSalePriceChangeButton());
    acChangeArticleSalePrices->Right = raChangeSalePrices;
    acCheckAvailability->setVisible(MayAskTheChain());
    AddShortcutsAction(*this);
}

void TDeliveryEditDlgForm::ShowTotals()
{
    const TDeliveryTotals Totals = FLines.Totals();
    lblTotals->setTextFormat(Qt::RichText);
    lblTotals->setText(Format(
        "Общо за плащане: <b>%.2f</b> &nbsp; &nbsp; Общо по прод. цени: <b>%.2f</b> &nbsp; &nbsp; Общо ТО: <b>%.2f</b> &nbsp; &nbsp; "
        "Бр. позиции: <b>%d</b> &nbsp; &nbsp; Бр. баркодове: <b>%d</b> &nbsp; &nbsp; Бр. опаковки: <b>%d</b>",
        {Totals.ToPay, Totals.AtSalePrices, Totals.Discount, FLines.Count(), Totals.Labels, Totals.Packs}));
}

bool TDeliveryEditDlgForm::KeyPreview(QKeyEvent& Key)
{
    const QWidget* Focus = focusWidget();
    const bool InGrid = Focus == dgrDeliveryItems;
    if (FStray.Take(Key, focusWidget(), [this](const QString& Code) { return TakeStrayCode(Code); }))
        return true;
    const Qt::KeyboardModifiers Held = Key.modifiers() & ~Qt::KeypadModifier;
    if (InGrid && dgrDeliveryItems->Search().IsActive() && (!IsEnter(Key) || Held))
        return false;

    if (IsEnter(Key) && Held == Qt::ControlModifier) {
        (FEdited ? acConfirm : acFinish)->Execute();
    } else if (IsEnter(Key) && !Held && InGrid) {
        acEdit->Execute();
    } else if (IsEnter(Key) && !Held && Focus == edeCertificateDate && FEdited) {
        acConfirm->Execute();
    } else if (IsEnter(Key) && !Held && Focus == edArticle && !HasArticle()) {
        CommitPending();
    } else if (Key.key() == Qt::Key_Escape) {
        Escape();
    } else if (Key.key() == Qt::Key_F && Held == Qt::ControlModifier && !InGrid) {
        dgrDeliveryItems->setFocus();
        dgrDeliveryItems->SetCurrentField("ARTICLE_NAME");
    } else if (Key.key() == Qt::Key_F1 && Focus == edArticle) {
        if (HasArticle() || edArticle->text().isEmpty())
            acSelectArticle->Execute();
        else
            CommitPending(); // what was typed narrows the list
    } else if (Key.key() == Qt::Key_F3 && Focus == edArticle) {
        cbxLookUpBySupplierCode->toggle();
    } else {
        return !Held && ProposePrice(Key.key());
    }
    return true;
}

// Goes one step back. In the dates and in the sale price that is what was typed there, so a slip of the
// finger costs nothing more.
void TDeliveryEditDlgForm::Escape()
{
    if (auto* Date = qobject_cast<TDVExpiryDateEdit*>(focusWidget()))
        Date->SetValue(Date->Value());
    else if (focusWidget() == edSalePrice)
        edSalePrice->SetValue(FPrices.RoundedSalePrice());
    else if (HasArticle() || !edArticle->text().isEmpty())
        ClearLine();
    else
        CloseWith(mrCancel);
}

// Asks what shall become of typed lines: they are lost only when the user says so.
bool TDeliveryEditDlgForm::CloseQuery(int& Result)
{
    if (!SettleLineInWork())
        return false;
    if (FDelivery.IsNew() && FLines.Count() == 0) {
        Result = mrCancel;
        return true;
    }
    if (Result == mrCancel && FLinesChanged && !FDelivery.IsNew())
        if (const int Answer = ConfirmYesNoCancel("Желаете ли да запазите промените?"); Answer != mrYes)
            return Answer == mrNo;
    return AcceptLines(std::exchange(Result, mrOk) == mrOk && FLinesChanged);
}

bool TDeliveryEditDlgForm::SettleLineInWork()
{
    if (!HasArticle())
        return true;
    const int Answer = ConfirmYesNoCancel(
        Format("Редактирате стоката %s\n\nЖелаете ли да запазите промените?", {FArticle->CYR_NAME()}));
    if (Answer == mrNo)
        ClearLine();
    return Answer == mrNo || (Answer == mrYes && CommitPending() && PostLine());
}

// Refuses lines whose article the chain has locked meanwhile:
// changed ones always, all others only if AllMustBeFree.
bool TDeliveryEditDlgForm::AcceptLines(bool AllMustBeFree)
{
    bool ShelfIsMissing = false;
    for (const TDeliveryLine& Line : FLines) {
        if ((AllMustBeFree || Line.IsModified) && IsArticleCentralLocked(Line.ARTICLE_ID))
            throw EError(Line.ARTICLE_NAME + "\r\n" + CentrallyLockedText);
        ShelfIsMissing |= Line.SHELF_ID <= 1;
    }
    return !ShelfIsMissing || !AppOptions->AdvancedOptions()->ShowDeliveryItemShelfNotSelectedMsg() ||
           Confirm(
               "ВНИМАНИЕ !\r\n\r\nНе е посочен \"Рафт\" за някои от избраните стоки!\r\n\r\nСигурни ли сте, че искате да продължите без да ги променяте?");
}
