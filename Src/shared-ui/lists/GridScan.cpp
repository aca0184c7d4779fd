#include "Src/shared-ui/lists/GridScan.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/GridSearch.h"
#include "Platform/system/Keyboard.h"

#include <QKeyEvent>

QString TGridScan::See(const QKeyEvent& Key)
{
    // The middle of a code is held up by a remote desktop, and on Windows by the search of a very long list.
    constexpr int HandPauseMs = 500;
    const quint64 Pause = Key.timestamp() - std::exchange(FLastKeyAt, Key.timestamp());
    FByHand = Pause > HandPauseMs ? FTyped.size() : std::min(FByHand, FTyped.size());
    FIsQuick = !FSpeed.See(Key).empty();
    if (FIsQuick)
        for (QString* Text : {&FTyped, &FScanned})
            Text->remove(0, FByHand);
    TGridSearch& Search = FGrid.Search();
    if (Search.Text().size() > FTyped.size() && Search.Text().endsWith(FTyped))
        FTyped = FScanned = {}; // what was typed is the end of a name
    const QString Code = IsEnter(Key) && FTyped != Search.Text() ? FScanned : QString();
    Note(Key);
    if (Code.isEmpty() || Code.size() < ShortestCode())
        return {};
    Search.End();
    return Code;
}

// A code begins with a digit or a Latin character; its letters may come through the Bulgarian layout.
void TGridScan::Note(const QKeyEvent& Key)
{
    constexpr QChar GroupSeparator(0x1D);
    if (Key.key() == Qt::Key_Shift || Key.key() == Qt::Key_Control) // a scanner presses them, too
        return;
    const QChar Meant = USCharacter(Key);
    const bool IsSeparator =
        Key.text() == GroupSeparator || (Key.modifiers() == Qt::ControlModifier && Meant == ']');
    const QChar Typed = Key.text().size() == 1 ? Key.text()[0] : QChar();
    if (FGrid.hasFocus() && (IsSeparator || (Typed > ' ' && (Typed <= '~' || !FTyped.isEmpty())))) {
        FTyped += Typed;
        FScanned += IsSeparator ? GroupSeparator : Meant.isNull() ? Typed : Meant;
    } else {
        FTyped = FScanned = {};
    }
}
