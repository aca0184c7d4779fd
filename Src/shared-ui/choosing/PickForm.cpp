#include "Src/shared-ui/choosing/PickForm.h"

#include "Platform/grid/GridFilter.h"
#include "Src/core/Messages.h"

#include <QApplication>
#include <QKeyEvent>

TPickForm::TPickForm(const QString& Caption, const QString& Key, const TGridColumns& Columns, QWidget* Owner)
    : TGridForm(Caption, Owner)
{
    FormStore.Key = "Software\\Dravik\\Tavorin\\" + Key;
    for (const TGridColumn& Column : Columns)
        dgrRecords->AddColumn(Column);
    dgrRecords->setFocusProxy(edSearch);
    edSearch->setClearButtonEnabled(true);
    edSearch->setPlaceholderText("Търсене във всички колони");
    if (ReadScannedCodes)
        ReadScannedCodes(*edSearch);
    connect(edSearch, &QLineEdit::textChanged, this,
            [this](const QString& Text) { dgrRecords->Filter().SetWords(Text); });
    connect(edSearch, &QLineEdit::textEdited, this, [this] { FNeedsChoice = false; });
    connect(dgrRecords, &QAbstractItemView::pressed, this, [this] { FNeedsChoice = false; });
    acConfirm->OnUpdate = [this] {
        acConfirm->setEnabled(!FNeedsChoice &&
                              (!dgrRecords->DataSet()->IsEmpty() || dgrRecords->Filter().IsWaiting()));
    };
}

void TPickForm::PickFrom(TDataSet& Rows, const std::vector<TAction*>& More)
{
    dgrRecords->SetDataSet(&Rows);
    ServeGrid(dgrRecords);
    TLayoutRow Top = {edSearch, acFilter};
    Top.insert(Top.end(), More.begin(), More.end());
    Lay({Top, {dgrRecords}, {acConfirm, acCancel}});
    FitToColumns();
    FormStore.RestorePlacement();
    const TGridColumns& Columns = dgrRecords->Columns();
    const auto Name = std::max_element(Columns.begin(), Columns.end(),
                                       [](const auto& A, const auto& B) { return A.Width < B.Width; });
    if (Name != Columns.end())
        dgrRecords->SetCurrentField(Name->Field); // there the filter row begins
    edSearch->setFocus();
}

// Looks first for what was scanned or typed faster than
// the list follows; only a single match is taken unseen.
void TPickForm::acConfirmExecute()
{
    if (dgrRecords->Filter().IsWaiting()) {
        dgrRecords->Filter().Apply();
        dgrRecords->DataSet()->Fetch(2);
        if (dgrRecords->DataSet()->IsEmpty())
            edSearch->selectAll(); // the next code takes the place of this one
        if (dgrRecords->DataSet()->KnownRows() != 1)
            return;
    }
    CloseWith(mrOk);
}

bool TPickForm::KeyPreview(QKeyEvent& Key)
{
    if (Key.key() == Qt::Key_Return && Key.modifiers() == Qt::ControlModifier) { // as in every dialog
        acConfirm->Execute();
        return true;
    }
    static const QList<int> Moves = {Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown};
    FNeedsChoice &= !Moves.contains(Key.key());
    if (!edSearch->hasFocus() || !Moves.contains(Key.key()))
        return false;
    QApplication::sendEvent(dgrRecords, &Key);
    return true;
}
