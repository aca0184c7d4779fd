#include "Src/sale/text-mode/DOSSaleEditDlgForm.h"

#include "Library/Controls/TypedField.h"
#include "Library/values/Rounding.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/values/ProductCode.h"
#include "Src/core/codes/CodeChecks.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/closing/SaleRestoDialog.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/sale/editor/OpeningSale.h"
#include "Src/sale/entry/ResolveArticle.h"
#include "Src/sale/text-mode/DOSSalePrintDlgForm.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QGridLayout>
#include <QKeyEvent>

namespace {

struct TTextColumn {
    const char* Title;
    int Digits; // 0 for the column that takes the remaining room
    Qt::AlignmentFlag Alignment;
};

constexpr TTextColumn TextColumns[] = {
    {"Код", 8, Qt::AlignLeft},          {"Наименование на стока", 0, Qt::AlignLeft},
    {"Количество", 10, Qt::AlignRight}, {"Мярка", 9, Qt::AlignHCenter},
    {"Ед.Цена", 9, Qt::AlignRight},     {"ТО", 6, Qt::AlignHCenter},
    {"Стойност", 9, Qt::AlignRight},
};

} // namespace

TDOSSaleEditDlgForm::TDOSSaleEditDlgForm(QWidget* Owner) : TTVNForm("Директна продажба", Owner)
{
    FormStore.Enabled = false;
    LookLikeTerminal(*this);
    auto* Rows = new QWidget;
    auto* Below = new QVBoxLayout(Rows);
    Below->addLayout(FTable = new QGridLayout);
    Below->addStretch();
    for (int Column = 0; const TTextColumn& Each : TextColumns)
        FTable->addWidget(new QLabel(Each.Title), 0, Column++, Each.Alignment);
    FTable->setColumnStretch(1, 1);
    sbxRows->setWidget(Rows);
    sbxRows->setWidgetResizable(true);
    sbxRows->setFocusPolicy(Qt::NoFocus);
    SetTextColour(*lblSaleTotal, Qt::yellow);

    auto* Places = new QGridLayout(this);
    Places->addWidget(lblHeading, 0, 0, 1, 2);
    Places->addWidget(sbxRows, 1, 0, 1, 2);
    Places->addWidget(new QLabel("F1-Избор  F8-Изтриване  Esc-Край"), 3, 0);
    Places->addWidget(lblSaleTotal, 2, 0, 1, 2, Qt::AlignRight);
    Places->addWidget(lblSaleTotalNoTO, 3, 1, Qt::AlignRight);
    QFont Large = font();
    Large.setPointSizeF(Large.pointSizeF() * 2);
    lblSaleTotal->setFont(Large);

    acSelectArticle->OnUpdate = [this] {
        acSelectArticle->setEnabled(IsEditable() && !FSale.EditItem().HasArticle());
    };
    acDrugReference->OnUpdate = [this] {
        acDrugReference->setEnabled(IsEditable() && LineOf(CurrentRow()).HasArticle());
    };
    acDelete->OnUpdate = [this] { acDelete->setEnabled(IsEditable() && LineOf(CurrentRow()).HasArticle()); };
}

void TDOSSaleEditDlgForm::LoadSale(int ID, bool ReadOnly)
{
    FSale.Load(ID, true);
    FReadOnly = ReadOnly || !MayChangeStoredSale(FSale) || !FSale.InvoiceNo().isNull();
}

bool TDOSSaleEditDlgForm::Execute()
{
    if (FSale.IsNew() && !BeginNewSale(FSale))
        return false;
    FAddOns.Join(*this);
    Refresh();
    GoTo(WorkingRow());
    if (ShowModal() != mrOk)
        return false;
    FAddOns.TellCompleted();
    return true;
}

void TDOSSaleEditDlgForm::DoAfterShow()
{
    FAddOns.Tell(&TSaleAddOn::Shown);
}

TSaleLine* TDOSSaleEditDlgForm::WorkingLine()
{
    return FSale.EditItem().HasArticle() ? &FSale.EditItem() : nullptr;
}

TSaleLine* TDOSSaleEditDlgForm::CurrentLine()
{
    TSaleItem& Line = LineOf(CurrentRow());
    return Line.HasArticle() ? &Line : nullptr;
}

TSaleItem& TDOSSaleEditDlgForm::LineOf(int Row) const
{
    return Row < WorkingRow() ? FSale.Items[WorkingRow() - 1 - Row] : FSale.EditItem();
}

int TDOSSaleEditDlgForm::CurrentRow() const
{
    for (int Row = 0; Row < std::min<int>(WorkingRow(), FRows.size()); ++Row)
        if (focusWidget() == FRows[Row].Quantity)
            return Row;
    return WorkingRow();
}

void TDOSSaleEditDlgForm::AddRow()
{
    const int Row = FRows.size();
    const TRow Cells{new TTypedField, new QLabel, new TTypedField, new QLabel,
                     new QLabel,      new QLabel, new QLabel};
    int Column = 0;
    for (QWidget* Cell : QWidgetList{Cells.Code, Cells.Name, Cells.Quantity, Cells.Measure, Cells.Price,
                                     Cells.Discount, Cells.Total}) {
        const TTextColumn& Look = TextColumns[Column];
        Cell->setProperty("alignment", QVariant::fromValue(Look.Alignment | Qt::AlignVCenter));
        if (Look.Digits > 0)
            Cell->setFixedWidth(Look.Digits * fontMetrics().horizontalAdvance('0'));
        FTable->addWidget(Cell, Row + 1, Column++);
    }
    Cells.Name->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred);
    for (TTypedField* Field : {Cells.Code, Cells.Quantity}) {
        Field->setFrame(false);
        Field->FocusColor = Qt::darkCyan;
    }
    if (ReadScannedCodes)
        ReadScannedCodes(*Cells.Code);
    Cells.Code->OnTyped = [this](const QString& Text) { CodeTyped(Text); };
    Cells.Quantity->OnTyped = [this, Row](const QString& Text) { QuantityTyped(Row, Text); };
    FRows << Cells;
}

void TDOSSaleEditDlgForm::ShowRow(int Row)
{
    const TRow& Cells = FRows[Row];
    for (int Column = 0; Column < FTable->columnCount(); ++Column)
        FTable->itemAtPosition(Row + 1, Column)->widget()->setVisible(Row <= WorkingRow());
    const TSaleItem& Line = LineOf(Row);
    const auto IfFilled = [&](const QString& Text) { return Line.HasArticle() ? Text : QString(); };
    const TArticleMeasure Measure = Line.Measure();
    Cells.Code->Show(IfFilled(QString::number(Line.Article.ID())));
    Cells.Name->setText(Line.Article.CYR_NAME());
    Cells.Quantity->Show(IfFilled(Line.QuantityVisual()));
    Cells.Measure->setText(IfFilled(Format("%s X%d", {Measure.ShortName, Measure.Factor})));
    Cells.Price->setText(
        IfFilled(FormatFloat("0.000", RoundCurrencyTo3(rmHalfUp, Line.AvgUnitSalePrice / Measure.Factor))));
    Cells.Discount->setText(IfFilled(FormatFloat("0.##", Line.GetDiscount()) + '%'));
    Cells.Total->setText(IfFilled(FormatFloat("0.00", Line.GetTotalPrice())));
    Cells.Code->setReadOnly(!IsEditable() || Line.HasArticle());
    Cells.Code->setFocusPolicy(Line.HasArticle() ? Qt::NoFocus : Qt::StrongFocus);
    Cells.Quantity->setReadOnly(!IsEditable() || !Line.HasArticle());
    Cells.Quantity->setFocusPolicy(Line.HasArticle() ? Qt::StrongFocus : Qt::NoFocus);
}

void TDOSSaleEditDlgForm::Refresh()
{
    while (FRows.size() <= WorkingRow())
        AddRow();
    for (int Row = 0; Row < FRows.size(); ++Row)
        ShowRow(Row);
    lblHeading->setText(Format("Продажба № %d     Дата : %s",
                               {FSale.DocumentNo(), FormatDateTime("dd.mm.yyyy", FSale.SaleDate())}));
    lblSaleTotal->setText("СУМА ЗА ПЛАЩАНЕ : " + FormatFloat("0.00", FSale.GetTotalPrice()));
    lblSaleTotalNoTO->setText("СТ-СТ БЕЗ ТО : " + FormatFloat("0.00", FSale.GetTotalPriceNoDiscount()));
    FAddOns.Tell(&TSaleAddOn::Changed);
}

void TDOSSaleEditDlgForm::GoTo(int Row)
{
    Row = std::clamp(Row, 0, WorkingRow());
    TTypedField* Field = LineOf(Row).HasArticle() ? FRows[Row].Quantity : FRows[Row].Code;
    Field->Enter();
}

bool TDOSSaleEditDlgForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsEditable() && FStray.RefuseInStoredSale(Key, focusWidget()))
        return true;
    if (IsEditable() && focusWidget() != FRows[WorkingRow()].Code && // the field for codes reads them itself
        FStray.Take(Key, focusWidget(), [this](const QString& Code) { return TakeStrayCode(Code); }))
        return true;
    const bool IsUp = Key.key() == Qt::Key_Up;
    const bool IsOn = Key.key() == Qt::Key_Down || IsEnter(Key);
    if (Key.modifiers() & ~Qt::KeypadModifier || !(IsUp || IsOn))
        return false;
    const int Row = CurrentRow();
    if (FRows[Row].Code->isModified()) {
        FRows[Row].Code->TakeTyped();
        return true;
    }
    FRows[Row].Quantity->TakeTyped();
    if (Row != WorkingRow() || CommitWorkingLine())
        GoTo(IsUp ? Row - 1 : Row + 1);
    return true;
}

// Adds an article that was scanned outside the field for
// codes: who scans one after the other types no quantity.
bool TDOSSaleEditDlgForm::TakeStrayCode(const QString& Code)
{
    if (!NamesGoods(Code))
        return false;
    FStray.GiveBack();
    try {
        FRows[CurrentRow()].Quantity->TakeTyped();
    } catch (const EAbort&) { // it was cut, and the next pack is in hand already
    }
    if (!CommitWorkingLine())
        throw EError(
            Format("Кодът \"%s\" не е въведен. Довършете позицията и го сканирайте отново.", {Code}));
    GoTo(WorkingRow());
    FRows[WorkingRow()].Code->Type(Code);
    FRows[WorkingRow()].Code->TakeTyped();
    return true;
}

void TDOSSaleEditDlgForm::CodeTyped(const QString& Text)
{
    if (Text.isEmpty())
        return;
    int ID = FindArticleIDByText(Text);
    if (ID < 0 && (!IsValidBarcode(Text) || IsVirelanMode()))
        throw NoSuchArticle(Text);
    if (ID < 0)
        ID = AssignUnknownBarcode(Text);
    if (ID >= 0)
        AddArticle(ID, IsValidBarcode(Text) ? Text : QString());
}

// Who types the code of an article that is in the sale already wants to change its quantity. Who scans it has
// one pack more in hand.
void TDOSSaleEditDlgForm::AddArticle(int ID, const QString& Scanned)
{
    const QString PackCode = ScannedProductCode(Scanned).isEmpty() ? QString() : Scanned;
    CheckArticleMayMove(ID);
    if (!PackCode.isEmpty() && !FAddOns.AllAgree(&TSaleAddOn::AcceptPackCode, PackCode))
        return;
    if (TSaleItem* Sold = FSale.FindItemByArticleID(ID)) {
        if (!Scanned.isEmpty())
            ChangeWhole(*Sold, [&] { AddPack(*Sold, PackCode); });
        return GoTo(WorkingRow() - 1 - FSale.Items.IndexOf(*Sold));
    }
    TSaleItem Line(FSale);
    Line.SetArticle(ID);
    Line.RefreshQuantityLeft();
    if (Line.Article.IS_DRUG())
        return WarnOfControlledDrug(Line.Article.CYR_NAME());
    if (Line.QuantityLeft < 1)
        return OfferDenial(("Няма налично количество от\r\n" + Line.Article.CYR_NAME() + "\r\n" +
                            HeldBackNote(ID, dkFreeSale))
                               .trimmed(),
                           ID, FSale.SaleDate());
    const int MeasureID = Line.Article.SALE_DEFAULT_MEASURE_ID();
    Line.SetQuantityInMeasure(1, IndexOfMeasure(Line.Article.Measures(), MeasureID) < 0 ? Line.MeasureID()
                                                                                        : MeasureID);
    TSaleItem& Entered = FSale.EditItem();
    ChangeWhole(Entered, [&] {
        Entered.Assign(Line);
        if (PackCode.isEmpty() || FAddOns.AllAgree(&TSaleAddOn::AcceptPack, Entered, PackCode)) {
            FAddOns.Tell(&TSaleAddOn::ArticleSet, Entered, PackCode);
            DistributeAndPrice(Entered);
        } else {
            Entered.Clear();
        }
    });
    GoTo(WorkingRow());
}

void TDOSSaleEditDlgForm::AddPack(TSaleItem& Sold, const QString& PackCode)
{
    const int PacksBefore = Sold.EMVSBarcodesCount();
    const bool IsAskedFor = !FAddOns.AllAgree(&TSaleAddOn::IsUnasked, PackCode);
    if (!PackCode.isEmpty() && !FAddOns.AllAgree(&TSaleAddOn::AcceptPack, Sold, PackCode))
        return;
    FAddOns.Tell(&TSaleAddOn::ArticleSet, Sold, PackCode);
    const int Packs = Sold.EMVSBarcodesCount();
    const bool LackedScan = IsAskedFor || (Packs > PacksBefore && Packs <= Sold.GivenPacksCount());
    if (!LackedScan)
        Sold.SetQuantity(Sold.Quantity() + Sold.AtomicFactor() / Sold.Measure().Factor);
    FSale.SetModified(true);
    DistributeAndPrice(Sold);
}

void TDOSSaleEditDlgForm::QuantityTyped(int Row, const QString& Text)
{
    TSaleItem& Line = LineOf(Row);
    CheckArticleMayMove(Line.Article.ID());
    bool IsWhole = false;
    ChangeWhole(Line, [&] {
        SetTypedQuantity(Line, Text);
        if (Row < WorkingRow())
            FSale.SetModified(true);
        IsWhole = DistributeAndPrice(Line);
    });
    if (!IsWhole)
        throw EAbort(); // the user may correct it before the key does more
}

// Changes a line as a whole or not at all. If the database went away halfway, the line would count goods that
// it has from no lot.
void TDOSSaleEditDlgForm::ChangeWhole(TSaleItem& Line, const std::function<void()>& Work)
{
    TSaleItem Before(FSale);
    Before.Assign(Line);
    try {
        Work();
    } catch (...) {
        Line.Assign(Before);
        throw;
    }
}

// False when the lots have less than the user asked for.
bool TDOSSaleEditDlgForm::DistributeAndPrice(TSaleItem& Line)
{
    const int Asked = Line.Quantity();
    Line.DistributeAutomatically();
    for (TDeliverySale& Part : Line.DeliverySales)
        if (Line.AvgUnitSalePrice > 0)
            Part.SetUnitSalePrice(Line.AvgUnitSalePrice);
    Line.SetDiscount(Line.CalculateDefaultDiscount());
    Refresh();
    if (Line.Quantity() >= Asked)
        return true;
    ShowWarning(Format("ОТРИЦАТЕЛНА НАЛИЧНОСТ !\r\nМаксимално количество: %s", {Line.QuantityVisual()}));
    return false;
}

bool TDOSSaleEditDlgForm::CommitWorkingLine()
{
    if (!FSale.EditItem().HasArticle())
        return true;
    if (!FAddOns.AllAgree(&TSaleAddOn::AcceptLine, FSale.EditItem()))
        return false;
    FSale.AddEditItemToItems();
    Refresh();
    return true;
}

void TDOSSaleEditDlgForm::acSelectArticleExecute()
{
    if (const int ID = SelectArticleFull(-1); ID >= 0)
        AddArticle(ID);
}

void TDOSSaleEditDlgForm::acDrugReferenceExecute()
{
    TSaleItem& Line = LineOf(CurrentRow());
    TArticle Article;
    if (!Article.Load(Line.Article.ID()) || !Article.Edit(true))
        return;
    if (Article.AtomicMeasureFactor() == Line.Article.AtomicMeasureFactor())
        Line.Article.Assign(Article);
    Line.SetDiscount(Line.CalculateDefaultDiscount());
    FSale.SetModified(true);
    Refresh();
}

void TDOSSaleEditDlgForm::acDeleteExecute()
{
    const int Row = CurrentRow();
    TSaleItem& Line = LineOf(Row);
    if (!ConfirmDeletion(Line))
        return;
    if (Row == WorkingRow()) {
        Line.Clear();
    } else {
        CheckArticleMayMove(Line.Article.ID());
        LogN18VoidSaleItem(FSale, Line);
        FSale.DeleteItem(FSale.Items.IndexOf(Line));
    }
    Refresh();
    GoTo(Row);
}

void TDOSSaleEditDlgForm::acFinishExecute()
{
    CloseWith(FReadOnly ? mrCancel : mrOk);
}

// Esc finishes the sale as well. A sale that was refused can be given up with it.
void TDOSSaleEditDlgForm::acEscapeExecute()
{
    FRows[WorkingRow()].Code->Revert();
    if (FWasRefused)
        CloseWith(mrCancel);
    else
        acFinish->Execute();
}

bool TDOSSaleEditDlgForm::CloseQuery(int& Result)
{
    if (!CommitWorkingLine()) // the window may also be closed by its corner
        return false;
    FWasRefused = true;
    const auto ShowAgain = qScopeGuard([this] { Refresh(); });
    return FClosing.Close(Result);
}

void TDOSSaleEditDlgForm::ShowOutputs()
{
    if (FSale.IsCreatedNew && AppOptions->ShowRestoInDOSSales() && FSale.GetTotalPrice() > 0)
        TSaleRestoDialog(FSale.GetTotalPrice(), this).ShowModal();
    TDOSSalePrintDlgForm(FSale, this).Execute();
}
