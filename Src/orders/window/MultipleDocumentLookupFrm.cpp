#include "Src/orders/window/MultipleDocumentLookupFrm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/grid/GridFilter.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QPushButton>
#include <QSplitter>

static const QColor MarkColour(255, 165, 121);

std::vector<TMarkedRow> ExecuteMultipleDocumentLookup(const TMultipleLookup& Lookup, QWidget* Owner)
{
    TMultipleDocumentLookupFrm Form(Lookup, Owner);
    return Form.ShowModal() == mrOk ? Form.Marked() : std::vector<TMarkedRow>();
}

TMultipleDocumentLookupFrm::TMultipleDocumentLookupFrm(const TMultipleLookup& Lookup, QWidget* Owner)
    : TPickForm(Lookup.Caption, "MultipleLookupDlg" + Lookup.Key, Lookup.Columns, Owner),
      FLookup(Lookup),
      FRecords(CreateQuery(Lookup.Sql, Lookup.Params)),
      FMarked({{"KEY", [](const TMarkedRow& Row) { return Row.Key; }, 50},
               {"NAME", [](const TMarkedRow& Row) { return Row.Name; }, 255},
               {"QUANTITY_ORDERED", [](const TMarkedRow& Row) { return Row.Quantity; },
                [](TMarkedRow& Row, const QVariant& Typed) { Row.Quantity = Typed.toInt(); }}}),
      FMarkedView(ShowObjects(*dgrMarked, FMarked))
{
    edQuantity->setRange(0, MaxOrdered);
    dgrRecords->AddColumn(
        {"QUANTITY_ORDERED", "Поръчано кол.", 12, Aligned(Qt::AlignRight), Sorted(false), Filtered(false)});
    dgrRecords->OnCell = [this](TGridCell& Cell) {
        if (FLookup.OnCell)
            FLookup.OnCell(Cell);
        const int Row = MarkedRowOf(Cell[FLookup.KeyField].toString());
        if (Row >= 0)
            Cell.Background = MarkColour;
        if (Cell.Is("QUANTITY_ORDERED"))
            Cell.Text = Row < 0 ? QString() : QString::number(FMarked[Row].Quantity);
    };
    FMarkedView.BeforePost = [this] {
        if (const int Quantity = FMarkedView["QUANTITY_ORDERED"].AsInteger();
            Quantity < 1 || Quantity > MaxOrdered)
            throw EError("Поръчаното количество трябва да е по-голямо от нула!");
    };
    connect(&FMarkedView, &TDataSet::Posted, dgrRecords->viewport(), qOverload<>(&QWidget::update));
    connect(edSearch, &QLineEdit::textChanged, this, [this] { FIsPointedAt = false; });
    connect(dgrRecords, &QAbstractItemView::pressed, this, [this] { FIsPointedAt = true; });
    connect(dgrRecords, &TGrid::DoubleClicked, this, &TMultipleDocumentLookupFrm::Mark);
    connect(dgrMarked, &TGrid::DoubleClicked, this, [this](const QString& Field) {
        if (Field != "QUANTITY_ORDERED")
            acFindMarkedItem->Execute();
    });
    acConfirm->setText("&Потвърди");
    acConfirm->setShortcut(QKeySequence("Ctrl+Return"));
    acLocateArticle->setToolTip("Търсене на стока по Код, Баркод 1, Баркод 2, НЗОК код или Наименование");
    EnableWhen({acUnMark, acFindMarkedItem}, [this] { return FMarked.Count() > 0; });
    acConfirm->OnUpdate = [] {};

    dgrRecords->SetDataSet(FRecords.get());
    ServeGrid(dgrRecords);
    Lay({{edSearch, "Поръчано кол.:", edQuantity, acLocateArticle, acFilter},
         {dgrRecords},
         {Group("ИЗБРАНИ СТОКИ", {{dgrMarked}, {acUnMark, acFindMarkedItem}})},
         {acConfirm, acCancel}});
    dgrMarked->setMaximumHeight(fontMetrics().height() * 12);
    FitToColumns();
    resize(width(), fontMetrics().height() * 42);
    FormStore.RestorePlacement();
    FRecords->KeyFields = Lookup.KeyField;
    FRecords->Open();
    if (!Lookup.Current.isNull())
        FRecords->Locate(Lookup.KeyField, Lookup.Current);
    dgrRecords->SetCurrentField(Lookup.NameField);
    edSearch->setFocus();
}

std::vector<TMarkedRow> TMultipleDocumentLookupFrm::Marked() const
{
    std::vector<TMarkedRow> Rows;
    for (const TMarkedRow& Row : FMarked)
        Rows.push_back(Row);
    return Rows;
}

int TMultipleDocumentLookupFrm::MarkedRowOf(const QString& Key) const
{
    for (int Row = 0; Row < FMarked.Count(); ++Row)
        if (FMarked[Row].Key == Key)
            return Row;
    return -1;
}

// Takes a code that is scanned while the quantity or a button has the focus: it belongs to the next pack.
bool TMultipleDocumentLookupFrm::TakeStrayCode(const QString& Code)
{
    const bool IsInQuantity = edQuantity->hasFocus();
    if (IsInQuantity ? !NamesGoods(Code) : !qobject_cast<QPushButton*>(focusWidget()))
        return false;
    FStray.GiveBack();
    if (IsInQuantity)
        TakeQuantity();
    edSearch->setText(Code);
    Mark();
    return true;
}

bool TMultipleDocumentLookupFrm::KeyPreview(QKeyEvent& Key)
{
    if (FStray.Take(Key, focusWidget(), [this](const QString& Code) { return TakeStrayCode(Code); }))
        return true;
    if (!IsPlainEnter(Key) || dgrMarked->isAncestorOf(focusWidget())) {
        const bool IsMove = TPickForm::KeyPreview(Key);
        FIsPointedAt |= IsMove;
        return IsMove;
    }
    if (edQuantity->hasFocus())
        TakeQuantity();
    else
        Mark();
    return true;
}

// Goes to the row that was typed. A whole code means its article, a part of a name the highlighted row. When
// the user types on before the list has followed, he hasn't seen that row: then only a single match counts.
bool TMultipleDocumentLookupFrm::FindTyped()
{
    const QString Text = edSearch->text().trimmed();
    if (FIsPointedAt || Text.isEmpty())
        return !FRecords->IsEmpty();
    const bool HasSeen = !dgrRecords->Filter().IsWaiting();
    if (!HasSeen)
        dgrRecords->Filter().Apply();
    if (FRecords->Locate(FLookup.KeyField, Text))
        return true;
    if (const QString Key = FLookup.FindKey ? FLookup.FindKey(Text) : QString(); !Key.isEmpty()) {
        edSearch->setText(Key);
        dgrRecords->Filter().Apply();
        return FRecords->Locate(FLookup.KeyField, Key);
    }
    FRecords->Fetch(2);
    if (FRecords->KnownRows() == 1 || (HasSeen && !FRecords->IsEmpty()))
        return true;
    edSearch->selectAll();
    ShowError(FRecords->IsEmpty()
                  ? "Търсеното от вас лекарство не бе намерено!"
                  : "Намерени са няколко стоки. Изберете една от тях със стрелките или с мишката.");
    return false;
}

void TMultipleDocumentLookupFrm::Mark()
{
    if (!FindTyped())
        return;
    const QString Key = (*FRecords)[FLookup.KeyField].AsString();
    int Row = MarkedRowOf(Key);
    if (Row < 0) {
        FMarked.Add(std::make_unique<TMarkedRow>(TMarkedRow{Key, (*FRecords)[FLookup.NameField].AsString()}));
        Row = FMarked.Count() - 1;
    }
    FMarkedView.Refresh();
    FMarkedView.GoTo(FMarked.RowId(Row));
    dgrRecords->viewport()->update();
    edQuantity->setValue(FMarked[Row].Quantity);
    edQuantity->setFocus();
    edQuantity->selectAll();
}

void TMultipleDocumentLookupFrm::TakeQuantity()
{
    edQuantity->interpretText();
    if (TMarkedRow* Row = CurrentObject(FMarked, FMarkedView)) {
        if (edQuantity->value() == 0)
            FMarked.Take(FMarked.IndexOf(*Row));
        else
            Row->Quantity = edQuantity->value();
        RefreshInPlace(FMarkedView);
    }
    dgrRecords->viewport()->update();
    edSearch->setFocus();
    edSearch->selectAll();
}

bool TMultipleDocumentLookupFrm::CloseQuery(int& Result)
{
    if (Result == mrOk) {
        if (edQuantity->hasFocus())
            TakeQuantity();
        if (FMarked.Count() == 0)
            ShowWarning("Няма избрани позиции!\r\nEnter избира реда, на който стоите в списъка.");
        return FMarked.Count() > 0;
    }
    return FMarked.Count() == 0 || Confirm("Желаете ли да затворите диалога?");
}

void TMultipleDocumentLookupFrm::acLocateArticleExecute()
{
    QString Code;
    if (!InputQueryWithIcon("Търсене по Баркод", "Моля, сканирайте баркода", Code))
        return;
    edSearch->setText(Code.trimmed());
    Mark();
}

void TMultipleDocumentLookupFrm::acUnMarkExecute()
{
    FMarkedView.Delete();
    dgrRecords->viewport()->update();
}

void TMultipleDocumentLookupFrm::acFindMarkedItemExecute()
{
    const TMarkedRow* Row = CurrentObject(FMarked, FMarkedView);
    edSearch->setText(Row->Key);
    dgrRecords->Filter().Apply();
    if (!FRecords->Locate(FLookup.KeyField, Row->Key))
        ShowError("Позицията с код " + Row->Key +
                  " не може да бъде намерена!\rВероятно е изтрита от номенклатурата.");
}
