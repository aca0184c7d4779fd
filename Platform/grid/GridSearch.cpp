#include "Platform/grid/GridSearch.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/GridModel.h"

#include <QKeyEvent>

#include <climits>

int TGridSearch::TimeOut = 3000;

TGridSearch::TGridSearch(TGrid* Grid) : QObject(Grid), FGrid(Grid)
{
    Grid->installEventFilter(this);
}

// Whoever has opened a record, or gone elsewhere, begins a new search.
bool TGridSearch::eventFilter(QObject*, QEvent* Event)
{
    if (Event->type() == QEvent::FocusOut)
        End();
    return false;
}

QString TGridSearch::Text() const
{
    return !FText.isEmpty() && Matches(FGrid->currentIndex().row(), FText) ? FText : QString();
}

std::function<void()> TGridSearch::ActionFor(const QKeyEvent& Key)
{
    const bool Control = Key.modifiers() & Qt::ControlModifier;
    if (IsActive() && Key.key() == Qt::Key_Escape)
        return [this] { End(); };
    if (IsActive() && Key.key() == Qt::Key_Backspace)
        return [this] { SetText(FText.chopped(1)); };
    if (IsActive() && Control && IsEnter(Key))
        return [this] { FindNext(); };
    const QString Typed = Key.text();
    const bool IsShortcut = Control != bool(Key.modifiers() & Qt::AltModifier); // both together are AltGr
    if (Typed.isEmpty() || !Typed[0].isPrint() || IsShortcut)
        return {};
    const int Column = FGrid->currentIndex().column();
    const bool IsSearched = Column >= 0 && !FGrid->DataSet()->IsEditing() &&
                            FGrid->Columns()[Column].IsSearched.value_or(!FGrid->CanEdit(Column));
    if (!IsSearched || (!IsActive() && Typed == " "))
        return {};
    return [this, Typed] { Add(Typed); };
}

void TGridSearch::Add(const QString& Typed)
{
    const QString Longer = Text() + Typed;
    if (GoTo(Longer))
        SetText(Longer);
}

bool TGridSearch::GoTo(const QString& Text)
{
    return Matches(FGrid->currentIndex().row(), Text) || Find(Text, 0, INT_MAX);
}

void TGridSearch::SetText(const QString& Text)
{
    FText = Text;
    if (!FText.isEmpty())
        FTimer.start(TimeOut, this);
    else
        FTimer.stop();
    FGrid->viewport()->update();
}

void TGridSearch::End()
{
    if (!FText.isEmpty())
        SetText({});
}

void TGridSearch::timerEvent(QTimerEvent*)
{
    End();
}

bool TGridSearch::FindNext()
{
    const int Current = FGrid->currentIndex().row();
    const bool Found = IsActive() && (Find(FText, Current + 1, INT_MAX) || Find(FText, 0, Current));
    if (Found)
        SetText(FText);
    return Found;
}

bool TGridSearch::Matches(int Row, const QString& Text) const
{
    return Row >= 0 &&
           FGrid->FModel->Text(Row, FGrid->currentIndex().column()).startsWith(Text, Qt::CaseInsensitive);
}

// Looks from one row on and stops before another; the found row becomes the current one.
bool TGridSearch::Find(const QString& Text, int From, int Before)
{
    TDataSet& Rows = *FGrid->DataSet();
    for (int Row = From; Row < Before; ++Row) {
        if (Row >= Rows.KnownRows())
            Rows.Fetch(Row + 1000);
        if (Row >= Rows.KnownRows())
            break;
        if (Matches(Row, Text)) {
            Rows.MoveTo(Row);
            return true;
        }
    }
    return false;
}
