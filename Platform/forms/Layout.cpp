#include "Platform/forms/Layout.h"

#include "Platform/forms/Action.h"

#include <QComboBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QTabWidget>
#include <QToolBar>

#include <algorithm>

namespace {

bool IsButtons(const TLayoutRow& Row)
{
    return !Row.empty() &&
           std::all_of(Row.begin(), Row.end(), [](const TLayoutCell& Cell) { return Cell.Action(); });
}

bool HasLabel(const TLayoutRow& Row)
{
    return Row.size() > 1 && Row.front().Text();
}

bool Grows(const QWidget* Widget, Qt::Orientation Direction)
{
    const QSizePolicy Policy = Widget->sizePolicy();
    const bool MayGrow = (Direction == Qt::Vertical ? Policy.verticalPolicy() : Policy.horizontalPolicy()) &
                         QSizePolicy::GrowFlag;
    return Policy.expandingDirections() & Direction ||
           (MayGrow && Widget->layout() && Widget->layout()->expandingDirections() & Direction);
}

// The F1 of a field looks up what it takes: Enter leads past that button to the next field.
QWidget* ButtonIn(const TLayoutRow& Row, size_t At)
{
    TAction* Action = Row[At].Action();
    return At > 0 && Action->shortcut() == QKeySequence(Qt::Key_F1) ? SideButton(Action)
                                                                    : ActionButton(Action);
}

// The cells behind the row's label, side by side. Where nothing can grow, they keep to the left, also when a
// control learns later, from its property, that it holds only a number.
QHBoxLayout* Side(const TLayoutRow& Row, size_t From)
{
    auto* Line = new QHBoxLayout;
    for (size_t At = From; At < Row.size(); ++At) {
        const TLayoutCell& Cell = Row[At];
        if (const QString* Text = Cell.Text()) {
            Line->addWidget(new QLabel(*Text));
        } else if (QWidget* Widget = Cell.Action() ? ButtonIn(Row, At) : Cell.Widget()) {
            if (At > From && Row[At - 1].Text())
                static_cast<QLabel*>(Line->itemAt(Line->count() - 1)->widget())->setBuddy(Widget);
            Line->addWidget(Widget, Grows(Widget, Qt::Horizontal));
        }
    }
    Line->addStretch();
    return Line;
}

bool GrowsDown(const TLayoutRow& Row)
{
    return std::any_of(Row.begin(), Row.end(), [](const TLayoutCell& Cell) {
        return Cell.Widget() && Grows(Cell.Widget(), Qt::Vertical);
    });
}

bool TakesWholeRow(const TLayoutRow& Row)
{
    const QWidget* Only = Row.size() == 1 ? Row.front().Widget() : nullptr;
    return Only && (Grows(Only, Qt::Horizontal) || qobject_cast<const QToolBar*>(Only));
}

// A dialog of a few fields above their buttons, with nothing beside its choices, is so narrow that the fields
// can end where the buttons do.
bool IsSmallDialog(const TLayoutRows& Rows)
{
    return !Rows.empty() && IsButtons(Rows.back()) && std::ranges::none_of(Rows, [](const TLayoutRow& Row) {
        return GrowsDown(Row) || (Row.size() > 2 && qobject_cast<QComboBox*>(Row[1].Widget()));
    });
}

QHBoxLayout* Buttons(const TLayoutRow& Row, bool OnTheRight)
{
    auto* Line = new QHBoxLayout;
    if (OnTheRight)
        Line->addStretch();
    for (const TLayoutCell& Cell : Row)
        Line->addWidget(ActionButton(Cell.Action()));
    if (!OnTheRight)
        Line->addStretch();
    return Line;
}

enum { LabelColumn, ChoiceColumn, RestColumn, AllColumns };

// The grid of a panel or a group, or of the first of several panels beside each other.
QGridLayout* LeadingGrid(const QWidget* Part)
{
    const auto* Line = qobject_cast<QHBoxLayout*>(Part->layout());
    if (Line && Line->count() > 0 && Line->itemAt(0)->widget())
        return LeadingGrid(Line->itemAt(0)->widget());
    return qobject_cast<QGridLayout*>(Part->layout());
}

// The fields of parts that stand under each other begin on one line: those of panels with the window's own,
// those of groups among themselves.
void AlignLabels(QGridLayout& Grid, const TLayoutRows& Rows)
{
    std::vector<QGridLayout*> Plain{&Grid}, Framed;
    for (const TLayoutRow& Row : Rows)
        if (const QWidget* Part = Row.size() == 1 ? Row.front().Widget() : nullptr; Part && LeadingGrid(Part))
            (qobject_cast<const QGroupBox*>(Part) ? Framed : Plain).push_back(LeadingGrid(Part));
    for (const auto& Grids : {Plain, Framed}) {
        int Widest = 0;
        for (const QGridLayout* Other : Grids)
            Widest = std::max(Widest, Other->columnMinimumWidth(LabelColumn));
        for (QGridLayout* Other : Grids)
            if (Other->columnMinimumWidth(LabelColumn) > 0)
                Other->setColumnMinimumWidth(LabelColumn, Widest);
    }
}

// Choices share a column, and with it their width; under texts that fill the row they do so, too.
void AddFields(QGridLayout& Grid, int At, const TLayoutRow& Row, bool AnyFills)
{
    auto* Choice = qobject_cast<QComboBox*>(Row[1].Widget());
    if (!Choice || Grows(Choice, Qt::Horizontal) || (AnyFills && Row.size() > 2))
        return Grid.addLayout(Side(Row, 1), At, ChoiceColumn, 1, 2);
    const int Letter = Choice->fontMetrics().averageCharWidth();
    Choice->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    if (Choice->minimumWidth() == 0) // a long item doesn't make the window wide
        Choice->setMinimumWidth(Letter * 16);
    Grid.addWidget(Choice, At, ChoiceColumn, 1, AnyFills ? 2 : 1);
    if (!AnyFills)
        Grid.addLayout(Side(Row, 2), At, RestColumn);
}

void AddLabelled(QGridLayout& Grid, int At, const TLayoutRow& Row, bool AnyFills)
{
    auto* Caption = new QLabel(*Row.front().Text());
    Caption->setAlignment(Qt::AlignRight | (GrowsDown(Row) ? Qt::AlignTop : Qt::AlignVCenter));
    if (Row[1].Widget())
        Caption->setBuddy(Row[1].Widget());
    Grid.addWidget(Caption, At, LabelColumn);
    Grid.setColumnMinimumWidth(LabelColumn,
                               std::max(Grid.columnMinimumWidth(LabelColumn), Caption->sizeHint().width()));
    AddFields(Grid, At, Row, AnyFills);
}

// A part of a window in which nothing can grow downwards takes the height that it needs, and no more.
template <typename TRange, typename TGrows>
QWidget* KeepLow(QWidget* Part, const TRange& Content, TGrows Grows)
{
    if (std::none_of(Content.begin(), Content.end(), Grows))
        Part->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);
    return Part;
}

} // namespace

QLayout* MakeLayout(const TLayoutRows& Rows)
{
    // Tab follows the order in which a window got its controls: all of them come with the layout.
    for (const TLayoutRow& Row : Rows)
        for (const TLayoutCell& Cell : Row)
            if (Cell.Widget())
                Cell.Widget()->setParent(nullptr);
    auto* Grid = new QGridLayout;
    const bool AnyLabels = std::ranges::any_of(Rows, HasLabel);
    const bool AnyFills = IsSmallDialog(Rows) || std::ranges::any_of(Rows, [](const TLayoutRow& Row) {
                              return HasLabel(Row) && Row.size() == 2 && Row[1].Widget() &&
                                     Grows(Row[1].Widget(), Qt::Horizontal);
                          });
    bool AnyGrows = false;
    for (int At = 0; At < static_cast<int>(Rows.size()); ++At) {
        const TLayoutRow& Row = Rows[At];
        if (Row.empty())
            continue;
        const bool Last = At + 1 == static_cast<int>(Rows.size());
        if (IsButtons(Row)) {
            if (Last && !AnyGrows)
                Grid->setRowStretch(At, 1);
            Grid->addLayout(Buttons(Row, Last), At, LabelColumn, 1, AllColumns, Qt::AlignBottom);
            AnyGrows = true;
        } else if (HasLabel(Row)) {
            AddLabelled(*Grid, At, Row, AnyFills);
        } else if (TakesWholeRow(Row)) {
            Grid->addWidget(Row.front().Widget(), At, LabelColumn, 1, AllColumns);
        } else if (GrowsDown(Row) || Row.front().Text() || !AnyLabels) {
            Grid->addLayout(Side(Row, 0), At, LabelColumn, 1, AllColumns);
        } else {
            Grid->addLayout(Side(Row, 0), At, ChoiceColumn, 1, 2);
        }
        if (GrowsDown(Row)) {
            Grid->setRowStretch(At, 1);
            AnyGrows = true;
        }
    }
    if (!AnyGrows)
        Grid->setRowStretch(static_cast<int>(Rows.size()), 1);
    Grid->setColumnStretch(RestColumn, 1);
    AlignLabels(*Grid, Rows);
    return Grid;
}

QWidget* Group(const QString& Title, const TLayoutRows& Rows)
{
    auto* Result = new QGroupBox(Title);
    Result->setLayout(MakeLayout(Rows));
    return KeepLow(Result, Rows, GrowsDown);
}

QWidget* Panel(const TLayoutRows& Rows)
{
    auto* Result = new QWidget;
    Result->setLayout(MakeLayout(Rows));
    Result->layout()->setContentsMargins({});
    return KeepLow(Result, Rows, GrowsDown);
}

QWidget* Beside(const std::vector<TLayoutRows>& Columns)
{
    auto* Result = new QWidget;
    auto* Line = new QHBoxLayout(Result);
    Line->setContentsMargins({});
    std::vector<QWidget*> Parts;
    for (const TLayoutRows& Rows : Columns)
        Parts.push_back(Panel(Rows));
    const auto IsHigh = [](const QWidget* Part) { return Grows(Part, Qt::Vertical); };
    for (QWidget* Part : Parts)
        Line->addWidget(Part, 0, IsHigh(Part) ? Qt::Alignment() : Qt::AlignTop);
    return KeepLow(Result, Parts, IsHigh);
}

QWidget* Pages(const std::vector<TPage>& Pages)
{
    auto* Result = new QTabWidget;
    for (const TPage& Page : Pages) {
        auto* Content = new QWidget;
        Content->setLayout(MakeLayout(Page.Rows));
        Result->addTab(Content, Page.Title);
    }
    return Result;
}

QLabel* LabelOf(const QWidget& Control)
{
    for (QLabel* Label : Control.window()->findChildren<QLabel*>())
        if (Label->buddy() == &Control)
            return Label;
    return nullptr;
}
