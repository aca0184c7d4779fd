#include "Src/orders/window/OrderWindow.h"

#include "Library/dialogs/MemoDialog.h"
#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/Printouts.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleMarks.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Src/orders/files/TransferList.h"
#include "Src/reports/Reports.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QCursor>
#include <QToolBar>
#include <QVBoxLayout>

TOrderWindow::TOrderWindow(const QString& Caption, const TGridColumns& Columns, QWidget* Owner)
    : TGridForm(Caption, Owner)
{
    for (const TGridColumn& Column : Columns)
        dgrOrder->AddColumn(Column);
    dgrOrder->SetDataSet(&FView);
    dgrOrder->OnCell = [this](TGridCell& Cell) {
        if (const TOrderLine* Line = LineAt(Cell.Row)) {
            ColourOrderCell(Cell, *Line, FColours);
            for (const auto& AddOn : FAddOns)
                AddOn->ColourCell(Cell, *Line);
        }
        if (Cell.Is("ARTICLE_NAME"))
            MarkArticleName(Cell);
    };
    FView.BeforePost = [this] { CheckQuantity(); };
    connect(&FView, &TDataSet::Posted, this, [this] {
        if (TOrderLine* Line = CurrentLine())
            for (const auto& AddOn : FAddOns)
                AddOn->LineChanged(*Line);
    });
    connect(dgrOrder, &QAbstractItemView::clicked, this,
            [this] { ShowAdditionalInfo(dgrOrder->CurrentField()); });
    connect(dgrOrder, &TGrid::DoubleClicked, this, [this](const QString& Field) {
        const auto OpensIt = [&](const auto& AddOn) { return AddOn->DoubleClick(Field); };
        if (!CurrentLine() || !std::ranges::any_of(FAddOns, OpensIt))
            OpenCell(Field);
    });
    EnableWhen({acDelete, acPrint}, [this] { return FLines && FLines->Count() > 0; });
    EnableWhen({acDrugReference, acArticleHistoryReport, acArticleHistoryReportSimple, acTransferToOrder},
               [this] { return CurrentLine() && CurrentLine()->Article.ID > 0; });
    EnableWhen({acAddPeriodInfoColumn}, [this] { return FPeriods.size() < 3; });
    EnableWhen({acRemovePeriodInfoColumn}, [this] { return dgrOrder->CurrentField().startsWith("PERIOD"); });
    EnableWhen({acLoadFromTransferOrderArticlesList}, IsTransferListThere);
    acAddPeriodInfoColumn->setToolTip("Добави колона с данни за продадено количество за период");
    acRemovePeriodInfoColumn->setToolTip("Премахни колона с информация за прод. за период");
}

void TOrderWindow::Show(TOrderLines& Lines)
{
    const TOrderLines* Before = std::exchange(FLines, &Lines);
    if (!Before)
        for (const TOrderAddOnMaker& Make : OrderAddOns)
            if (auto AddOn = Make(*this))
                FAddOns.push_back(std::move(AddOn));
    Guarded([this] { FillPeriods(); });
    if (Before == &Lines)
        FView.Refresh(); // lines have been added or removed
    else
        FView.Open(Lines);
    dgrOrder->SetCurrentField("QUANTITY_ORDERED");
    for (const auto& AddOn : FAddOns)
        AddOn->Opened();
}

TOrderLine* TOrderWindow::CurrentLine() const
{
    return FLines ? CurrentObject(*FLines, FView) : nullptr;
}

TOrderLine* TOrderWindow::LineAt(int Row) const
{
    return FLines ? ObjectAt(*FLines, FView, Row) : nullptr;
}

void TOrderWindow::GoTo(const TOrderLine& Line)
{
    if (const int Index = Lines().IndexOf(Line); Index >= 0) // the line may stand in another order
        FView.GoTo(Lines().RowId(Index));
    dgrOrder->SetCurrentField("QUANTITY_ORDERED");
    dgrOrder->setFocus();
}

void TOrderWindow::LinesChanged()
{
    RefreshInPlace(FView);
}

void TOrderWindow::RemoveLines(const std::function<bool(const TOrderLine& Line)>& If, QList<int> Reduced)
{
    for (const TOrderLine& Line : Lines())
        if (If(Line))
            Reduced += Line.StoredID;
    Lines().Drop(If);
    LinesChanged();
    Guarded([&] { LinesGone(Reduced); });
}

void TOrderWindow::TakeBack(const std::vector<TOrderLine*>& Added)
{
    Lines().Drop([&](const TOrderLine& Line) { return std::ranges::find(Added, &Line) != Added.end(); });
}

void TOrderWindow::AddColumns(const std::vector<TAddedColumn>& Columns, const QString& Behind)
{
    const auto& There = dgrOrder->Columns();
    const auto Found = std::ranges::find(There, Behind, &TGridColumn::Field);
    int At = Found == There.end() ? -1 : static_cast<int>(Found - There.begin()) + 1;
    const bool WasOpen = FView.IsOpen();
    const TDataSet::TBookmark Current = WasOpen ? FView.Bookmark() : 0;
    FView.Close();
    for (const auto& [Field, Column] : Columns) {
        if (Field && FindFieldDef(Lines().FieldDefs(), Field->Def.Name) < 0) // it may have been there before
            Lines().AddColumn(*Field);
        dgrOrder->AddColumn(Column, At < 0 ? At : At++);
    }
    if (!WasOpen)
        return;
    FView.Open(Lines());
    FView.GoTo(Current);
}

void TOrderWindow::AddTools(QWidget* Tools, const QList<QWidget*>& Kept)
{
    FormStore.Keep(Kept);
    if (!FTools) {
        QWidget* Last = findChildren<QToolBar*>().last();
        auto* Both = new QWidget(this);
        delete layout()->replaceWidget(Last, Both);
        FTools = new QVBoxLayout(Both);
        FTools->setContentsMargins({});
        FTools->setSpacing(0);
        FTools->addWidget(Last);
    }
    FTools->addWidget(Tools);
}

// Refuses what is no quantity. The current line may be gone while its quantity is being typed.
void TOrderWindow::CheckQuantity()
{
    if (!CurrentLine())
        return;
    const TOrderLine& Line = *CurrentLine();
    const auto MayBeZero = [&](const auto& AddOn) { return AddOn->MayBeZero(Line); };
    if (Line.Ordered > MaxOrdered) {
        FView["QUANTITY_ORDERED"] = 1;
        throw EError("Това не е количество, а може би баркод. Въведете колко опаковки се поръчват.");
    }
    if (Line.Ordered > 0 || (Line.Ordered == 0 && std::ranges::any_of(FAddOns, MayBeZero)))
        return;
    FView["QUANTITY_ORDERED"] = 1;
    throw EError("Поръчаното количество трябва да е по-голямо от нула!");
}

void TOrderWindow::acDeleteExecute()
{
    TOrderLine* Line = CurrentLine();
    if (!Line)
        return;
    const int Row = FView.Row();
    const std::unique_ptr<TOrderLine> Deleted = Lines().Take(Lines().IndexOf(*Line));
    for (const auto& AddOn : FAddOns)
        AddOn->LineDeleted(*Deleted);
    FView.Refresh();
    if (FView.KnownRows() > 0)
        FView.MoveTo(qMin(Row, FView.KnownRows() - 1));
    LineDeleted();
}

void TOrderWindow::TellRefused(const QString& Caption, const QStringList& Refused)
{
    if (Refused.size() == 1)
        ShowWarning(Refused.first());
    else
        ShowLines(Caption, Refused, 0.5);
}

bool TOrderWindow::MaySave()
{
    return std::ranges::all_of(FAddOns, [](const auto& AddOn) { return AddOn->BeforeSave(); });
}

void TOrderWindow::PrintRows()
{
    TOrderPrintout Order(FView, FParams.SupplierID);
    // Proposed goods that anybody may deliver are printed with their supplier and his price. The only
    // supplier of an order gets no other one's.
    Order.ShowPrice =
        !FCatalogue && FParams.SupplierID <= 0 && FParams.Demand != edByHand && FParams.Demand != edRefusals;
    PreviewReport("Заявка за доставка", &Order);
}

void TOrderWindow::PrintCard(const QString& Report)
{
    TArticle Article;
    if (Article.Load(CurrentLine()->Article.ID))
        PreviewReport(Report, &Article);
}

void TOrderWindow::acDrugReferenceExecute()
{
    TOrderLine& Line = *CurrentLine();
    if (!EditArticleCard(Line.Article.ID))
        return;
    for (TOrderedArticle& Changed : ReadArticles(FParams, {Line.Article.ID})) {
        if (!FCatalogue)
            Line.Ordered = Changed.AsManyPacks(Line.Ordered, Line.Article);
        Line.Article = std::move(Changed);
    }
    ArticleEdited(Line);
    LinesChanged();
    dgrOrder->setFocus();
}

QString TOrderWindow::InfoOf(const QString& Field, const TOrderLine& Line) const
{
    return Field == "ARTICLE_HAS_ADDITIONAL_INFO" && !Line.Article.Info.isEmpty()
               ? "Допълнителна инф. за стоката: " + Line.Article.Name + "\n\n" + Line.Article.Info
               : QString();
}

void TOrderWindow::ShowAdditionalInfo(const QString& Field)
{
    ClosePopup();
    const TOrderLine* Line = CurrentLine();
    if (const QString Info = Line ? InfoOf(Field, *Line) : QString(); !Info.isEmpty())
        FPopup = ShowPopupMessage(Info, mtInformation, QRect(QCursor::pos(), QSize(400, 0)), dgrOrder);
}

bool TOrderWindow::ClosePopup()
{
    if (!FPopup)
        return false;
    FPopup->close();
    return true;
}

bool TOrderWindow::OfferCell(const QString& Field)
{
    return CurrentLine() &&
           std::ranges::any_of(FAddOns, [&](const auto& AddOn) { return AddOn->OpenCell(Field); });
}

// Enter goes to the quantity and stays there, so that the next line is an arrow away.
bool TOrderWindow::KeyPreview(QKeyEvent& Key)
{
    // Of a code that a remote desktop has held up only the end comes here. It looks like an article's number;
    // with a dash only barcodes are sought.
    const auto GoOn = [this](const QString& Code) {
        if (CommitPending())
            OpenScanned(Code.size() < TGridScan::ShortestCode() ? '-' + Code : Code);
    };
    if (FStray.TakeInCells(Key, *dgrOrder, GoOn) || TGridForm::KeyPreview(Key))
        return true;
    if (!IsPlainEnter(Key) || focusWidget() != dgrOrder || FView.IsEditing())
        return false;
    if (!OfferCell(dgrOrder->CurrentField()))
        dgrOrder->SetCurrentField("QUANTITY_ORDERED");
    return true;
}
